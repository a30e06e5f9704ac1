import { fieldsOf } from '../../../../../shared/loose_data';
import type { Section } from '../../catalogue';
import { extractPartInfo, firstText, numberIn } from '../../records';
import { SHARED_TYPE } from '../../type_ids';
import { filePart, type ImportRun, listOfType, openType, sharedType } from '../filing';
import {
  licensedUnderbarrelElements,
  maliwanSecondaryElements,
  primaryElements,
  resistanceParts,
  universalStatModifiers,
} from './element_parts';
import { partsOf } from './register';

/** What the parts of one list have in common. An entry may name a category of its own. */
interface Group {
  typeId: number;
  partType: string;
  path: string;
  category: string;
  manufacturer?: string;
}

const ELEMENT = { typeId: SHARED_TYPE.elements, partType: 'Element' };
const OF_MALIWAN = { ...ELEMENT, manufacturer: 'Maliwan' };
const PRIMARY = { ...ELEMENT, path: 'elements.primary', category: 'First element' };
const SECONDARY = {
  ...OF_MALIWAN,
  path: 'elements.maliwan_secondary',
  category: 'Second element on Maliwan weapons',
};
const LICENSED = {
  ...OF_MALIWAN,
  path: 'elements.licensed_underbarrel',
  category: 'Maliwan Licenced Underbarrel',
};
const STAT_MODIFIERS = {
  ...ELEMENT,
  partType: 'stat modifier',
  path: 'universal_stat_modifier',
  category: 'Universal Stat Modifier',
};
const RESISTANCES = {
  typeId: SHARED_TYPE.shield,
  partType: 'Resistance',
  path: 'gadgets.shields.Resistance',
  category: 'Resistance',
};

/** Files the weapon elements of an export, or the built-in ones when it has none. */
export function importElements(run: ImportRun, data: Section): void {
  openType(run, sharedType(SHARED_TYPE.elements, 'Weapon Elements', 'Element'));
  if (!data.elements) {
    fileGroup(run, PRIMARY, primaryElements());
    fileGroup(run, SECONDARY, maliwanSecondaryElements());
    fileGroup(run, LICENSED, licensedUnderbarrelElements());
    fileGroup(run, STAT_MODIFIERS, universalStatModifiers());
    return;
  }
  const { primary, maliwan_secondary, licensed_underbarrel } = fieldsOf(data.elements);
  fileGroup(
    run,
    PRIMARY,
    partsOf(primary).map((entry) => withUsualFields(run, fieldsOf(entry))),
  );
  fileGroup(run, SECONDARY, partsOf(maliwan_secondary));
  fileGroup(run, LICENSED, partsOf(licensed_underbarrel));
  completeGroup(run, LICENSED, licensedUnderbarrelElements());
  if (run.partsByTypeId.has(SHARED_TYPE.shield)) completeGroup(run, RESISTANCES, resistanceParts());
}

/** Primary elements come with field names of their own. */
function withUsualFields({ log }: ImportRun, entry: Section): Section {
  const given = firstText(entry.id, entry.part_id);
  const isNumber = !given.includes(':') && !Number.isNaN(numberIn(given));
  const id = isNumber ? `${SHARED_TYPE.elements}:${numberIn(given)}` : given || entry.id;
  if (id === undefined || id === null) log.warn('A primary element has no id:', entry);
  return {
    ...entry,
    id,
    spawn_code: entry.spawn_code || entry.spawnCode,
    name: entry.name || entry.element_name,
  };
}

function fileGroup(run: ImportRun, group: Group, entries: readonly unknown[]): void {
  const { typeId, path } = group;
  for (const entry of entries) {
    const category = firstText(fieldsOf(entry).category, group.category);
    const record = extractPartInfo(entry, typeId, { ...group, category });
    if (record) filePart(run, { ...record, typeId, path });
  }
}

function completeGroup(run: ImportRun, group: Group, entries: readonly { id: string }[]): void {
  const known = new Set(listOfType(run, group.typeId).map(({ fullId, id }) => fullId || id));
  fileGroup(
    run,
    group,
    entries.filter(({ id }) => !known.has(id)),
  );
}
