import { isRecord, isText, listOf, referredName } from '../../gamedata/merge/tables';
import type { GameDataRecord, Raw, TableItem } from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';

/** What the names of a part are read from; compositions are named like parts. */
type NamedPart = Pick<TableItem, 'key' | 'aspects' | 'item'>;

type Names = GameDataRecord['invNamePartDisplayNames'];

/** The aspects of a part: those that its root lists, then those of its own record. */
export function aspectsOf({ aspects, item }: Pick<NamedPart, 'aspects' | 'item'>): Raw[] {
  return [...listOf(aspects), ...listOf(item?.aspects)].filter(isRecord);
}

/**
 * The ids under which the game keeps a part's names, the one to show first. A part lists its base name before
 * the more special one, so the second leads and the others follow outwards from it.
 */
function nameIdsOf(part: NamedPart): string[] {
  const ids = aspectsOf(part)
    .filter(({ structtype }) => isText(structtype) && structtype.includes('InventoryNamingAspect'))
    .flatMap(({ titlepartlist }) => listOf(titlepartlist))
    .map((reference) => referredName(reference, 'inv_name_part'))
    .filter(Boolean);
  const names = ids.filter((id) => /^np_/i.test(id));
  return names.length ? [...names.slice(0, 2).reverse(), ...names.slice(2)] : ids;
}

/** The name that the game shows for a part; null for the many parts that have none. */
export function getDisplayNameForPart(part: NamedPart, names: Names): string | null {
  const found = nameIdsOf(part).map((id) => names.get(id.toLowerCase()));
  return found.find((name) => name?.trim()) ?? null;
}

const known = new WeakMap<Names, WeakMap<NamedPart, string>>();

/** The same, else a name made from the id of the missing one. */
export function getDisplayNameForPartOrFallback(part: NamedPart, names: Names): string | null {
  const ofNames = remembered(known, names, () => new WeakMap<NamedPart, string>());
  const name = remembered(
    ofNames,
    part,
    () =>
      getDisplayNameForPart(part, names) ??
      nameIdsOf(part).map(displayNameFromNpKeyLoose).find(Boolean) ??
      '',
  );
  return name || null;
}

/** "Hot Shot" of `np_hot_shot`; empty for the ids of class mods, which say nothing. */
function displayNameFromNpKeyLoose(id: string): string {
  const lower = id.trim().toLowerCase();
  if (/_cm_|cm_ds_leg|_leg_\d{1,3}$/.test(lower)) return '';
  const words = titleWords(lower.replace(/^np_/, ''));
  return words.length > 6 ? '' : words.join(' ');
}

/** The words of a key, each with a capital. */
export function titleWords(key: string): string[] {
  return key
    .split(/[_\s]+/)
    .filter(Boolean)
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1).toLowerCase());
}

/** The text with a capital at the beginning of each word; nothing else changes. */
export const capitalisedWords = (text: string) => text.replace(/\b\w/g, (letter) => letter.toUpperCase());

/** "Body 01 A" of `part_body_01_a`, for parts that the game gives no name. */
export function getFriendlyPartName(key: string): string {
  return key ? capitalisedWords(key.replace(/^(?:part|inv|comp)_/i, '').replaceAll('_', ' ')) : 'Unknown';
}
