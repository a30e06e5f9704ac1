import { findSerials, isSerial, SHORTEST_SERIAL } from '../../../../shared/serial_text';
import { clamp, leadingInt } from '../../../../shared/text';
import { ITEM_MAX_LEVEL, levelOfSerial } from '../../serial/level';

// Which of the serials in the editor's outputs is sent, how often and at which level.

/** Gives the text of a field by its id; empty for one that is not on the tab in sight, or not on the page. */
type ReadField = (id: string) => string;

/** A message for the panel's status line. */
export interface Notice {
  text: string;
  ok: boolean;
}

export const success = (text: string): Notice => ({ text, ok: true });
export const warning = (text: string): Notice => ({ text, ok: false });

export interface SerialChoice {
  /** Each serial once, with the labels of the outputs that hold it. */
  detected: { serial: string; labels: string[] }[];
  pendingSerial: string;
  confirmedSerial: string;
  /** The editor has changed since the serial was confirmed. */
  stale: boolean;
}

export const NO_CHOICE: SerialChoice = { detected: [], pendingSerial: '', confirmedSerial: '', stale: false };
export const NOTHING_TO_SEND = 'No confirmed item serial is ready to send. Build or select an item first.';
export const CHOOSE_ONE = 'Multiple @U serials detected. Choose the serial to send.';

const SOURCE_DEFS = [
  { id: 'finalOutputBase85', label: 'Final Base85 Output', level: 'outputLevel' },
  { id: 'mi_finalOutputBase85', label: 'Modded Item Base85 Output', level: 'mi_outputLevel' },
  { id: 'serializedOutput', label: 'Serialized Output' },
  { id: 'bulk-serial-output', label: 'Bulk Serial Output' },
];

/**
 * Looks at the outputs afresh. Of several serials the one that was chosen before is confirmed. So is a lone one,
 * unless the user had passed it over: it is alone while the chosen item's builder works, or shows an error.
 */
export function detectSerials(read: ReadField, before = NO_CHOICE): SerialChoice {
  const labels = new Map<string, string[]>();
  for (const { id, label } of SOURCE_DEFS)
    for (const serial of new Set(findSerials(read(id))))
      labels.set(serial, [...(labels.get(serial) ?? []), label]);
  const detected = [...labels].map(([serial, labels]) => ({ serial, labels }));
  const chosen = before.pendingSerial;
  const found = detected.find(({ serial }) => detected.length === 1 || serial === chosen)?.serial ?? '';
  const passedOver = chosen && chosen !== found && before.detected.some(({ serial }) => serial === found);
  return { detected, pendingSerial: found, confirmedSerial: passedOver ? '' : found, stale: false };
}

/** What is wrong with a serial; empty when nothing is. */
export function serialValidationMessage(serial: string): string {
  if (!serial) return NOTHING_TO_SEND;
  if (!isSerial(serial)) return 'Invalid serial: select exactly one @U item serial.';
  return serial.length < SHORTEST_SERIAL ? 'Invalid serial: item serial is too short.' : '';
}

/** What the preview says above the serial that it shows. */
export function previewOf({ detected, pendingSerial, confirmedSerial, stale }: SerialChoice): Notice {
  if (confirmedSerial) {
    if (stale) return warning('Confirmed serial may be stale - refresh and confirm before sending:');
    const problem = serialValidationMessage(confirmedSerial);
    return problem ? warning(problem) : success('Serial to Send confirmed:');
  }
  if (pendingSerial) return warning('Detected serial ready to confirm or send:');
  if (detected.length > 1)
    return warning('Multiple @U serials detected. Choose one, then send or click Confirm Serial.');
  return warning('No serial confirmed yet');
}

/** A serial as the chooser lists it: a long one by its two ends. */
export const shortSerial = (serial: string) => serial.replace(/^(.{18}).{7,}(.{10})$/, '$1...$2');

/** The level that the builder of a serial shows, else the one that the serial holds, as with several items in a builder. */
export function currentLevel(read: ReadField, serial: string): number {
  const builder = SOURCE_DEFS.find(({ id, level }) => level && findSerials(read(id)).join() === serial);
  const shown = leadingInt(read(builder?.level ?? ''), Number.NaN);
  const level = Number.isNaN(shown) ? levelOfSerial(serial) : shown;
  return clamp(level ?? ITEM_MAX_LEVEL, 1, ITEM_MAX_LEVEL);
}
