import { UNIQUES } from '../sample_data/game_data/uniques';
import type { ItemDescription } from '../sample_data/item_description';

const GUNS = ['Pistol', 'SMG', 'Assault Rifle', 'Shotgun', 'Sniper', 'Heavy Weapon'];

/** What gear improves, by its type; guns have the first of these. */
const BONUSES: Record<string, string[]> = {
  Gun: ['Gun Damage', 'Reload Speed'],
  Shield: ['Shield Capacity', 'Recharge Rate', 'Damage Reduction', 'Maximum Health'],
  Grenade: ['Ordnance Damage', 'Blast Radius', 'Cooldown Rate', 'Status Chance'],
  Repkit: ['Healing', 'Duration', 'Cooldown Rate', 'Movement Speed'],
  Enhancement: ['Gun Damage', 'Fire Rate', 'Magazine Size', 'Critical Damage'],
  'Class Mod': ['Action Skill Damage', 'Skill Cooldown Rate', 'Melee Damage', 'Maximum Health'],
};

/** The stats and perks that this game gives an item; always the same for the same item. */
export function itemFacts({ name, type, level, element }: ItemDescription) {
  const seed = [...name].reduce((sum, letter) => sum + letter.charCodeAt(0), level);
  const gun = GUNS.includes(type);
  const damage = 12 * level + (seed % 200);
  const fireRate = (20 + (seed % 90)) / 10;
  const unique = UNIQUES.find((one) => name.endsWith(one.name));
  return {
    element,
    perk_lines: (BONUSES[type] ?? BONUSES.Gun!).map(
      (bonus, at) => `+${5 + ((seed * (at + 3)) % 31)}% ${bonus}`,
    ),
    red_text: unique ? [unique.redText] : [],
    value: 120 * level + seed,
    stats: gun
      ? {
          dps: Math.round(damage * fireRate),
          damage,
          accuracy: 60 + (seed % 35),
          reload: (10 + (seed % 25)) / 10,
          fire_rate: fireRate,
          magazine: 6 + (seed % 40),
          ...(seed % 4 === 0 && { crit: 15 }),
        }
      : undefined,
  };
}
