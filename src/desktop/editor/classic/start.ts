/**
 * The classic item editor is the form that came before the builders. No page shows it: its operations act on
 * its elements wherever a page has them, and can be called by their names.
 */
import { publish, publishLive } from '../../../shared/publish';
import { bl4ReleaseNewParts } from '../gamedata/lookup/new_parts';
import { classicCatalogue, onClassicCatalogue } from '../host_catalogue/catalogue';
import { processGameData } from '../host_catalogue/import/process_game_data';
import { getPartFromIndex, resolvePath } from '../host_catalogue/locations';
import { getPartInfo, isRarityPart } from '../host_catalogue/lookup';
import { extractPartInfo, normalizePartId } from '../host_catalogue/records';
import { CLASS_MOD_NAMES, isEnhancementTypeId } from '../host_catalogue/type_ids';
import { type ItemCodePart, parsePart } from '../serial/item_line';
import { ALL } from './browser/browser_list';
import {
  filterParts,
  populatePartBrowser,
  populatePartTypeFilter,
  showNewPartBrowser,
  showPartBrowser,
} from './browser/part_browser';
import { bindClassicForm } from './form/bindings';
import { clearItemEditor } from './form/clear_form';
import { getOutputCode, setOutputCode } from './form/fields';
import { classicForm, classicOperations, currentItem } from './form/form_state';
import { copyOutputCode, copySerializedToClipboard } from './form/output_box';
import { loadExample, parseItemCode } from './form/read_line';
import {
  updateAddToBackpackButton,
  updateAutoAddToBackpackCheckbox,
  updateSaveControls,
} from './form/save_controls';
import { processSerializeCodeQueue, serializeCode, serializeQueue } from './form/serialize_queue';
import { fillSelectors } from './form/type_selectors';
import { generateCode } from './form/write_line';
import { showStatus, showTypeIdChangeWarning } from './form_status';
import {
  addConfiguredPart,
  switchQuickAddTab,
  updatePartBuilder,
  updatePartBuilderPreview,
} from './parts/part_builder';
import { removePart, renderSinglePart, updatePart } from './parts/part_card';
import { renderListParts, renderParts, setViewMode } from './parts/part_list';

/** Binds the classic form, as far as the page has it, and publishes the editor's names. */
export function wireClassicEditor(): void {
  classicOperations.renderParts = renderParts;
  publishCatalogue();
  onClassicCatalogue(fillSelectors);
  publishForm();
  publishPartList();
  bindClassicForm();
  updateSaveControls();
  updatePartBuilder();
}

function publishCatalogue(): void {
  const { typeIdMap, partsMap, partsByTypeId } = classicCatalogue;
  publish({ typeIdMap, partsMap, partsByTypeId, bl4ReleaseNewParts, processGameData });
  publish({ CLASS_MOD_NAMES, normalizePartId, resolvePath, getPartFromIndex, isEnhancementTypeId });
  publish({
    extractPartInfo: (entry: unknown, typeId: number, ...labels: string[]) => {
      const [partType, category, context, manufacturer, weaponType] = labels;
      return extractPartInfo(entry, typeId, { partType, category, context, manufacturer, weaponType });
    },
    getPartInfo: (part: ItemCodePart, index?: number) => getPartInfo(currentItem(), part, index),
    isRarityPart: (part?: ItemCodePart) => isRarityPart(currentItem(), part),
    // The editor's own game data never fill this catalogue.
    tryAutoLoadData: async () => false,
  });
}

function publishForm(): void {
  publishLive(classicForm);
  publishLive(serializeQueue);
  publish({
    parseItemCode,
    parsePart,
    generateCode,
    loadExample,
    clearItemEditor,
    getOutputCode,
    setOutputCode,
  });
  publish({
    serializeCode,
    processSerializeCodeQueue,
    copyToClipboard: copyOutputCode,
    copySerializedToClipboard,
  });
  publish({
    showStatus,
    showTypeIdChangeWarning,
    updateAutoAddToBackpackCheckbox,
    updateAddToBackpackButton,
  });
}

type Id = number | null;

function publishPartList(): void {
  publish({ renderParts, renderListParts, renderSinglePart, setViewMode, updatePart, removePart });
  publish({ updatePartBuilder, updatePartBuilderPreview, addConfiguredPart, switchQuickAddTab });
  publish({
    showPartBrowser,
    showNewPartBrowser,
    populatePartBrowser: (
      browser: HTMLElement,
      form: string,
      typeId: Id,
      search = '',
      index: Id = null,
      rarity = ALL,
      partType = ALL,
    ) => populatePartBrowser(browser, { form, typeId, index }, { search, rarity, partType }),
    filterParts: (
      browser: HTMLElement,
      search: string,
      form: string,
      typeId: Id,
      index: Id = null,
      rarity = ALL,
      partType = ALL,
    ) => filterParts(browser, { form, typeId, index }, { search, rarity, partType }),
    populatePartTypeFilter: (browser: HTMLElement, form: string, typeId: Id, index: Id, chosen = ALL) =>
      populatePartTypeFilter(browser, { form, typeId, index }, chosen),
  });
}
