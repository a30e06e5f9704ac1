import { normalizeNumericPartSerial } from '../../serial/item_line';
import type { LinePart } from '../rules/line_part';
import { runsOf } from '../rules/part_order';

/**
 * Writes a line with its parts in the given order, behind its head as that was written. Parts of one bracket list
 * that stand side by side share it again.
 */
export function buildReorderedSerialWithArrayBlocks(head: string, parts: readonly LinePart[]): string {
  const listKey = (part: LinePart) =>
    part.isArrayBlock && part.rootSerial !== null ? part.arrayBlockKey : null;
  const tokens = runsOf(parts, listKey).map((run) =>
    run.length > 1
      ? `{${run[0]!.rootSerial}:[${run.map(({ serial }) => serial).join(' ')}]}`
      : formatPartTokenForSerial(run[0]!),
  );
  return `${head} ${tokens.filter(Boolean).join(' ')}|`;
}

const isQuoted = (text: string) => text.length > 1 && text.startsWith('"') && text.endsWith('"');

/** A part as a line names it: by its number, else by its key. */
export function formatPartTokenForSerial(part: LinePart): string {
  const { rootSerial, serial, rawPatternText, partKey, foundPart } = part;
  const written = [rawPatternText, String(serial)].map((text) => text.trim()).find(isQuoted);
  if (written) return written;
  const number = normalizeNumericPartSerial(serial);
  if (number === null) return formatQuotedPartSerialToken(partKey ?? '', foundPart);
  return rootSerial === null ? `{${number}}` : `{${rootSerial}:${number}}`;
}

/** A part's key as a line names it; keys that several item types share go with their type's. */
export function formatQuotedPartSerialToken(
  partKey: string,
  entry: { readonly key: string; readonly rootKey: string } | null,
): string {
  const key = partKey.trim() || (entry?.key.trim() ?? '');
  if (!key || isQuoted(key)) return key;
  const typeKey = key.includes('.')
    ? ''
    : /^stat(?:special|[23])?_/i.test(key)
      ? 'classmod'
      : /^comp_/i.test(key) && entry?.rootKey;
  return typeKey ? `"${typeKey}.${key}"` : `"${key}"`;
}
