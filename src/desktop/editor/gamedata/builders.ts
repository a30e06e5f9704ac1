import { maybeById } from '../../../shared/dom/elements';

/** The two item builders, by their tab and by what the ids of their elements begin with. */
export const BUILDERS = [
  { tab: 'trueforge-tab', prefix: '' },
  { tab: 'item-editor-tab', prefix: 'mi_' },
] as const;

/** The element of this id in each builder that has it. */
export function elementsOfBuilders<T extends HTMLElement = HTMLElement>(id: string): T[] {
  return BUILDERS.flatMap(({ prefix }) => maybeById<T>(prefix + id) ?? []);
}
