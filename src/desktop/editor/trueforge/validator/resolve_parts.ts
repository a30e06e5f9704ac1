import { entriesOf, indexOf } from '../../gamedata/index';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { DepEntry, GameDataRecord, RootDefinition } from '../../gamedata/record';
import { normalizeNumericPartSerial, parseSerialPatterns } from '../../serial/item_line';
import type { PartInCheck } from './validated_part';

/** What a token says of one part. */
type Named = Pick<PartInCheck, 'serial' | 'rootSerial' | 'withinArrayIndex'> & {
  readonly partKey: string | null;
  readonly found: Found | undefined;
};

interface Found {
  readonly root: RootDefinition;
  readonly entry: DepEntry;
}

/** Finds the part that a line names by its number alone. */
type OwnParts = (number: number) => Found | undefined;

/** Finds the parts of a line in the game data. Those that were found come first. */
export function resolveParts(data: GameDataRecord, partList: string, own: OwnParts): PartInCheck[] {
  const parts: PartInCheck[] = [];
  parseSerialPatterns(partList).forEach((token, patternTokenIndex) => {
    const isQuotedKeyPart = token.startsWith('"');
    const named = isQuotedKeyPart ? [partOfKey(data, token)] : partsOfBraces(data, token, own);
    for (const { found, partKey, rootSerial, serial, withinArrayIndex } of named) {
      const isArrayBlock = withinArrayIndex !== null;
      parts.push({
        index: parts.length + 1,
        serial,
        rootSerial,
        isBaseComp: rootSerial !== null,
        partKey: found?.entry.key || partKey,
        partType: found
          ? normalizeDepTableName(found.entry.depTableName)
          : /^comp_/i.test(partKey ?? '')
            ? 'inv_comp'
            : 'unknown',
        found: found !== undefined,
        foundInRoot: found?.root.key ?? null,
        foundPart: found?.entry ?? null,
        rootMatches: found !== undefined,
        isValid: found !== undefined,
        validationIssue: null,
        orderIssue: false,
        isArrayBlock,
        arrayBlockKey: isArrayBlock ? `${patternTokenIndex}_${rootSerial ?? 'main'}` : null,
        patternTokenIndex,
        withinArrayIndex,
        rawPatternText: token,
        isQuotedKeyPart,
      });
    }
  });
  return [...parts.filter((part) => part.found), ...parts.filter((part) => !part.found)];
}

/** A key in quotes means the first part of the game data that is keyed so; the type before its dot says nothing. */
function partOfKey(data: GameDataRecord, token: string): Named {
  const key = token.slice(1, -1);
  const partKey = key.slice(key.indexOf('.') + 1).trim();
  return {
    serial: token,
    rootSerial: null,
    withinArrayIndex: null,
    partKey,
    found: partKey ? indexOf(data).entry(partKey) : undefined,
  };
}

function partsOfBraces(data: GameDataRecord, token: string, own: OwnParts): Named[] {
  const body = token.slice(1, -1);
  const [, type, rest = ''] = /^([^:]+):(.*)$/s.exec(body) ?? [undefined, undefined, body];
  const isList = body.includes('[') && body.includes(']');
  const numbers = isList
    ? rest
        .trim()
        .slice(1, -1)
        .split(/\s+/)
        .map(normalizeNumericPartSerial)
        .filter((number) => number !== null)
    : [normalizeNumericPartSerial(rest)];
  const rootSerial = type === undefined ? null : normalizeNumericPartSerial(type);
  const typeRoot = rootSerial === null ? undefined : indexOf(data).rootByNumber(rootSerial);
  return numbers.map((number, place) => ({
    serial: number ?? body,
    rootSerial: number === null ? null : rootSerial,
    withinArrayIndex: numbers.length > 1 ? place : null,
    partKey: null,
    found:
      number === null ? undefined : type === undefined ? own(number) : typeRoot && partOn(typeRoot, number),
  }));
}

function partOn(root: RootDefinition, number: number): Found | undefined {
  const entry = entriesOf(root).byNumber(number);
  return entry && { root, entry };
}

const SHIELD_TYPES = /^(?:energy_|armor_)?shield$/i;

/** Shields may write the parts of the general shield types like their own. */
export function ownPart(data: GameDataRecord, root: RootDefinition, number: number): Found | undefined {
  const own = partOn(root, number);
  if (own || !/^shield$|energy_shield|armor_shield/i.test(root.key)) return own;
  for (const type of data.rootDefinitions) {
    const shared = type !== root && SHIELD_TYPES.test(type.key) ? partOn(type, number) : undefined;
    if (shared) return shared;
  }
  return undefined;
}
