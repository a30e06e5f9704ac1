/** What cards and browser rows say about a record. */
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';

/** A line about a part. It is left out when it has no value. */
export type Fact = readonly [label: string, value: unknown];

const LABELS = {
  name: 'Name:',
  string: 'String:',
  spawnCode: 'Spawn Code:',
  stats: 'Stats:',
  effects: 'Effects:',
  partType: 'Part Type:',
  category: 'Category:',
  context: 'Context:',
  manufacturer: 'Manufacturer:',
  weaponType: 'Weapon Type:',
  typeId: 'Type ID:',
  legendaryName: 'Legendary Name:',
  perkName: 'Perk Name:',
  rarity: 'Rarity:',
  type: 'Type:',
  compNumericId: 'Comp Numeric ID:',
  legendaryComp: 'Legendary Comp:',
  skillName: 'Skill Name:',
  treeName: 'Tree Name:',
  description: 'Description:',
  limiter: 'Limiter:',
  colors: 'Colors:',
  path: 'Path:',
};

/** The lines for some fields of a record. Only for a composition's number does 0 count as a value. */
export function factsOf(record: ClassicPartRecord, ...fields: (keyof typeof LABELS)[]): Fact[] {
  return fields.map((name) => [
    LABELS[name],
    name === 'compNumericId' ? record[name]?.toString() : record[name],
  ]);
}

/** A text cut to a length, with dots for what is missing. */
export function cut(text: string, length: number): string {
  return text.length > length ? `${text.slice(0, length)}...` : text;
}

const NAMES_MAGAZINES_ALIKE = /cov|children of vault|torgue|ripper/i;

/** A part's name. Some makers' magazines differ only in the shape that their stats mention. */
export function displayName({ name, partType, manufacturer, stats, effects }: ClassicPartRecord): string {
  const isMagazine = /^magazine$/i.test(partType) && NAMES_MAGAZINES_ALIKE.test(manufacturer ?? '') && stats;
  const shape =
    isMagazine &&
    (/Drum|Box|Clip|Belt|Tube|Cylinder|Magazine Type/i.exec(stats) ??
      /Drum|Box|Clip|Belt|Tube|Cylinder/i.exec(effects ?? ''));
  return shape ? `${shape[0]} Magazine` : name || 'Unknown Part';
}

/** All that a card's details say about a simple or a typed part. */
export function detailFacts(record: ClassicPartRecord, fullId: string, isTyped: boolean): Fact[] {
  const { id, string, spawnCode, skillIds } = record;
  const ids: Fact[] = [
    ['ID:', id],
    ['Full ID:', fullId],
  ];
  const codes: Fact[] =
    string && spawnCode && string !== spawnCode
      ? factsOf(record, 'string', 'spawnCode')
      : [['String/Spawn Code:', string || spawnCode]];
  return [
    ...(id === fullId ? [] : ids),
    ...codes,
    ...factsOf(record, 'stats', 'effects', 'partType'),
    ...(isTyped ? factsOf(record, 'category', 'context', 'manufacturer', 'weaponType', 'typeId') : []),
    ...factsOf(record, 'legendaryName', 'perkName', 'rarity', 'type', 'compNumericId', 'legendaryComp'),
    ...factsOf(record, 'skillName', 'treeName', 'description', 'limiter', 'colors'),
    ['Skill IDs:', skillIds && 'Available (select points)'],
  ];
}
