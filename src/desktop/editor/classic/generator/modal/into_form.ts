/** Makes one random item and leaves it in the classic form. */
import { showMessage } from '../../../../../shared/dom/dialogs';
import { classicCatalogue } from '../../../host_catalogue/catalogue';
import { switchTab } from '../../../shell/tabs';
import { field, setBox, setTicked } from '../../form/fields';
import { classicForm, currentTypeId, showGuidelines } from '../../form/form_state';
import { selectItemType, updateTypeIdDropdown } from '../../form/type_selectors';
import { showStatus } from '../../form_status';
import { changeParts } from '../../parts/part_list';
import { generateItem, type RandomItem } from '../generate';
import { getRandomItem, type RandomSource } from '../random';
import { chosenQuantity, chosenSettings, chosenTypes, hideRandomItemModal, typeChoice } from './modal';
import { hasParts, INVALID_TYPE } from './modal_model';

const TOO_MANY =
  'Generate and Parse only supports 1 item at a time. Please set quantity to 1 or use "Generate and Add to Backpack" for multiple items.';

/** Puts an item of the dialog's choice into the form. Answers whether it did; if not, the user is told why. */
export function generateRandomItem(random: RandomSource = Math.random): boolean {
  const choice = chosenTypes();
  if (!choice.ok) return refuse(choice.message);
  const typeId = getRandomItem(choice.typeIds, random)!;
  if (!hasParts(classicCatalogue, typeId)) return refuse(INVALID_TYPE);
  const item = generateItem(classicCatalogue, typeId, chosenSettings(), random);
  if (item.parts.length === 0) {
    return refuse(
      `Failed to generate item: No parts could be added for the selected item type. This may indicate missing part data for typeId ${typeId}.`,
    );
  }
  applyManufacturerAndType(item);
  showItem(item);
  hideRandomItemModal();
  const name = classicCatalogue.typeIdMap.get(typeId)?.name || 'item';
  showStatus('outputStatus', `✅ Generated random ${name} (Level ${item.level})!`, 'success');
  return true;
}

/** Makes one item and goes to the item editor with it. */
export function generateRandomItemAndParse(): void {
  if (typeChoice() && chosenQuantity() > 1) refuse(TOO_MANY);
  else if (generateRandomItem()) switchTab('item-editor-tab');
}

function refuse(message: string): false {
  showMessage(message);
  return false;
}

/** Chooses as a user does. The selectors ask no question, since none of the old parts will stay. */
function applyManufacturerAndType({ typeId, manufacturer }: RandomItem): void {
  classicForm.parsedTypeId = null;
  if (manufacturer) choose('manufacturer', manufacturer);
  updateTypeIdDropdown();
  choose('typeId', typeId);
  // The form lists some types under another name than their maker's, and some not at all.
  if (currentTypeId() !== typeId) selectItemType(typeId);
}

function choose(id: string, value: string | number): void {
  setBox(id, value);
  field(id)?.dispatchEvent(new Event('change', { bubbles: true }));
}

function showItem({ typeId, level, seed, parts }: RandomItem): void {
  setBox('level', level);
  setBox('seed', seed);
  for (const flag of ['firmwareLock', 'buybackFlag']) setTicked(flag, false);
  changeParts(parts);
  showGuidelines(typeId);
}
