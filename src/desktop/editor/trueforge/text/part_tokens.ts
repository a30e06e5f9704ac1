import { entriesOf, indexOf, partNumber } from '../../gamedata/index';
import type { DepEntry, GameDataRecord, RootDefinition } from '../../gamedata/record';
import { parseMiCrossPartRef, parseMiMissingPartRef } from '../modded/part_refs';
import { findPartDepEntryForRootContext, ownerNumberOf } from '../rules/part_lookup';
import { formatQuotedPartSerialToken } from './rebuilt_line';

/** The entry behind a picked key, as seen from the item's root; null when the data lack it. */
export function resolvePartEntryForSerialOutput(
  data: GameDataRecord,
  root: RootDefinition,
  key: string,
): DepEntry | null {
  const reference = parseMiCrossPartRef(key);
  if (!reference) return findPartDepEntryForRootContext(data, root, key);
  const source = indexOf(data).root(reference.sourceRootKey);
  const own = source && entriesOf(source).entry(reference.partKey);
  return own ?? indexOf(data).entry(reference.partKey)?.entry ?? null;
}

/** A part as an item of this root names it: {7} for its own, {3:7} for another root's, else by its key. */
export function formatDeserializedPartToken(
  data: GameDataRecord,
  root: RootDefinition,
  entry: DepEntry,
): string {
  const number = partNumber(entry);
  if (number === null) return formatQuotedPartSerialToken(entry.key, entry);
  const owner = ownerNumberOf(data, entry);
  return Number.isFinite(owner) && owner !== root.serialIndex ? `{${owner}:${number}}` : `{${number}}`;
}

/** The skin belongs at the end of the line, not among the parts. */
const SKIN_TOKEN = /^"(?:c"$|Cosmetics_)/i;

/** The token for a picked key of any kind; empty when it stands for nothing. */
export function tokenOfPartKey(data: GameDataRecord, root: RootDefinition, key: string): string {
  const unknown = parseMiMissingPartRef(key)?.rawToken.trim();
  if (unknown !== undefined) return SKIN_TOKEN.test(unknown) ? '' : unknown;
  const entry = resolvePartEntryForSerialOutput(data, root, key);
  return entry ? formatDeserializedPartToken(data, root, entry) : '';
}
