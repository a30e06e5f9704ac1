/** The panel of the save tab that decodes and encodes pasted lists. It needs no save and changes none. */
import { copyToClipboard } from '../../../../shared/dom/clipboard';
import { byId } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { type LineKind, setLine } from '../../../../shared/dom/status_text';
import { errorText } from '../../../../shared/text';
import { readPastedItems } from '../pasted_items';
import { decodeEntries, encodeEntries } from './bulk_convert';

const input = () => byId<HTMLTextAreaElement>('bulk-serial-input');
const output = () => byId<HTMLTextAreaElement>('bulk-serial-output');

const setBulkSerialStatus = (message: string, kind?: LineKind) =>
  setLine(byId('bulk-serial-status'), message, kind);

/** One way through the tool, and what it says under way and at its end. */
interface Direction {
  convert(entries: readonly string[]): Promise<string[]>;
  doing(count: number): string;
  done(count: number): string;
  failed(count: number): string;
}

const DECODING: Direction = {
  convert: decodeEntries,
  doing: (count) => `Decoding ${count} ${count === 1 ? 'serial' : 'serials'}...`,
  done: (count) => `Successfully decoded ${count} ${count === 1 ? 'serial' : 'serials'}.`,
  failed: (count) =>
    `Decoded with ${count} ${count === 1 ? 'error' : 'errors'}. Check the output for details.`,
};

const ENCODING: Direction = {
  convert: encodeEntries,
  doing: (count) => `Encoding ${count} ${count === 1 ? 'item' : 'items'}...`,
  done: (count) => `Successfully encoded ${count} ${count === 1 ? 'item' : 'items'}.`,
  failed: (count) =>
    `Encoded with ${count} ${count === 1 ? 'error' : 'errors'}. Check the output for details.`,
};

const NO_ENTRIES =
  'No valid serials found. Supported formats: Base85 (@Ug...), decoded format (259, 0, 1, 50|...), YAML format, or object format.';

/** The output belongs to the newest press. */
let runs = 0;

async function convertInput({ convert, doing, done, failed }: Direction): Promise<void> {
  const run = ++runs;
  const entries = readPastedItems(input().value);
  if (!entries.length) return setBulkSerialStatus(NO_ENTRIES, 'bad');
  setBulkSerialStatus(doing(entries.length));
  const lines = await convert(entries);
  if (run !== runs) return;
  output().value = lines.join('\n');
  const errors = lines.filter((line) => line.startsWith('#')).length;
  if (errors) setBulkSerialStatus(failed(errors), 'bad');
  else setBulkSerialStatus(done(entries.length), 'ok');
}

async function copyBulkSerialOutput(): Promise<void> {
  const text = output().value.trim();
  if (!text) setBulkSerialStatus('Nothing to copy yet — run Deserialize or Serialize first.', 'bad');
  else if (await copyToClipboard(text)) setBulkSerialStatus('Output copied to clipboard.', 'ok');
  else setBulkSerialStatus('Failed to copy: the clipboard is not available.', 'bad');
}

function clearBulkSerialFields(): void {
  runs++;
  input().value = '';
  output().value = '';
  setBulkSerialStatus('Cleared input and output.');
}

async function loadPickedFile(picker: HTMLInputElement): Promise<void> {
  try {
    const file = picker.files?.[0];
    if (file) input().value = await file.text();
  } catch (error) {
    setBulkSerialStatus(errorText(error), 'bad');
  } finally {
    // So that picking the same file again counts as a change.
    picker.value = '';
  }
}

/** Binds the bulk decoder and encoder. */
export function wireBulkSerialTool(): void {
  const picker = byId<HTMLInputElement>('bulk-serial-file');
  picker.addEventListener('change', () => loadPickedFile(picker));
  onPress(byId('bulk-serial-load-btn'), () => picker.click());
  onPress(byId('bulk-serial-decode-btn'), () => convertInput(DECODING));
  onPress(byId('bulk-serial-encode-btn'), () => convertInput(ENCODING));
  onPress(byId('bulk-serial-copy-btn'), copyBulkSerialOutput);
  onPress(byId('bulk-serial-clear-btn'), clearBulkSerialFields);
}
