/** Writes the guidelines for a kind of item: its rules, and a blank card for each requirement. */
import { datum, make, maybeById } from '../../../../shared/dom/elements';
import { boxText, setShown } from '../../classic/form/fields';
import { currentTypeId } from '../../classic/form/form_state';
import { classicCatalogue } from '../../host_catalogue/catalogue';
import { kindOfCategory } from '../item_kind';
import { chosenTypeText } from './form_item';
import { updateGuidelinesChecklist } from './refresh';
import { type Card, REQUIREMENT_LISTS, type RequirementList, SWITCHED_CARDS } from './requirement_lists';
import { staticPicker } from './static_picker';

/** Callers choose the type first and set the parts after it. */
const REFRESH_AFTER = 100;

/** Shows the guidelines for a type's category, or hides the panel when there are none. */
export function updateGuidelines(category = ''): void {
  const content = maybeById('guidelinesContent');
  const kind = kindOfCategory(category);
  setShown('itemGuidelines', Boolean(content && kind));
  if (!content || !kind) return;
  content.replaceChildren(listView(REQUIREMENT_LISTS[kind]));
  setTimeout(updateGuidelinesChecklist, REFRESH_AFTER);
}

function listView({ title, subtitle, paragraph, rules, cards, note }: RequirementList): HTMLElement {
  const heading = subtitle ? [' - ', subtitle] : [];
  const header = [
    blankCard('manufacturer', [
      'Manufacturer',
      ...ledBy(': ', boxText('manufacturer')),
      ...ledBy(' | Type: ', typeName()),
    ]),
    blankCard('level', ['Level', ...ledBy(': ', boxText('level'))]),
  ];
  return make(
    'div',
    { class: 'guideline-list' },
    make('p', {}, make('strong', { text: title }), ...heading),
    paragraph && make('p', { text: paragraph }),
    rules && make('ul', {}, ...rules.map((rule) => make('li', {}, ...styled(rule)))),
    make('div', { class: 'guideline-grid' }, ...header, ...cards.map(slotCard)),
    note && make('p', { class: 'guideline-note' }, ...styled(note)),
  );
}

function ledBy(lead: string, text: string): (Node | string)[] {
  return text ? [lead, datum(text)] : [];
}

function typeName(): string {
  const typeId = boxText('typeId');
  const name =
    classicCatalogue.typeIdMap.get(currentTypeId())?.name ?? /^\d+\s*-(.+)$/.exec(chosenTypeText())?.[1];
  return typeId && (name?.trim() || `Type ID ${typeId}`);
}

function styled(text: string): (Node | string)[] {
  return text.split(/(\*[^*]+\*|Pearlescent)/).map((piece) => {
    if (piece.startsWith('*')) return make('strong', { text: piece.slice(1, -1) });
    return piece === 'Pearlescent' ? make('span', { class: 'pearlescent', text: piece }) : piece;
  });
}

function blankCard(key: string, label: (Node | string)[]): HTMLElement {
  const tick = make('span', { data: { checklist: key } });
  const title = make('span', { id: `guideline-title-${key}` }, ...label);
  return make(
    'div',
    { class: 'guideline-item', role: 'group', 'aria-labelledby': title.id },
    make('div', { class: 'guideline-head' }, tick, title),
  );
}

function slotCard([slot, label, { note, picker } = {}]: Card): HTMLElement {
  const card = blankCard(slot, styled(label));
  const switched = SWITCHED_CARDS[slot];
  if (switched) Object.assign(card, { id: switched.id, hidden: true });
  if (note) card.append(make('p', { class: 'guideline-note warning' }, ...styled(note)));
  if (picker) card.append(staticPicker(slot, picker));
  return card;
}
