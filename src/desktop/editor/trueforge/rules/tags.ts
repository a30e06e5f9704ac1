import { remembered } from '../../gamedata/remembered';

/** The tags of a game-data list as texts, none for anything else; a record stands for its first value, else for its first key. */
export function formatValidationTags(tags: unknown): string[] {
  if (!Array.isArray(tags)) return [];
  return tags.map(tagText).filter((tag) => tag !== '');
}

function tagText(tag: unknown): string {
  if (typeof tag !== 'object' || tag === null) return tag ? String(tag) : '';
  const [first] = Object.entries(tag);
  return first ? String(first[1] || first[0]) : '';
}

const NONE: readonly string[] = [];
const known = new WeakMap<readonly unknown[], readonly string[]>();

/** The same in lower case, as tags are compared; remembered for each list of the game data. */
export function lowerTags(tags: unknown): readonly string[] {
  if (!Array.isArray(tags) || !tags.length) return NONE;
  return remembered(known, tags, () => formatValidationTags(tags).map((tag) => tag.toLowerCase()));
}
