import { isRecord, isText, listOf } from '../../gamedata/merge/tables';
import type { TableItem } from '../../gamedata/record';
import { aspectsOf, titleWords } from './part_names';

const STAT_NAMES: ReadonlyMap<string, string> = new Map([
  ['damage', 'Damage mod'],
  ['elemental_power', 'Elemental power mod'],
  ['accuracy', 'Accuracy mod'],
  ['reload_speed', 'Reload speed mod'],
  ['fire_rate', 'Fire rate mod'],
  ['crit_damage', 'Crit damage mod'],
  ['mag_size', 'Mag size mod'],
  ['ads_proficiency', 'ADS prof mod'],
]);

type DescribedPart = Pick<TableItem, 'aspects' | 'item' | 'debugdisplaydescription'>;

/** What a part does in a few words: the makers' own note on it, else the stats that it changes. */
export function getPartDebugDisplayDescription(part: DescribedPart): string {
  const note = part.debugdisplaydescription ?? part.item?.debugdisplaydescription;
  const official = isText(note) ? note.trim() : '';
  return official ? shortened(official) : collectStatTagNames(part).map(statName).join(', ');
}

/** "Damage mod" of "Damage mod, +10% fire rate". */
function shortened(note: string): string {
  if (/[\r\n]/.test(note)) return note;
  return (/^.+?\bmod\b(?=\s*,)/i.exec(note) ?? /^mod\b(?=\s*,)/i.exec(note) ?? [note])[0];
}

/** The stats that a part changes, in lower case. */
function collectStatTagNames(part: DescribedPart): string[] {
  const tags = aspectsOf(part).flatMap((aspect) => {
    const parent = isText(aspect.parent) ? aspect.parent : '';
    const modifiers = parent.includes('stat_modifiers')
      ? listOf(aspect.statmodifiers ?? aspect.statModifiers)
      : [];
    return [
      ...modifiers.map((modifier) => (isRecord(modifier) ? modifier.stattagname : null)),
      /inv_aspect'stat_mod_(\w+)'/i.exec(parent)?.[1],
    ];
  });
  return [...new Set(tags.filter(isText).map((tag) => tag.trim().toLowerCase()))].filter(Boolean);
}

const statName = (tag: string) => STAT_NAMES.get(tag) ?? `${titleWords(tag).join(' ')} mod`;
