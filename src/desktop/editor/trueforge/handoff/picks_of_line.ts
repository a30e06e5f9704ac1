/** What a builder must hold in order to write the item of a checked line again. */
import { indexOf } from '../../gamedata/index';
import type { DepEntry, GameDataRecord, RootDefinition } from '../../gamedata/record';
import { MI_DOES_NOT_EXIST_TABLE, type MiPartLine, normalizeDecodedLines } from '../modded/part_lines';
import { makeMiCrossPartRef, makeMiMissingPartRef } from '../modded/part_refs';
import { moddedTableNameNativeOrCross } from '../modded/slot_routing';
import { getSelectedCompRules } from '../rules/comp_rules';
import { sortArrayBlockRunsByDependency, sortPartsByCanonicalAndDependencyOrder } from '../rules/part_order';
import { resolvePartEntryForSerialOutput, tokenOfPartKey } from '../text/part_tokens';
import { formatPartTokenForSerial } from '../text/rebuilt_line';
import { getOrValidateSerialResult, getValidationClassFromResult } from '../validator/item_results';
import { SERIAL_VALIDATION_CLASS } from '../validator/outcome';
import type { SerialValidationDetails, SerialValidationResult } from '../validator/result';
import type { ValidatedPart } from '../validator/validated_part';

export interface LoadedItem {
  readonly root: RootDefinition;
  readonly details: SerialValidationDetails;
  /** The picks of the builder for items of the game. */
  readonly keys?: ReadonlySet<string>;
  /** The picks of the Modded builder. */
  readonly lines?: readonly MiPartLine[];
}

/** An item, or why the builder does not take it. */
type Outcome = LoadedItem | string;

const { PASS_ALL, FAIL_ORDER, MODDED_BUILD } = SERIAL_VALIDATION_CLASS;
const NO_PARTS = 'No valid parts to apply to the builder.';
const NO_ROOT = 'Root definition not found for this item.';

const isSoundButForOrder = (result: SerialValidationResult) =>
  [PASS_ALL, FAIL_ORDER].some((kind) => kind === getValidationClassFromResult(result));

/** The picks for an item of the game. One whose parts are out of order is taken from its reordered line. */
export function strictItemOf(data: GameDataRecord, given: SerialValidationResult, reordered = ''): Outcome {
  const kind = getValidationClassFromResult(given);
  if (kind === MODDED_BUILD) return 'Cannot push this validation result.';
  if (!isSoundButForOrder(given)) return 'Cannot push: balance fail or prerequisite failures.';
  const line =
    kind === FAIL_ORDER ? reordered.trim() || given.details?.reorderedSerial : given.details?.inputSerial;
  if (!line)
    return kind === FAIL_ORDER
      ? 'Add or generate a reordered serial first, then push.'
      : 'No deserialized serial to push.';
  const result = getOrValidateSerialResult(data, line);
  const { details } = result;
  if (!details || !isSoundButForOrder(result)) return 'Re-validation failed — cannot push to builder.';
  const root = indexOf(data).root(details.rootKey);
  if (!root) return NO_ROOT;
  const parts = details.validatedParts ?? [];
  const ordered = sortArrayBlockRunsByDependency(sortPartsByCanonicalAndDependencyOrder(parts, root));
  const keys = keysOf(data, root, ordered);
  return keys.size ? { root, details, keys } : NO_PARTS;
}

/** The picks for an item that is being repaired: all its parts that its type may take, sound or not. */
export function repairedItemOf(data: GameDataRecord, details: SerialValidationDetails): LoadedItem | null {
  const root = indexOf(data).root(details.rootKey);
  const kept = (details.validatedParts ?? []).filter((part) => part.rootMatches);
  return root ? { root, details, keys: keysOf(data, root, kept) } : null;
}

/** Parts go by their plain keys, unless that key means another root's part when seen from this one. */
function keysOf(data: GameDataRecord, root: RootDefinition, parts: readonly ValidatedPart[]): Set<string> {
  const keyOf = (entry: DepEntry) =>
    resolvePartEntryForSerialOutput(data, root, entry.key) === entry
      ? entry.key
      : makeMiCrossPartRef(entry.rootKey, entry.key);
  return new Set(parts.flatMap(({ foundPart }) => (foundPart ? keyOf(foundPart) : [])));
}

/** The part lines for any item, with its tokens in their order, unknown ones too. */
export function moddedItemOf(data: GameDataRecord, line: string): Outcome {
  const { details } = getOrValidateSerialResult(data, line, { moddedRelaxedValidation: true });
  if (!details) return 'Missing root or parts in decode result.';
  const root = indexOf(data).root(details.rootKey);
  if (!root) return NO_ROOT;
  const parts = (details.validatedParts ?? []).toSorted((a, b) => a.index - b.index);
  const rules = getSelectedCompRules(
    data,
    root,
    parts.flatMap(({ foundPart }) => foundPart?.key ?? []),
  );
  const lines = parts.map((part): MiPartLine => {
    const { foundPart, foundInRoot, index: _miOrder } = part;
    const partKey = makeMiCrossPartRef(foundInRoot ?? '', foundPart?.key ?? '');
    if (!foundPart) {
      const unknown = makeMiMissingPartRef(rawToken(part));
      return { tableName: MI_DOES_NOT_EXIST_TABLE, partKey: unknown, qty: 1, _miOrder };
    }
    const tableName = moddedTableNameNativeOrCross(root, rules, foundPart);
    // Only the token tells which of several parts with one key is meant, or that a shield writes a shared part as its own.
    const token = formatPartTokenForSerial(part);
    const isOwnWay = token !== tokenOfPartKey(data, root, partKey);
    return { tableName, partKey, qty: 1, _miOrder, ...(isOwnWay && { token }) };
  });
  const named = lines.filter(({ partKey }) => partKey);
  return named.length ? { root, details, lines: normalizeDecodedLines(data, root, named) } : NO_PARTS;
}

/** A member of a bracket list stands for itself alone. */
const rawToken = (part: ValidatedPart) =>
  part.isArrayBlock ? formatPartTokenForSerial(part) : part.rawPatternText;

/** Root key → the known parts that a text names for it; of several lines for one root the last counts. */
export function picksOfText(data: GameDataRecord, text: string) {
  const picks = new Map<string, Set<string>>();
  const unknown: string[] = [];
  for (const line of text.split('\n')) {
    const { details } = getOrValidateSerialResult(data, line);
    const root = details && indexOf(data).root(details.rootKey);
    const parts = details?.validatedParts ?? [];
    const keys = root && keysOf(data, root, parts);
    if (root && keys?.size) picks.set(root.key, keys);
    unknown.push(...parts.filter(({ foundPart }) => !foundPart).map(rawToken));
  }
  return { picks, unknown };
}
