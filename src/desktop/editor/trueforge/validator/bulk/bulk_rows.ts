/** What a bulk run keeps of each item, and what its summary and tables say about them. */
import { leadingInt } from '../../../../../shared/text';
import type { GameDataRecord } from '../../../gamedata/record';
import type { Decoded } from '../../../serial/serial_calls';
import { isJudged } from '../item_results';
import type { SerialValidationDetails, SerialValidationResult } from '../result';
import { validateSerialCore } from '../validate_serial';

/** An item of a run, before it is judged. */
export interface BulkItem {
  /** Its line as it was pasted, from 1. */
  readonly lineNumber: number;
  /** Its line in the input as the run left it, from 0. */
  readonly place: number;
  readonly original: string;
  readonly decoded: Decoded;
}

/** The same with its verdict, without the list of its parts. */
export type BulkValidationRow = BulkItem & SerialValidationResult;

/** The item as a line where it could be decoded, else as it was pasted. */
export const textOfItem = ({ decoded, original }: BulkItem) => (decoded.ok ? decoded.line : original);

/** Judges an item past the cache of verdicts, which a long list would only flush. */
export function judgeItem(data: GameDataRecord, item: BulkItem): BulkValidationRow {
  const { decoded } = item;
  if (!decoded.ok) return { ...item, valid: false, error: decoded.message, details: null };
  return { ...item, ...validateSerialCore(data, decoded.line, { skipSlotOffers: true }) };
}

const [WHOLE_HINT, SERIAL_HINT, LINE_HINT] = [24, 14, 18];

/** An item in short, for the progress of a run. */
export function bulkRowHint({ lineNumber, original }: BulkItem): string {
  const length = original.startsWith('@') ? SERIAL_HINT : LINE_HINT;
  return `L${lineNumber} ${original.length > WHOLE_HINT ? `${original.slice(0, length)}…` : original}`;
}

/** What is wrong with an item, for its row. */
export function errorCellOf({ details, error }: SerialValidationResult): string {
  if (!details || !isJudged({ details })) return error ?? '';
  const { missingParts, exclusionErrors, tagErrors, validationIssues } = details;
  return [
    missingParts.length > 0 && `${missingParts.length} part(s) not found`,
    exclusionErrors.length > 0 && `Exclusion: ${exclusionErrors.join('; ')}`,
    tagErrors.length > 0 && `Tags: ${tagErrors.join('; ')}`,
    ...validationIssues,
  ]
    .filter(Boolean)
    .join(' | ');
}

/** "12:7" for part 7 of type 12, "5" for a part of the item's own type. */
export const missingPartKey = ({ rootSerial, serial }: SerialValidationDetails['missingParts'][number]) =>
  rootSerial === null ? String(serial) : `${rootSerial}:${serial}`;

/** The keys of missing parts, each once, by their first number. */
export function sortedDistinctKeys(keys: readonly string[]): string[] {
  return [...new Set(keys)].sort((a, b) => {
    const difference = leadingInt(a, Number.NaN) - leadingInt(b, Number.NaN);
    return Number.isNaN(difference) ? a.localeCompare(b) : difference;
  });
}
