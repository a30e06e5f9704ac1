import { byId, datum, make } from '../../../../shared/dom/elements';
import { fillSelect } from '../../../../shared/dom/select';
import { type LineKind, setLine, setText } from '../../../../shared/dom/status_text';
import { RYX_DLC_OPTIONS, RYX_SUBMIT_RARITIES } from '../../../../shared/game/catalogue_options';
import {
  manufacturerKeys,
  submitFieldsFromCard,
  typesForManufacturer,
} from '../../../../shared/game/catalogue_submission';
import { getValue, setOutput, setTextValue } from '../../../shell/form';
import { FIELDS, type Field, formatRyxSubmitPayloadPreview, sizeOf, type Values } from './submission_model';

const BASE_GAME = 'Base Game';
const FROM_CARD = ['name', 'category', 'type', 'rarity', 'notes', 'dlc'] as const;

/** What the form last filled in itself, and may therefore replace. */
let ryxSubmitAutofill: Partial<Values> = {};
/** The serial whose card told that. */
let autofilledFor = '';
/** Whose picture is attached: the user's own, or a capture of the card. */
let ryxSubmitScreenshotSource: '' | 'upload' | 'card' = '';
let ryxSubmitImageObjectUrl = '';

/** The control of a field. */
export const controlOf = <Control extends HTMLElement = HTMLInputElement>(field: Field) =>
  byId<Control>(`ryxSubmit${field[0]!.toUpperCase()}${field.slice(1)}`);

const imageField = () => byId<HTMLInputElement>('ryxSubmitImage');
export const attachedPicture = () => imageField().files?.[0];
export const screenshotSource = () => ryxSubmitScreenshotSource;

/** Writes the form's status line. */
export const say = (text: string, kind: LineKind = 'warning') => setLine(byId('ryxSubmitStatus'), text, kind);

/** Fills the box "Submission Result". */
export const showResultText = (text: string) => setOutput(byId('ryxSubmitResult'), text);

/** What the form holds. */
export function readValues(): Values {
  const values = Object.fromEntries(FIELDS.map((field) => [field, getValue(controlOf(field))])) as Values;
  return { ...values, dlc: values.dlc || BASE_GAME };
}

/** Shows what would be sent, and answers that text. */
export function updateRyxSubmitPayloadPreview(): string {
  const text = formatRyxSubmitPayloadPreview(readValues(), attachedPicture());
  setOutput(byId('ryxSubmitPayloadPreview'), text);
  return text;
}

/** Fills a list and chooses a value; one that the catalogue does not know is offered as custom. */
function offer(field: Field, prompt: string, known: readonly string[], wanted: string): void {
  const custom =
    wanted && !known.includes(wanted) ? [{ value: wanted, label: `${wanted} (custom)`, data: true }] : [];
  const choices = [
    ...(prompt ? [{ value: '', label: prompt }] : []),
    ...known.map((value) => ({ value, label: value })),
  ];
  fillSelect(controlOf(field), [...choices, ...custom], wanted);
}

/** Offers the item types of the chosen manufacturer. */
export function fillRyxSubmitTypeOptions(wanted = ''): void {
  const maker = getValue(controlOf('category'));
  if (maker) offer('type', '- Pick item type -', typesForManufacturer(maker), wanted);
  else offer('type', '- Select manufacturer first -', [], '');
  Object.assign(controlOf('type'), { disabled: !maker, required: Boolean(maker) });
}

/** Sets some fields. That counts as no typing. */
export function writeValues(changes: Partial<Values>): void {
  const values = { ...readValues(), ...changes };
  offer('category', '- Select -', manufacturerKeys(), values.category);
  fillRyxSubmitTypeOptions(values.type);
  offer('rarity', '-', RYX_SUBMIT_RARITIES, values.rarity);
  offer('dlc', '', RYX_DLC_OPTIONS, values.dlc);
  // A field that is being typed in keeps its caret and its last blank.
  for (const field of FIELDS)
    if (getValue(controlOf(field)) !== values[field]) setTextValue(controlOf(field), values[field]);
  updateRyxSubmitPayloadPreview();
}

/** Sets both code fields. What another item's card filled in goes: the new card may have nothing to put in its place. */
export function writeCodes(codes: Pick<Values, 'base85' | 'deserialized'>): void {
  const values = { ...readValues(), ...codes };
  if (codes.base85 !== autofilledFor) {
    const filledIn = (field: Field) => values[field] === ryxSubmitAutofill[field];
    // A type that the user chose can't stand without its manufacturer.
    const needed = values.type && !filledIn('type') ? 'category' : '';
    for (const field of FROM_CARD.filter(filledIn)) if (field !== needed) values[field] = '';
    if (!values.dlc) values.dlc = ryxSubmitAutofill.dlc = BASE_GAME;
  }
  writeValues(values);
}

/** Fills in what a card tells, and answers which facts those were. What the user typed stays unless overwriting. */
export function applyRyxSubmitCardFields(card: object, overwrite: boolean): string[] {
  const values = readValues();
  autofilledFor = values.base85;
  const told = submitFieldsFromCard(card, { deserialized: values.deserialized });
  for (const field of FROM_CARD) {
    if (!overwrite && values[field] && values[field] !== ryxSubmitAutofill[field]) continue;
    if (!told[field]) continue;
    values[field] = told[field];
    ryxSubmitAutofill[field] = told[field];
  }
  writeValues(values);
  const detected = `Detected from RYX part IDs: ${told.dlc || BASE_GAME}. You can override the content pack.`;
  setLine(byId('ryxSubmitDlcStatus'), detected, 'ok');
  return (['name', 'category', 'type', 'rarity'] as const).filter((field) => told[field]);
}

/** Empties every field. */
export function clearFields(): void {
  ryxSubmitAutofill = { dlc: BASE_GAME };
  writeValues({ ...Object.fromEntries(FIELDS.map((field) => [field, ''])), dlc: BASE_GAME });
  setLine(
    byId('ryxSubmitDlcStatus'),
    'Content pack is detected when the serial is decoded; manual override is available.',
  );
  attachCapture(undefined);
}

/** Attaches a picture of the card, or takes any picture away. */
export function attachCapture(picture: File | undefined): void {
  const files = new DataTransfer();
  if (picture) files.items.add(picture);
  imageField().files = files.files;
  updateRyxSubmitImagePreview('card');
}

/** Shows the picture that is attached now. */
export function updateRyxSubmitImagePreview(source: 'upload' | 'card'): void {
  const picture = attachedPicture();
  const preview = byId('ryxSubmitImagePreview');
  URL.revokeObjectURL(ryxSubmitImageObjectUrl);
  ryxSubmitImageObjectUrl = picture ? URL.createObjectURL(picture) : '';
  ryxSubmitScreenshotSource = picture ? source : '';
  const lines = {
    '': 'Screenshot: none yet.',
    card: 'Screenshot: generated item card.',
    upload: `Screenshot: uploaded file (${picture?.name}).`,
  };
  setText(byId('ryxSubmitShotStatus'), lines[ryxSubmitScreenshotSource]);
  if (picture) {
    preview.replaceChildren(
      make('img', { src: ryxSubmitImageObjectUrl, alt: picture.name }),
      datum(`${picture.name} (${sizeOf(picture)})`),
    );
    say('Image attached. Submission will go to RYX Pending for developer review.', 'ok');
  } else preview.replaceChildren('No image selected.');
  updateRyxSubmitPayloadPreview();
}
