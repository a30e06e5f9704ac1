/** Finds entries in the export that the classic catalogue was made from. Without an export nothing is found. */
import { fieldsOf } from '../../../../../shared/loose_data';
import type { ClassicCatalogue, Section } from '../../../host_catalogue/catalogue';
import { resolvePath } from '../../../host_catalogue/locations';
import { firstText, numberIn } from '../../../host_catalogue/records';
import { detectRarity } from '../../../serial/rarity';
import { normalizeGameRarityRaw, rarityName } from '../items/rarity_tiers';

/** The records of a tree, each before those below it. */
function recordsIn(node: unknown, found: Section[] = []): Section[] {
  if (typeof node !== 'object' || node === null) return found;
  if (!Array.isArray(node)) found.push(node as Section);
  for (const child of Object.values(node)) recordsIn(child, found);
  return found;
}

/** Every part of every card may be looked up, so an export is walked only once. */
const entriesByExport = new WeakMap<Section, Section[]>();

function entriesOf({ gameData }: ClassicCatalogue): readonly Section[] {
  if (!gameData) return [];
  const entries = entriesByExport.get(gameData) ?? recordsIn(gameData).filter((each) => idOf(each) != null);
  entriesByExport.set(gameData, entries);
  return entries;
}

const idOf = (entry: Section) => entry.id ?? entry.item_id;

/** The code of an entry; empty without one. */
export const codeOf = (entry: Section | null) =>
  firstText(entry?.spawn_code, entry?.spawnCode, entry?.string);

const indexEntry = ({ globalIdIndex }: ClassicCatalogue, fullId: string) => fieldsOf(globalIdIndex?.[fullId]);

function indexed(catalogue: ClassicCatalogue, fullId: string): Section | null {
  const entry = resolvePath(firstText(indexEntry(catalogue, fullId).path), catalogue.gameData);
  return entry ? fieldsOf(entry) : null;
}

function searchForItemByTypeAndId(catalogue: ClassicCatalogue, fullId: string): Section | undefined {
  const [, type, id] = /^(\d+):(.+)/.exec(fullId) ?? [];
  return entriesOf(catalogue).find(
    (entry) =>
      numberIn(entry.type_id ?? entry.item_type_id) === Number(type) &&
      (String(idOf(entry)) === id || numberIn(idOf(entry)) === numberIn(id)),
  );
}

/** The entry of a part such as "285:7". Of several, one with a code is preferred. */
export function getPartFromGameData(catalogue: ClassicCatalogue, fullId: string): Section | null {
  const direct = indexed(catalogue, fullId);
  if (codeOf(direct)) return direct;
  const same = entriesOf(catalogue).filter(({ id }) => id === fullId);
  return same.find(codeOf) ?? same[0] ?? searchForItemByTypeAndId(catalogue, fullId) ?? direct;
}

/** The rarity of a part's entry in lower case, also one that is none of the six. */
export function findItemInGameDataById(catalogue: ClassicCatalogue, fullId: string): string | undefined {
  const entry = indexed(catalogue, fullId) ?? entriesOf(catalogue).find(({ id }) => id === fullId);
  const stated = firstText(entry?.rarity);
  if (stated) return normalizeGameRarityRaw(stated) ?? stated.toLowerCase();
  return detectRarity(entry)?.toLowerCase();
}

/** The rarity that a manufacturer's table of items gives an item, or else one of the parts of its line. */
export function searchItemsForRarity(
  manufacturer: unknown,
  typeId: number,
  itemId: number | string,
  line = '',
): string | null {
  const items: Section = { ...(fieldsOf(manufacturer).items as Section | undefined) };
  const parts = [...line.matchAll(/\{(\d+)\}(?![:[])/g)].map(([, part]) => Number(part)).filter(Boolean);
  const isWanted = ({ id }: Section) => {
    const text = firstText(id);
    const pieces = text.split(':');
    if ((pieces[1] ?? text) === String(itemId)) return true;
    if (text.includes(`${typeId}:`) && text.endsWith(`:${itemId}`)) return true;
    return pieces.length <= 2 && parts.includes(numberIn(pieces.at(-1)));
  };
  const keyed = [items[`${typeId}:${itemId}`], items[itemId]].map(fieldsOf);
  const scanned = Object.values(items).map(fieldsOf).filter(isWanted);
  return rarityName(firstText(...[...keyed, ...scanned].map(({ rarity }) => rarity))) || null;
}

/** Tells in the console what is known of a part, for finding out why a card shows only its number. */
export function debugPartLookup(catalogue: ClassicCatalogue, fullId?: string) {
  if (!fullId) return console.warn('Usage: debugPartLookup("285:7")');
  const record = catalogue.partsMap.get(fullId);
  const entry = getPartFromGameData(catalogue, fullId);
  console.info('[debugPartLookup]', fullId, {
    partsMap: record ?? 'not in partsMap',
    gameData: entry ?? 'getPartFromGameData returned null',
    id_index: indexEntry(catalogue, fullId).path ?? 'no id_index entry',
  });
  return { partsMap: record, gameData: entry, id_index: catalogue.globalIdIndex?.[fullId] };
}

/** The slots of a weapon type that hold its gun parts, in the order of the export. */
export function getOrderedPartTypeKeys({ gameData }: ClassicCatalogue, typeId: number): string[] {
  const below = (section: unknown) => Object.values(fieldsOf(section)).map(fieldsOf);
  const isGunPart = (key: string) => /^part_|barrel|grip|stock|sight|mag/i.test(key) && !/rarit/i.test(key);
  const slotLists = [gameData?.weapons, gameData?.heavy_weapons]
    .flatMap((section) => below(fieldsOf(section).manufacturers))
    .flatMap((manufacturer) => below(manufacturer.weapon_types))
    .filter((type) => type.type_id === typeId)
    .map((type) => Object.keys(fieldsOf(type.part_types)).filter(isGunPart));
  return slotLists.find((slots) => slots.length > 0) ?? [];
}
