/** A maker's section without a `type_id` tells its type by the ids of its parts. Each search answers 0 for none. */
import { fieldsOf } from '../../../../../shared/loose_data';
import { leadingInt } from '../../../../../shared/text';
import type { Section } from '../../catalogue';
import { typePrefix } from '../../records';
import { membersOf, sectionsOf } from '../filing';
import { partsOf } from './register';

const DEEP_SEARCH_DEPTH = 10;
const AGGRESSIVE_SEARCH_DEPTH = 15;

/** The type of a maker's section: the one it names, else the one a search finds in its parts. */
export function typeIdOf(maker: Section, search: (partTypes: unknown) => number = flatSearch): number {
  return leadingInt(maker.type_id) || search(maker.part_types);
}

function firstPrefix(section: unknown): number | undefined {
  return partsOf(section)
    .map((entry) => typePrefix(fieldsOf(entry).id))
    .find((prefix) => prefix !== undefined);
}

/** Looks at the lists of the sections and of the sections nested in them. */
function flatSearch(partTypes: unknown): number {
  for (const [, section] of sectionsOf(partTypes)) {
    const found = firstPrefix(section) ?? (flatSearch(section.part_types) || undefined);
    if (found !== undefined) return found;
  }
  return 0;
}

/** Looks at each section's rarities too. */
export function deepSearch(partTypes: unknown, depth = 0): number {
  if (depth > DEEP_SEARCH_DEPTH) return 0;
  for (const [, section] of sectionsOf(partTypes)) {
    const found =
      firstPrefix(section) ?? (deepSearch(section.part_types, depth + 1) || firstPrefix(section.Rarity));
    if (found !== undefined) return found;
  }
  return 0;
}

/** Looks at every member called `id`, wherever it stands. */
export function aggressiveSearch(value: unknown, depth = 0): number {
  if (depth > AGGRESSIVE_SEARCH_DEPTH) return 0;
  for (const [key, member] of membersOf(value)) {
    const id = Array.isArray(value) ? fieldsOf(member).id : key === 'id' && member;
    const found = typePrefix(id) ?? (aggressiveSearch(member, depth + 1) || undefined);
    if (found !== undefined) return found;
  }
  return 0;
}
