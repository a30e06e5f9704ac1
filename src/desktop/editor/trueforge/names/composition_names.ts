import { distinctIgnoringCase } from '../../../../shared/text';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';
import type { Composition } from '../rules/composition';
import { capitalisedWords, getDisplayNameForPartOrFallback } from './part_names';
import { resolveInvCompDisplaySuffix } from './unique_names';

/** The compositions of plain items, and those on which others are based. */
const PLAIN: ReadonlyMap<string, string> = new Map([
  ['comp_01_common', 'Generic Common composition'],
  ['comp_02_uncommon', 'Generic Uncommon composition'],
  ['comp_03_rare', 'Generic Rare composition'],
  ['comp_04_epic', 'Generic Epic composition'],
  ['comp_05_legendary', 'Generic Legendary composition'],
  ['base_comp_01_common', 'Common (base)'],
  ['base_comp_02_uncommon', 'Uncommon (base)'],
  ['base_comp_03_rare', 'Rare (base)'],
  ['base_comp_04_epic', 'Epic (base)'],
  ['base_comp_05_legendary', 'Legendary (base)'],
  ['base_comp_06_pearlescent', 'Pearlescent (base)'],
]);

/** What users read for a composition: `05 Legendary Zephyr (Zephyr Fang)` for that of a unique item. */
export function getModdedInvCompBrowseDisplayName(
  data: GameDataRecord,
  root: RootDefinition | null,
  composition: Composition,
): string {
  const key = composition.key.trim();
  const plain = PLAIN.get(key.toLowerCase());
  if (plain) return plain;
  if (!/^comp_(?:05_legendary|06_pearl(?:escent)?)_./i.test(key)) {
    return getDisplayNameForPartOrFallback(composition, data.invNamePartDisplayNames) ?? key;
  }
  const [matched] = getInvLegendarySuffixMatchedDisplayNames(extractUniqueInvCompSuffix(key), data);
  const found = resolveInvCompDisplaySuffix(data, root, composition);
  // Without a root the parts of another item may answer, so there the name table goes first.
  const isOfRoot = root && !/^comp_06_pearlescent_/i.test(key);
  const name = isOfRoot ? (found ?? matched) : (matched ?? found);
  return formatInvCompWithUniqueSuffix(getInvCompFriendlyBaseFromKey(key), name ?? '');
}

/** What a composition's card is headed with. */
export function getTrueforgeInvCompPartDisplayName(
  data: GameDataRecord,
  root: RootDefinition,
  composition: Composition,
): string {
  return getModdedInvCompBrowseDisplayName(data, root, composition).trim() || 'Unknown';
}

/** `zephyr` of `comp_05_legendary_zephyr`; other keys whole. In lower case. */
export function extractUniqueInvCompSuffix(key: string): string {
  return key
    .trim()
    .toLowerCase()
    .replace(/^comp_(?:05_legendary|06_pearl(?:escent)?)_(?=.)/, '');
}

/** `a_b_c`, `b_c` and `c` of `a_b_c`. */
const endsOf = (id: string) => id.split('_').map((_, at, words) => words.slice(at).join('_'));
const squashed = (id: string) => id.replaceAll('_', '');

type Names = GameDataRecord['invNamePartDisplayNames'];
type PlacedName = readonly [place: number, name: string];

const nameIndexes = new WeakMap<Names, Record<'whole' | 'squashed' | 'end', Map<string, PlacedName[]>>>();

/** The game's names by the ways in which a key may end like their ids: every unique item asks all of them. */
function indexOfNames(names: Names) {
  return remembered(nameIndexes, names, () => {
    const index = { whole: new Map(), squashed: new Map(), end: new Map() };
    for (const [place, [key, name]] of [...names].entries()) {
      const id = key.replace(/^np_/, '');
      if (!id || !name.trim()) continue;
      const add = (map: Map<string, PlacedName[]>, text: string) =>
        remembered(map, text, () => []).push([place, name.trim()]);
      add(index.whole, id);
      add(index.squashed, squashed(id));
      for (const end of endsOf(id)) add(index.end, end);
    }
    return index;
  });
}

/** The game's names whose ids resemble the end of a composition's key, in the order of their table. */
export function getInvLegendarySuffixMatchedDisplayNames(
  suffix: string,
  { invNamePartDisplayNames }: Pick<GameDataRecord, 'invNamePartDisplayNames'>,
): string[] {
  // A bare number ends the ids of countless other items.
  if (/^\d*$/.test(suffix)) return [];
  const index = indexOfNames(invNamePartDisplayNames);
  const names = [
    ...(index.squashed.get(squashed(suffix.replace(/^np_/, ''))) ?? []),
    ...(index.end.get(suffix) ?? []),
    ...endsOf(suffix).flatMap((end) => index.whole.get(end) ?? []),
  ]
    .sort(([a], [b]) => a - b)
    .map(([, name]) => name);
  return distinctIgnoringCase(names);
}

/** `05 Legendary Zephyr` of `comp_05_legendary_zephyr`. */
export function getInvCompFriendlyBaseFromKey(key: string): string {
  return capitalisedWords(
    key
      .trim()
      .replace(/^comp_/i, '')
      .replaceAll('_', ' '),
  );
}

/** Adds the name of the unique item to a composition's own, unless that says it already. */
function formatInvCompWithUniqueSuffix(base: string, uniqueName: string): string {
  const name = uniqueName.trim();
  const says = base.toLowerCase() === name.toLowerCase() || base.includes(`(${name})`);
  return !name || says ? base : `${base} (${name})`;
}
