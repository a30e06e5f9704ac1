/** The card of one part of the item: controls that change it, and what the catalogue knows of it. */
import { make } from '../../../../shared/dom/elements';
import { NUMBER_FIELD } from '../../../../shared/dom/number_fields';
import { type Choice, fillSelect } from '../../../../shared/dom/select';
import { type ClassicItem, getPartInfo } from '../../host_catalogue/lookup';
import type { ItemCodePart } from '../../serial/item_line';
import { showPartBrowser } from '../browser/part_browser';
import { classicForm, classicOperations, currentItem } from '../form/form_state';
import { fullTypeName, typeChoices, unlistedTypeChoice } from '../form/type_choices';
import { cardInfo } from './card_info';
import { editedPart, PART_FORMS, type PartField } from './part_edits';
import { button, colourByRarity } from './record_view';

/** Changes one field of the part at a position. */
export function updatePart(index: number, field: PartField, value: string | number): void {
  const part = classicForm.currentParts[index];
  if (!part) return;
  classicForm.currentParts[index] = editedPart(part, field, String(value));
  classicOperations.renderParts?.();
}

/** Takes the part at a position off the item. */
export function removePart(index: number): void {
  classicForm.currentParts.splice(index, 1);
  classicOperations.renderParts?.();
  classicOperations.updateGuidelinesChecklist?.();
}

/** The card of the part at a position. */
export function renderSinglePart(part: ItemCodePart, index: number): HTMLElement {
  const item = currentItem();
  const record = getPartInfo(item, part, index);
  const forms = Object.entries(PART_FORMS).map(([value, label]) => ({ value, label }));
  const header = make(
    'div',
    { class: 'part-header' },
    edits(select('Part form', forms, part.type), index, 'type'),
    'typeId' in part && edits(select('Type ID', typeIdChoices(item), String(part.typeId)), index, 'typeId'),
    ...valueControls(item, part, index),
    button('🗑️', () => removePart(index), { 'aria-label': 'Remove part' }),
  );
  const card = make(
    'div',
    { class: 'part-item', data: { partIndex: String(index) } },
    header,
    cardInfo(item, part, record),
    make('div', { class: 'part-browser', id: `partBrowser${index}` }),
  );
  card.classList.toggle('compact', classicForm.viewMode === 'compact');
  colourByRarity(card, record);
  return card;
}

/** Lets a control change the part once its edit is committed. */
function edits(control: HTMLInputElement | HTMLSelectElement, index: number, field: PartField): HTMLElement {
  control.addEventListener('change', () => updatePart(index, field, control.value));
  return control;
}

function select(label: string, choices: readonly Choice[], value: string): HTMLSelectElement {
  const element = make('select', { 'aria-label': label });
  fillSelect(element, choices, value);
  return element;
}

function typeIdChoices({ catalogue: { typeIdMap }, typeId }: ClassicItem): Choice[] {
  const choices = [
    { value: '0', label: 'Select Type ID...' },
    ...typeChoices(typeIdMap.values(), fullTypeName),
  ];
  if (!typeId || typeIdMap.has(typeId)) return choices;
  return [...choices, unlistedTypeChoice(typeId)];
}

function valueControls(item: ClassicItem, part: ItemCodePart, index: number): HTMLElement[] {
  const input = (kind: 'value' | 'array' | 'string', placeholder: string, value: string | number) => {
    const id = `part-${index}-${kind}-input`;
    const element = make('input', {
      id,
      name: id,
      placeholder,
      value,
      'aria-label': placeholder,
      ...(kind === 'value' && NUMBER_FIELD),
    });
    return edits(element, index, kind === 'array' ? 'arrayValues' : 'value');
  };
  switch (part.type) {
    case 'simple':
      return [
        input('value', 'Part ID', part.value || 0),
        button('🔍 Browse', () => showPartBrowser(index, 'simple')),
      ];
    case 'typed':
      return [
        input('value', 'Part Number', part.value || 0),
        button('🔍 Browse Parts', () => showPartBrowser(index, 'typed', part.typeId || item.typeId), {
          title: 'Browse all parts for the Type ID specified above',
        }),
      ];
    case 'array':
      return [input('array', 'Numbers (space separated)', part.values.join(' '))];
    case 'string':
      return [input('string', 'String value', part.value)];
    default:
      return [];
  }
}
