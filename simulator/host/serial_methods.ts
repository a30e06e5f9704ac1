import { updateSerialLevel } from '../../src/desktop/editor/serial/level';
import { validateSerialCore } from '../../src/desktop/editor/trueforge/validator/validate_serial';
import { isSerial } from '../../src/shared/serial_text';
import { describeSerial, serialsOfDelivery } from '../game/items';
import { sampleRecord } from '../sample_data/game_data/record_fixture';
import { decodeSerial, encodeSerial } from '../services/serial_format';
import { type HostTable, refused } from './table';

type SerialMethod =
  'serialToolsConvert' | 'serialDecodeCheck' | 'validatorBasic' | 'validatorBulk' | 'bl4PartsBreakdown';

const rowsOf = (text: string) =>
  text
    .split(/\r?\n/)
    .map((row) => row.trim())
    .filter(Boolean);

/** What an item is made of, one line a part. */
function breakdown(line: string): string {
  const item = describeSerial(encodeSerial(line));
  const parts = line.match(/\{[^}]*\}|"[^"]*"/g) ?? [];
  return [
    item
      ? `${item.name}: level ${item.level} ${item.rarity} ${item.manufacturer} ${item.type}`
      : 'Unknown item',
    ...parts.map((part, at) => `${String(at + 1).padStart(2)}  ${part}`),
  ].join('\n');
}

/** The verdict on an item, which is the editor's. */
function validate(text: string): { status: string; message: string } {
  try {
    const [serial = ''] = serialsOfDelivery(text);
    const { valid, error } = validateSerialCore(sampleRecord(), decodeSerial(serial), {
      skipSlotOffers: true,
    });
    return valid
      ? { status: 'VUZED', message: 'The game can drop this item.' }
      : { status: 'MODDED', message: error ?? 'The game drops no such item.' };
  } catch (error) {
    return { status: 'ERROR', message: (error as Error).message };
  }
}

function validateRows(text: string) {
  const results = rowsOf(text).map(validate);
  if (!results.length) return refused('Enter a serial first.');
  const count = (status: string) => results.filter((result) => result.status === status).length;
  const summary = `${results.length} checked: ${count('VUZED')} vuzed, ${count('MODDED')} modded, ${count('ERROR')} errors.`;
  const output = results.map(({ status, message }, at) => `${at + 1}. ${status}: ${message}`).join('\n');
  return { ok: true, status: results[0]!.status, summary, output, total: results.length, results };
}

/** Serials and item-code lines: converting, checking, taking apart. */
export const serialMethods: Pick<HostTable, SerialMethod> = {
  serialToolsConvert(text) {
    const given = text.trim();
    const line = isSerial(given) ? decodeSerial(given) : given;
    const serialized = isSerial(given) ? given : encodeSerial(given);
    return { ok: true, serialized, deserialized: line, breakdown: breakdown(line) };
  },
  serialDecodeCheck({ text, level }) {
    const results = rowsOf(text).map((row) => {
      try {
        decodeSerial(updateSerialLevel(row, level));
        return { ok: true };
      } catch (error) {
        return { ok: false, message: (error as Error).message };
      }
    });
    return { ok: true, results };
  },
  validatorBasic: validateRows,
  validatorBulk: validateRows,
  bl4PartsBreakdown: (serial) => ({ ok: true, breakdown: breakdown(decodeSerial(serial.trim())) }),
};
