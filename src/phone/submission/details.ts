import { byId, fieldText, make } from '../../shared/dom/elements';
import { fillSelect } from '../../shared/dom/select';
import { RYX_DLC_OPTIONS, RYX_SUBMIT_RARITIES } from '../../shared/game/catalogue_options';
import { manufacturerKeys, typesForManufacturer } from '../../shared/game/catalogue_submission';
import { textOf } from '../../shared/text';

/** The fields that a decoded code fills, in that order: the manufacturer decides which types there are. */
const FIELDS = {
  name: 'ryxName',
  category: 'ryxCategory',
  type: 'ryxType',
  rarity: 'ryxRarity',
  dlc: 'ryxDlc',
  notes: 'ryxNotes',
} as const;

type Detail = keyof typeof FIELDS;

/** What the outside catalogue is told about an item. */
export type Details = Record<Detail, string>;

const DETAILS = Object.keys(FIELDS) as Detail[];
const field = (detail: Detail) => byId<HTMLInputElement | HTMLSelectElement>(FIELDS[detail]);

/** What the user has changed is never filled over. */
const edited = new Set<Detail>();

/** Fills the lists of the details, and notes what the user changes. */
export function wireDetails(): void {
  offer('category', manufacturerKeys());
  offer('type', []);
  offer('rarity', RYX_SUBMIT_RARITIES);
  offer('dlc', RYX_DLC_OPTIONS);
  for (const detail of DETAILS)
    for (const event of ['input', 'change']) field(detail).addEventListener(event, () => edited.add(detail));
  field('category').addEventListener('change', () => offerTypes(''));
}

function offer(detail: Detail, values: readonly string[]): void {
  const choices = ['', ...values].map((value) => ({ value, label: value }));
  fillSelect(field(detail) as HTMLSelectElement, choices, '');
}

function offerTypes(chosen: string): void {
  offer('type', typesForManufacturer(field('category').value));
  setDetail('type', chosen);
}

/** A list that lacks the value gets one more option. */
function setDetail(detail: Detail, value: string): void {
  const control = field(detail);
  if (control instanceof HTMLSelectElement && ![...control.options].some((option) => option.value === value))
    control.append(make('option', { value, text: value, 'data-i18n-skip': true }));
  control.value = value;
}

/** Takes over what the PC found out about a code. Nothing stays of what it found out about another. */
export function fillDetails(found: Partial<Details>): void {
  for (const detail of DETAILS) {
    if (edited.has(detail)) continue;
    setDetail(detail, textOf(found[detail]));
    if (detail === 'category') offerTypes(edited.has('type') ? field('type').value : '');
  }
}

/** The details as the form shows them. */
export const readDetails = () =>
  Object.fromEntries(DETAILS.map((detail) => [detail, fieldText(FIELDS[detail])])) as Details;

/** What the user changed was meant for the submitted item: the next code fills it over. */
export const forgetEdits = () => edited.clear();

/** Empties the details, and forgets which of them the user changed. */
export function resetDetails(): void {
  forgetEdits();
  for (const detail of DETAILS) field(detail).value = '';
  offerTypes('');
}
