/** The item's type is chosen in two steps: first the maker, then one of the maker's types. */
import { confirmAction } from '../../../../shared/dom/dialogs';
import { make, maybeById } from '../../../../shared/dom/elements';
import { publish } from '../../../../shared/publish';
import { leadingInt } from '../../../../shared/text';
import { getReleaseNewPartSets } from '../../gamedata/lookup/new_parts';
import { type ClassicTypeRecord, classicCatalogue } from '../../host_catalogue/catalogue';
import { SHARED_TYPE } from '../../host_catalogue/type_ids';
import { followBuilderType } from '../browser/part_browser';
import { showTypeIdChangeWarning } from '../form_status';
import { forgetForeignSkill } from '../parts/part_builder';
import { renderParts } from '../parts/part_list';
import { boxText, field, setBox, setChoices, setShown } from './fields';
import { classicForm, classicOperations, showGuidelines } from './form_state';
import {
  groupOfType,
  groupTypes,
  itemTypeChoices,
  manufacturerChoices,
  partSourceChoices,
  unlistedTypeChoice,
} from './type_choices';
import { generateCode } from './write_line';

const QUESTIONS = {
  manufacturer: [
    '⚠️ Warning: Changing the manufacturer will change what each simple part code refers to.',
    'Simple part IDs are context-dependent based on the Type ID. Changing the manufacturer will require selecting a new Type ID, which may change the meaning of your simple part codes.',
  ],
  typeId: [
    '⚠️ Warning: Changing the item type will change what each simple part code refers to.',
    'Simple part IDs are context-dependent based on the Type ID. For example, part code {4} means different things for different item types.',
  ],
};

let typeIdsByManufacturer = new Map<string, ClassicTypeRecord[]>();

/** Offers the types of the present catalogue in the form and in the part builder. */
export function fillSelectors(): void {
  typeIdsByManufacturer = groupTypes(classicCatalogue);
  publish({ typeIdsByManufacturer, updateTypeIdDropdown });
  setChoices('manufacturer', manufacturerChoices(typeIdsByManufacturer, getReleaseNewPartSets().typeIds));
  updateTypeIdDropdown();
  fillPartSources();
  followOnce('manufacturer', followManufacturer);
  followOnce('typeId', followType);
}

function fillPartSources(): void {
  const id = SHARED_TYPE.heavyWeapon;
  if (field('newPartTypeId') && !classicCatalogue.typeIdMap.has(id)) {
    console.warn('The catalogue lacks the firmware of heavy weapons; its type is offered all the same.');
    classicCatalogue.typeIdMap.set(id, {
      id,
      name: 'Firmware',
      category: 'Heavy Weapons',
      manufacturer: 'Universal',
    });
  }
  setChoices('newPartTypeId', partSourceChoices(classicCatalogue));
}

function followOnce(id: string, follow: (select: HTMLInputElement) => Promise<void>): void {
  const select = field(id);
  if (!select || select.dataset.listenersSetup) return;
  select.dataset.listenersSetup = 'true';
  select.addEventListener('change', () => follow(select));
}

/** Offers the types of the chosen maker, with none of them chosen. */
export function updateTypeIdDropdown(): void {
  const types = field('typeId');
  if (!types || !field('manufacturer')) return;
  const group = boxText('manufacturer');
  const offered = typeIdsByManufacturer.get(group) ?? [];
  types.disabled = !group;
  setChoices('typeId', itemTypeChoices(group, offered, getReleaseNewPartSets().typeIds));
}

/** Chooses a type and its maker without a question. */
export function selectItemType(typeId: number): void {
  const type = classicCatalogue.typeIdMap.get(typeId);
  if (type) {
    setBox('manufacturer', groupOfType(type));
    updateTypeIdDropdown();
  }
  offerType(typeId);
  setBox('typeId', typeId);
  showType(typeId);
  field('manufacturer')?.setAttribute('data-previous-value', boxText('manufacturer'));
  field('typeId')?.setAttribute('data-previous-value', String(typeId));
}

/** The line is written under the chosen type, so an item whose type is not on offer would become another item. */
function offerType(typeId: number): void {
  const types = maybeById<HTMLSelectElement>('typeId');
  if (!types || [...types.options].some(({ value }) => value === String(typeId))) return;
  console.warn(`Type ${typeId} is not offered as an item.`);
  const { value, label } = unlistedTypeChoice(typeId);
  types.append(make('option', { value, text: label }));
  types.disabled = false;
}

/** Whether the item was read from a line and has parts whose meaning hangs on its type. */
function hangsOnType(): boolean {
  return Boolean(classicForm.parsedTypeId) && classicForm.currentParts.some(({ type }) => type === 'simple');
}

async function confirmChange(changed: keyof typeof QUESTIONS): Promise<boolean> {
  const message = [...QUESTIONS[changed], 'Do you want to continue?'].join('\n\n');
  const confirmed = await confirmAction({ message, careful: true });
  if (confirmed) showTypeIdChangeWarning(changed);
  return confirmed;
}

function redrawItem(): void {
  renderParts();
  classicOperations.updateGuidelinesChecklist?.();
}

// Without a question to ask, both handlers run to their end within the event.

async function followManufacturer(select: HTMLInputElement): Promise<void> {
  const before = select.dataset.previousValue ?? '';
  if (hangsOnType() && select.value !== before && !(await confirmChange('manufacturer'))) {
    select.value = before;
    return;
  }
  select.dataset.previousValue = select.value;
  updateTypeIdDropdown();
  setBox('typeIdInfo', '');
  classicForm.parsedTypeId = null;
  redrawItem();
  generateCode();
}

async function followType(select: HTMLInputElement): Promise<void> {
  const [typeId, before] = [leadingInt(select.value), leadingInt(select.dataset.previousValue)];
  if (hangsOnType() && typeId !== classicForm.parsedTypeId && !(await confirmChange('typeId'))) {
    select.value = String(before || classicForm.parsedTypeId || '');
  } else {
    select.dataset.previousValue = String(typeId || '');
    if (!typeId || typeId !== before) redrawItem();
    showType(typeId);
  }
  // Also after a no: the line has followed the selector while the question stood.
  generateCode();
}

/** Brings the part builder, the line about the type and the guidelines in line with a chosen type. */
function showType(typeId: number): void {
  forgetForeignSkill(typeId);
  followBuilderType();
  const type = typeId ? classicCatalogue.typeIdMap.get(typeId) : undefined;
  const count = classicCatalogue.partsByTypeId.get(typeId)?.length ?? 0;
  const info = type ? [make('b', { text: type.category }), ` | ${count} parts available`] : [];
  maybeById('typeIdInfo')?.replaceChildren(...info);
  if (type) showGuidelines(typeId);
  else setShown('itemGuidelines', false);
}
