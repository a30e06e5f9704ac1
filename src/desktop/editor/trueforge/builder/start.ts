import { byId } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { publish } from '../../../../shared/publish';
import { onGameData } from '../../gamedata/game_data';
import { onApplicationMode } from '../../gamedata/load/modes';
import { isBase85Format } from '../../serial/serial_calls';
import {
  pushModdedSerialToBuilderFromPanel,
  takeOverWrittenLine,
  takeParsedLine,
} from '../handoff/line_to_modded';
import { followRepairedItem, pushValidationToTrueforge } from '../handoff/push_to_builder';
import { keepShown, mayReplaceItem } from '../handoff/unkept_items';
import {
  builderEl,
  getActiveTrueforgeBase85,
  holdsItem,
  moddedBuilder,
  onPicksChanged,
  strictBuilder,
  type TrueforgeInstance,
  tfGeneratedHumanEl,
  trueforgeInstances,
} from '../instances';
import { followPicks, onGenEdit, updateFinalOutput } from '../output/final_output';
import { onItemFields, refreshSkinCustomizationDropdown } from '../output/item_fields';
import { updateSelectedPartsOutput } from '../output/selected_parts';
import { closeValidationDetailsModal } from '../validator/card/modal';
import { onValidated, validatorHandOffs } from '../validator/hand_off';
import { exportParsedData } from './data_export';
import { setMiModdedDecodeExpanded, wireModdedDecodeAccordion } from './decode_accordion';
import { wireInnerTabs } from './inner_tabs';
import { pushCurrentBuildHumanSerialToParser, wireOutputActions } from './output_actions';
import { wirePicksAsText } from './picks_as_text';
import { wireRootSearch } from './root_search';
import { displayMultiplierStructs } from './struct_tab';

/** Binds both item builders: their fields, outputs and tools, and what comes to them from the validator. */
export function wireBuilders(): void {
  publish({ getActiveTrueforgeBase85, pushCurrentBuildHumanSerialToParser });
  wireInnerTabs();
  for (const instance of trueforgeInstances) wireBuilder(instance);
  wireStrictBuilder();
  wireModdedBuilder();
  refreshSkinCustomizationDropdown();
  onGameData(refreshSkinCustomizationDropdown);
  onPicksChanged(followPicks);
  validatorHandOffs.followRepair = followRepairedItem;
  validatorHandOffs.pushToBuilder = async (instance, line, result, item) => {
    const isThere = item.line === line && holdsItem(instance, item);
    if (!isThere && !(await mayReplaceItem(instance, line))) return;
    closeValidationDetailsModal();
    pushValidationToTrueforge(result, { moddedRelaxed: instance.relaxedPicker, reorderedLine: line, item });
  };
}

function wireBuilder(instance: TrueforgeInstance): void {
  wireRootSearch(instance);
  wireOutputActions(instance);
  onPress(builderEl(instance, 'exportDataBtn'), () => exportParsedData(instance));
  onItemFields(instance, () => updateFinalOutput(instance));
  onGameData((data) => {
    displayMultiplierStructs(instance, data);
    if (instance.selectedParts.size) updateFinalOutput(instance);
  });
}

function wireStrictBuilder(): void {
  wirePicksAsText();
  onPicksChanged((instance) => instance === strictBuilder && updateSelectedPartsOutput());
  // The side panel lists the roots that the browser lists.
  onGameData(updateSelectedPartsOutput);
  onApplicationMode(updateSelectedPartsOutput);
  byId('typeFilter').addEventListener('change', updateSelectedPartsOutput);
  window.addEventListener('resize', () => {
    byId<HTMLDetailsElement>('finalOutputDetails').open = true;
  });
}

function wireModdedBuilder(): void {
  wireModdedDecodeAccordion();
  tfGeneratedHumanEl(moddedBuilder).addEventListener('input', () => {
    onGenEdit();
    // Nobody writes a serial by hand, so it also lies where it is from.
    if (isBase85Format(moddedBuilder.item.line)) keepShown(moddedBuilder);
  });
  tfGeneratedHumanEl(moddedBuilder).addEventListener('change', takeOverWrittenLine);
  onPress(byId('mi_pushModdedBuilderBtn'), pushModdedSerialToBuilderFromPanel);
  onValidated((instance, validated) => {
    if (instance !== moddedBuilder) return;
    setMiModdedDecodeExpanded(false);
    if (validated) void takeParsedLine(validated);
  });
}
