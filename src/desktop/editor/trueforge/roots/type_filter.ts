import { fillSelect } from '../../../../shared/dom/select';
import { applicationMode } from '../../gamedata/load/modes';
import type { GameDataRecord } from '../../gamedata/record';
import { builderEl, type TrueforgeInstance } from '../instances';

const typeFilter = (instance: TrueforgeInstance) => builderEl<HTMLSelectElement>(instance, 'typeFilter');

/** Which roots a builder lists. Simple mode has no type filter in sight, so none applies there. */
export function rootViewOf(instance: TrueforgeInstance): { isSimple: boolean; baseType: string } {
  const isSimple = applicationMode() === 'simple';
  return { isSimple, baseType: isSimple ? '' : typeFilter(instance).value };
}

/** Offers the base types of new game data, and chooses none. */
export function populateTypeFilter(instance: TrueforgeInstance, { rootDefinitions }: GameDataRecord): void {
  const types = [...new Set(rootDefinitions.flatMap(({ basetype }) => basetype || []))].sort();
  const choices = types.map((type) => ({ value: type, label: type, data: true }));
  fillSelect(typeFilter(instance), [{ value: '', label: 'All Types' }, ...choices], '');
}

/** Lets a builder list roots of all types again. */
export function clearTypeFilter(instance: TrueforgeInstance): void {
  const filter = typeFilter(instance);
  filter.value = '';
  filter.dispatchEvent(new Event('change'));
}
