/** The random item generator belongs to the classic editor: no control opens its dialog, but a caller can. */
import { maybeById } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { publish, publishLive } from '../../../../shared/publish';
import { saveEditorState } from '../../save/file/save_state';
import { switchTab } from '../../shell/tabs';
import { bindIfPresent } from '../form/fields';
import { generateRandomItemAndAddToBackpack } from './modal/into_backpack';
import { generateRandomItem, generateRandomItemAndParse } from './modal/into_form';
import {
  hideRandomItemModal,
  offeredTypeIds,
  showRandomItemModal,
  updateRandomItemModalButtonStates,
  wireClosing,
} from './modal/modal';
import { exclusionTags } from './roll_tables/exclusion_tags';
import { isPartExcluded, partSelectionData, weightedRandomSelect } from './roll_tables/part_selection_data';
import { partWeights } from './roll_tables/part_weights';

function onPressIfPresent(id: string, work: () => unknown): void {
  const button = maybeById(id);
  if (button) onPress(button, work);
}

/** Binds the generator's dialog and publishes its names. */
export function wireRandomItems(): void {
  wireClosing();
  bindIfPresent('randomItemQuantity', 'input', updateRandomItemModalButtonStates);
  bindIfPresent('randomItemQuantity', 'change', updateRandomItemModalButtonStates);
  onPressIfPresent('generateAndParseBtn', generateRandomItemAndParse);
  onPressIfPresent('generateAndAddBtn', addOrLoadSave);
  bindIfPresent('randomItemCancelBtn', 'click', hideRandomItemModal);
  publishLive(offeredTypeIds);
  publish({ showRandomItemModal, hideRandomItemModal, updateRandomItemModalButtonStates });
  publish({ generateRandomItemAndParse, generateRandomItemAndAddToBackpack });
  publish({ generateRandomItem: () => generateRandomItem() });
  publish({ isPartExcluded, weightedRandomSelect });
  Object.defineProperties(window, {
    PART_SELECTION_DATA: { get: partSelectionData, configurable: true },
    EXCLUSION_TAGS: { get: exclusionTags, configurable: true },
    PART_WEIGHTS: { get: partWeights, configurable: true },
  });
}

async function addOrLoadSave(): Promise<void> {
  if (saveEditorState.opened) return generateRandomItemAndAddToBackpack();
  hideRandomItemModal();
  switchTab('save-editor-tab');
}
