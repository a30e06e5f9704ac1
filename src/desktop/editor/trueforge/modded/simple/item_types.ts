/** The Modded builder's simple view names an item by two choices: its type, and its maker or class. */
import { byText } from '../../../../../shared/text';
import type { GameDataRecord, RootDefinition } from '../../../gamedata/record';
import { remembered } from '../../../gamedata/remembered';
import { titleWords } from '../../names/part_names';
import { extractManufacturer } from '../../roots/classify';
import { rootSections } from '../../roots/root_order';
import { miIsTurretOrTerminalGadgetRoot } from '../view_filters';

export const CLASS_MOD = 'classmod';

/** The title under which the other builder's simple view lists a kind of item → its value in the type select. */
const TYPE_KEYS: ReadonlyMap<string, string> = new Map([
  ['ClassMods', CLASS_MOD],
  ['Shields', 'shield'],
  ['Grenades', 'grenades'],
  ['Heavy Weapons', 'heavy_weapon'],
  ['Repkits', 'repkit'],
  ['Enhancements', 'enhancement'],
  ['SMG', 'smg'],
  ['Assault Rifle', 'assault_rifle'],
  ['Pistol', 'pistol'],
  ['Sniper', 'sniper_rifle'],
  ['Shotgun', 'shotgun'],
]);

/** A root as the two selects name it. */
interface ItemChoice {
  readonly root: RootDefinition;
  readonly typeKey: string;
  readonly secondary: string;
}

function extractModdedSimpleSecondaryValue(root: RootDefinition, typeKey: string): string {
  if (typeKey !== CLASS_MOD) return extractManufacturer(root);
  return titleWords(root.key.trim().replace(/^classmod_/i, '')).join(' ') || 'Unknown';
}

const known = new WeakMap<GameDataRecord, readonly ItemChoice[]>();

/** All roots that the selects can name. Of several with the same two values, the selects mean the first. */
export function itemChoices(data: GameDataRecord | null): readonly ItemChoice[] {
  if (!data) return [];
  return remembered(known, data, () =>
    rootSections(data, { isSimple: true, baseType: '' })
      .flatMap(({ categories = [], ...section }) => [section, ...categories])
      .flatMap(({ title, roots = [] }) => {
        const typeKey = TYPE_KEYS.get(title);
        if (!typeKey) return [];
        return roots
          .filter((root) => !miIsTurretOrTerminalGadgetRoot(root))
          .map((root) => ({ root, typeKey, secondary: extractModdedSimpleSecondaryValue(root, typeKey) }));
      }),
  );
}

/** The makers of a type of item, or the classes of class mods, by name. */
export function secondaryValues(data: GameDataRecord | null, typeKey: string): string[] {
  const ofType = itemChoices(data).filter((choice) => choice.typeKey === typeKey);
  return [...new Set(ofType.map(({ secondary }) => secondary))].sort(byText);
}
