/** Turns a game-data export of either layout into a new catalogue. */
import { fieldsOf } from '../../../../shared/loose_data';
import { isRecord } from '../../gamedata/merge/tables';
import { type ClassicCatalogue, emptyCatalogue, type Section } from '../catalogue';
import { countParts, type ImportLog, type ImportRun } from './filing';
import { buildFromPartsById } from './flattened';
import { reportCompleteness } from './import_report';
import { importCharacters } from './nested/characters';
import { importElements } from './nested/elements';
import { importGadgets } from './nested/gadgets';
import { importHeavyWeapons } from './nested/heavy_weapons';
import { importSubstatSections } from './nested/substats';
import { addDaedalusAmmo, importWeapons } from './nested/weapons';
import { mergeQeltPartSupplements, type Supplements } from './supplements';

/** The order is part of the result: a bare part number leads to the part that was filed last. */
const NESTED_STAGES: readonly ((run: ImportRun, data: Section) => void)[] = [
  importSubstatSections,
  importWeapons,
  importElements,
  importCharacters,
  importHeavyWeapons,
  importGadgets,
];

const NESTED_SECTIONS =
  'Perk perk Firmware firmware class_mods weapons elements characters heavy_weapons gadgets';

/** Whether an export lists its parts by id. The other, nested layout is a tree of sections. */
export function isFlattened(data: Section): boolean {
  return Boolean(data.parts_by_id && (fieldsOf(data.metadata).flattened || !data.weapons));
}

/** The catalogue of an export. Throws when there is no export, or when it has neither layout. */
export function buildCatalogue(
  data: unknown,
  supplements: Supplements = {},
  log: ImportLog = console,
): ClassicCatalogue {
  if (!data) throw new Error('No game data to process');
  if (!isRecord(data) || !hasLayout(data)) throw new Error('The game data are no export of item parts.');
  const globalIdIndex = isRecord(data.id_index) ? data.id_index : null;
  const run: ImportRun = { ...emptyCatalogue(), gameData: data, globalIdIndex, log };
  log.info(
    globalIdIndex
      ? `processGameData: Using id_index for optimized lookups (${Object.keys(globalIdIndex).length} entries)`
      : 'processGameData: No id_index found, using standard traversal',
  );
  if (isFlattened(data)) buildFromPartsById(run, data);
  else buildFromSections(run, data);
  const added = mergeQeltPartSupplements(run, supplements);
  if (added) log.info(`QELT: QELT part supplements loaded (${added} parts)`);
  if (!isFlattened(data)) reportCompleteness(run, data);
  return run;
}

function hasLayout(data: Section): boolean {
  const sections = isFlattened(data) ? ['parts_by_id'] : NESTED_SECTIONS.split(' ');
  return sections.some((name) => isRecord(data[name]));
}

function buildFromSections(run: ImportRun, data: Section): void {
  for (const stage of NESTED_STAGES) stage(run, data);
  run.log.info(`Extracted ${countParts(run)} parts total`);
  run.log.info(`Found ${run.typeIdMap.size} type IDs`);
  run.log.info(`Parts map contains ${run.partsMap.size} entries`);
  addDaedalusAmmo(run);
}
