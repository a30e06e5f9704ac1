/** What the dialog offers and says, and which types its choice stands for. */
import { groupBy } from '../../../../../shared/group_by';
import { leadingInt } from '../../../../../shared/text';
import type { ClassicCatalogue } from '../../../host_catalogue/catalogue';
import { grenadeTypeIds, repkitTypeIds, SHARED_TYPE } from '../../../host_catalogue/type_ids';

/** The choice that leaves the type to chance. */
export const ANY_TYPE = 'random';
export const NO_TYPE_SELECTED = 'Please select an item type first!';
export const INVALID_TYPE = 'Invalid item type selected!';

interface OfferedType {
  id: number;
  name: string;
  manufacturer: string;
  category: string;
}

/** The catalogue's item types by category, maker and name. */
export function offeredTypes({ typeIdMap }: ClassicCatalogue): OfferedType[] {
  const shared: number[] = Object.values(SHARED_TYPE);
  const types = [...typeIdMap].map(([id, { name, manufacturer, category }]) => ({
    id,
    name: name || `Type ${id}`,
    manufacturer: manufacturer || 'Unknown',
    category: category || 'Item',
  }));
  return types
    .filter(({ id }) => !shared.includes(id))
    .sort(
      (a, b) =>
        a.category.localeCompare(b.category) ||
        a.manufacturer.localeCompare(b.manufacturer) ||
        a.name.localeCompare(b.name),
    );
}

/** Exports file grenades and repkits under several names. */
function groupOf({ id, category }: OfferedType): string {
  if (grenadeTypeIds.has(id)) return 'Grenades';
  return repkitTypeIds.has(id) ? 'Repkits' : category;
}

function labelOf(type: OfferedType): string {
  const { id, name, manufacturer } = type;
  const namesMaker = groupOf(type) === 'Class Mod' && name.toLowerCase().includes(manufacturer.toLowerCase());
  return `${id} - ${namesMaker ? name : `${manufacturer} ${name}`}`;
}

/** The groups of the type list with their options. */
export function typeGroups(types: readonly OfferedType[]) {
  const groups = groupBy(types, groupOf);
  return [...groups.keys()].sort().map((label) => ({
    label,
    options: groups.get(label)!.map((type) => ({ value: String(type.id), text: labelOf(type) })),
  }));
}

/** Whether an item can be made of a type. */
export const hasParts = (catalogue: ClassicCatalogue, typeId: number) =>
  Boolean(typeId) && catalogue.partsByTypeId.has(typeId);

/** The types of which one is drawn for each item, or why the choice stands for none. */
export function typesOfChoice(
  catalogue: ClassicCatalogue,
  choice: string,
  offered: readonly number[],
): { ok: true; typeIds: readonly number[] } | { ok: false; message: string } {
  if (!choice) return { ok: false, message: NO_TYPE_SELECTED };
  if (choice === ANY_TYPE) {
    const message = 'No valid item types available for random selection!';
    return offered.length ? { ok: true, typeIds: offered } : { ok: false, message };
  }
  const typeId = leadingInt(choice);
  return hasParts(catalogue, typeId) ? { ok: true, typeIds: [typeId] } : { ok: false, message: INVALID_TYPE };
}

/** What the user should know about the buttons; empty when both do what they say. */
export function saveFileNote(isBatch: boolean, hasSave: boolean): string {
  if (hasSave)
    return isBatch ? 'When generating multiple items, you can only add them to backpack (not parse).' : '';
  return isBatch
    ? 'When generating multiple items, you can only add them to backpack. Click "Load Save" to go to the Save Editor and load a save file first.'
    : 'Click "Load Save" to go to the Save Editor and load a save file to use "Generate and Add to Backpack".';
}
