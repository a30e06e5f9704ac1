import { callHost } from '../../../bridges/desktop_contract';
import { byId } from '../../../shared/dom/elements';
import { type LineKind, setLine } from '../../../shared/dom/status_text';
import { findSerials, replaceSerials } from '../../../shared/serial_text';
import { afterPause } from '../../../shared/time';
import { appendActivity } from '../../shell/activity';
import { copyText, getValue, setTextValue } from '../../shell/form';

/** The pause in typing after which the text is converted, in milliseconds. */
const TYPING_PAUSE = 450;

/** The outputs: the field, its copy button, and what it is called when copied. */
const OUTPUTS = [
  ['deserialized', 'serialToolsDeserialized', 'copyDeserializedBtn', 'Deserialized output'],
  ['breakdown', 'serialToolsBreakdown', 'copyBreakdownBtn', 'Parts breakdown'],
  ['serialized', 'serialToolsSerialized', 'copySerializedBtn', '@U serialized output'],
] as const;

/** Counts conversions and clearings: only the answer to the last one is shown. */
let serialToolsRunId = 0;
const { schedule: scheduleSerialToolsAutoConvert, cancel: cancelAutoConvert } = afterPause(TYPING_PAUSE, () =>
  convertSerialTools({ quiet: true }),
);

const field = (id: string) => byId<HTMLTextAreaElement>(id);

function show(
  texts: Partial<Record<(typeof OUTPUTS)[number][0], string>>,
  status: string,
  kind: LineKind,
): void {
  for (const [name, id] of OUTPUTS) setTextValue(field(id), texts[name] ?? '');
  setLine(byId('serialToolsStatus'), status, kind);
}

const resetSerialToolsOutputs = () =>
  show({}, 'Paste a @U serial or deserialized serial text above.', 'warning');

const CONVERTING = 'Converting locally...';

/** The outputs are copied, saved and sent from where they stand, so those of the text before must not stay. */
function followInput(): void {
  serialToolsRunId++;
  show({}, CONVERTING, 'warning');
  scheduleSerialToolsAutoConvert();
}

/** What stands around a serial in a save. */
const AROUND_SERIAL = /^(\W*serial["']?\s*[:=]\s*)?(['"]?)\2,?$/i;

/** Without the quotes and the key that a serial has in a save. Any other text comes back as it is. */
function withoutSaveEntry(text: string): string {
  const serials = findSerials(text);
  const isEntry = serials.length === 1 && AROUND_SERIAL.test(replaceSerials(text, ''));
  return isEntry ? serials[0]! : text;
}

/** Converts what the input holds, a serial or a readable line. A quiet conversion logs nothing. */
export async function convertSerialTools({ quiet = false } = {}): Promise<void> {
  cancelAutoConvert();
  const log = (line: string) => quiet || appendActivity(line);
  const text = getValue('serialToolsInput');
  const run = ++serialToolsRunId;
  if (!text) {
    resetSerialToolsOutputs();
    log('Serial Tools input is empty.');
    return;
  }
  show({}, CONVERTING, 'warning');
  const answer = await callHost('serialToolsConvert', withoutSaveEntry(text));
  if (run !== serialToolsRunId) return;
  const { ok, message } = answer;
  const texts = { ...answer, breakdown: answer.breakdown || answer.parts_breakdown };
  show(texts, message || (ok ? 'Converted successfully.' : 'Conversion failed.'), ok ? 'ok' : 'bad');
  log(ok ? 'Serial converted locally.' : `Serial conversion failed: ${message || 'unknown error'}`);
}

function clearSerialTools(): void {
  cancelAutoConvert();
  serialToolsRunId++;
  setTextValue(field('serialToolsInput'), '');
  resetSerialToolsOutputs();
  appendActivity('Cleared Serial Tools.');
}

/** Binds the converter. */
export function wireSerialConverter(): void {
  byId('serialToolsInput').addEventListener('input', followInput);
  byId('serialToolsConvertBtn').addEventListener('click', () => convertSerialTools());
  byId('serialToolsClearBtn').addEventListener('click', clearSerialTools);
  for (const [, id, button, label] of OUTPUTS)
    byId(button).addEventListener('click', () => copyText(field(id).value, byId('serialToolsStatus'), label));
}
