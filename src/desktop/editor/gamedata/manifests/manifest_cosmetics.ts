/*
 * Builds two lists from the raw game files: the weapon skins to choose from, and the ids under
 * which a profile records unlocked cosmetics. Skins are collected in a map by token, then sorted
 * for display. Cosmetic ids need two passes over the same entries: the first learns which profile
 * section each unlockable stands for, and the second joins a section to each cosmetic reward. Both
 * passes must cover all files in that order, since a reward's parent may be defined in a later
 * file.
 */
import { leadingInt, textOf } from '../../../../shared/text';
import { definitions, isRecord, isText, listOf, member, tableEntries, translatedText } from '../merge/tables';
import type { Raw } from '../record';

interface WeaponSkinOption {
  /** The skin's token in item codes. */
  readonly invCustom: string;
  readonly label: string;
  readonly sortOrder: number;
  readonly serialIndex: number | null;
}

/**
 * Sort order of a skin that states none, so that it comes after those with smaller numbers.
 */
const UNSORTED = 100_000;

/** The weapon skins in the game's own order. A later file replaces a skin in its place. */
export function collectWeaponSkins(files: readonly unknown[]): WeaponSkinOption[] {
  const skins = new Map<string, WeaponSkinOption>();
  for (const [, skin] of files.flatMap((file) => definitions(file, 'inv_custom'))) {
    const invCustom = textOf(skin.inv_custom);
    if (!invCustom) continue;
    // NaN marks an index that could not be read and becomes null below, which keeps it apart from
    // a real 0.
    const serialIndex = leadingInt(member(skin.serialindex, 'index'), Number.NaN);
    skins.set(invCustom, {
      invCustom,
      label: translatedText(skin.uiname, ', ') || translatedText(skin.displayname, ', ') || invCustom,
      sortOrder: leadingInt(skin.sortorder, UNSORTED),
      serialIndex: Number.isNaN(serialIndex) ? null : serialIndex,
    });
  }
  const { compare } = new Intl.Collator(undefined, { sensitivity: 'base' });
  return [...skins.values()].sort((a, b) => a.sortOrder - b.sortOrder || compare(a.label, b.label));
}

/** The ids under which a profile keeps unlocked cosmetics, such as `Unlockable_Weapons.Cosmetics_…`. */
export function collectCosmetics(files: readonly unknown[]): string[] {
  const entries = files.flatMap((file) => tableEntries(file, 'unlockable'));
  const sections = new Map<string, string>();
  for (const [name, definition] of entries.flatMap((entry) => Object.entries(entry))) {
    const unlockable = member(definition, 'unlockable');
    if (isText(unlockable) && unlockable.startsWith('Unlockable_'))
      sections.set(name.toLowerCase(), profileSection(unlockable));
  }
  const ids = new Set<string>();
  for (const entry of entries) {
    // Names are compared in lower case because files may differ in how they write the same
    // unlockable.
    const parent = Object.keys(entry).find((name) => sections.has(name.toLowerCase()));
    const parentSection = parent && sections.get(parent.toLowerCase());
    for (const reward of listOf(entry.__dep_entries).flatMap(cosmeticRewards)) {
      // The parent's section wins; otherwise the first of the comma-separated unlock methods
      // decides. A reward with neither gives an empty section and is dropped by the next check.
      const section = parentSection || profileSection(textOf(reward.unlockmethod).split(',')[0]!);
      if (section.startsWith('Unlockable_')) ids.add(`${section}.${reward.entry}`);
    }
  }
  return [...ids].sort();
}

function cosmeticRewards(group: unknown): Raw[] {
  if (!isRecord(group)) return [];
  return Object.values(group).flatMap((reward) => {
    const tag = member(member(reward, 'typetag'), 'tagname');
    const isCosmetic = isText(tag) && tag.startsWith('Reward.Item.Cosmetic.');
    return isRecord(reward) && isCosmetic && isText(reward.entry) ? [reward] : [];
  });
}

/** The profile section that keeps what this unlock method unlocks. */
function profileSection(method: string): string {
  const token = method.trim();
  if (token === 'Unlockable_WeaponSkin') return 'Unlockable_Weapons';
  if (token === 'vehicle_unlockables') return 'Unlockable_Vehicles';
  // A trailing `_Cosmetics` is cut, so `Unlockable_Heads_Cosmetics` becomes `Unlockable_Heads`.
  return token.replace(/_Cosmetics$/, '');
}
