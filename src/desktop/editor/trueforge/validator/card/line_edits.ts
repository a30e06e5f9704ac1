/** What a card's buttons do to the line that it shows. Each changes one part and leaves every other character. */
import { indexOf } from '../../../gamedata/index';
import { normalizeDepTableName } from '../../../gamedata/lookup/slot_name';
import type { DepEntry, GameDataRecord } from '../../../gamedata/record';
import { insertPartToken, removeOneValidatorPartFromDeserializedSerial } from '../../../serial/line_segments';
import { buildCanonicalPartTypeMap } from '../../roots/slot_order';
import { formatDeserializedPartToken } from '../../text/part_tokens';
import type { SerialValidationDetails } from '../result';
import type { ValidatedPart } from '../validated_part';

/** The line without one of its parts. Throws with a message for the user. */
export function lineWithoutPart({ inputSerial }: SerialValidationDetails, part: ValidatedPart): string {
  const line = removeOneValidatorPartFromDeserializedSerial(inputSerial.trim(), part);
  if (line && line !== inputSerial.trim()) return line;
  throw new Error('Could not remove that part from the serial (format may be unsupported).');
}

/** The line with one more part, where the game lists the parts of its slot. Throws with a message for the user. */
export function lineWithPart(
  data: GameDataRecord,
  details: SerialValidationDetails,
  entry: DepEntry,
): string {
  const root = indexOf(data).root(details.rootKey);
  if (!root) throw new Error('Root definition not found.');
  const ranks = buildCanonicalPartTypeMap(root);
  const rankOf = (slot: string) => ranks.get(slot) ?? ranks.size;
  const rank = rankOf(normalizeDepTableName(entry.depTableName));
  const behind = details.validatedParts?.findLast(({ partType }) => rankOf(partType) <= rank) ?? null;
  const line = insertPartToken(
    details.inputSerial.trim(),
    formatDeserializedPartToken(data, root, entry),
    behind,
  );
  if (!line) throw new Error('Could not build serial from selections.');
  return line;
}
