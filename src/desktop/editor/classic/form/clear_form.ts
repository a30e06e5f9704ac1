/*
 * Resets the classic form: clearItemEditor writes first values into the boxes, sets a seed, hides
 * messages and optional rows, and empties the shared classicForm state. Only then does it call
 * generateCode, so that the line is made from the new values and not from those of the former
 * item.
 */
import { maybeById } from '../../../../shared/dom/elements';
import { setText } from '../../../../shared/dom/status_text';
import { classicCatalogue } from '../../host_catalogue/catalogue';
import { ITEM_MAX_LEVEL } from '../../serial/level';
import { pinnedSignature, randomSeed } from '../../shell/seed/loot_signature';
import { setViewMode } from '../parts/part_list';
import { field, NO_CODE_YET, NO_SERIAL_YET, setBox, setChoices, setShown, setTicked } from './fields';
import { classicForm } from './form_state';
import { partSourceChoices } from './type_choices';
import { generateCode } from './write_line';

const FIRST_VALUES = {
  itemCodeInput: '',
  level: ITEM_MAX_LEVEL,
  skinCustomizationValue: '',
  skinCustomizationDropdown: '',
  manualPartCodes: '',
  manufacturer: '',
  typeId: '',
  'item-editor-state-flag': '',
  'item-editor-state-flag-current': '',
  newPartType: 'simple',
  newPartValue: 0,
  newPartArrayValues: '',
  outputCode: NO_CODE_YET,
  serializedOutput: NO_SERIAL_YET,
};

const MESSAGES = ['newPartPreview', 'partBuilderStatus', 'outputStatus', 'manualPartsStatus'];
const HIDDEN = [
  'partsHeader',
  'newPartTypeIdRow',
  'newPartArrayRow',
  'newPartSkillPointsRow',
  'itemGuidelines',
];

/** Makes the classic form ready for a new item. Without the form it leaves the fields alone that the builder shares. */
export function clearItemEditor(): void {
  if (!field('itemCodeInput')) return;
  for (const [id, value] of Object.entries(FIRST_VALUES)) setBox(id, value);
  // The seed is drawn once so that both boxes show the same one; it is random only when none is
  // pinned.
  const seed = pinnedSignature() ?? randomSeed();
  for (const id of ['seed', 'outputSeed']) setBox(id, seed);
  for (const id of ['firmwareLock', 'buybackFlag']) setTicked(id, false);
  field('typeId')?.setAttribute('disabled', '');
  // The types stay on offer: only another import would bring them back.
  const sources = partSourceChoices(classicCatalogue).slice(1);
  // The prompt takes the place of the first choice, cut off above, and setChoices selects it, so
  // the builder starts at type 0.
  setChoices('newPartTypeId', [{ value: '0', label: 'Select Type ID...' }, ...sources]);
  for (const id of MESSAGES) setText(maybeById(id), '');
  for (const id of [...MESSAGES, ...HIDDEN]) setShown(id, false);
  setShown('newPartValueRow', true);
  Object.assign(classicForm, { currentParts: [], parsedTypeId: null, selectedSkillInfo: null });
  setViewMode('grouped');
  // With no type chosen, this replaces NO_CODE_YET in the output box by the request to select one.
  generateCode();
}
