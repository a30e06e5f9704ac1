import type { RawTag } from '../../gamedata/record';

type TagList = readonly RawTag[] | null | undefined;

/** The tags of a game-data list as texts; a record stands for its first value, else for its first key. */
export function formatValidationTags(tags: TagList): string[] {
  if (!Array.isArray(tags)) return [];
  return tags.map(tagText).filter((tag) => tag !== '');
}

function tagText(tag: RawTag): string {
  if (typeof tag !== 'object' || tag === null) return tag ? String(tag) : '';
  const [first] = Object.entries(tag);
  return first ? String(first[1] || first[0]) : '';
}

const NONE: readonly string[] = [];
const known = new WeakMap<readonly RawTag[], readonly string[]>();

/** The same in lower case, as tags are compared; remembered for each list of the game data. */
export function lowerTags(tags: TagList): readonly string[] {
  if (!Array.isArray(tags) || !tags.length) return NONE;
  let lower = known.get(tags);
  if (!lower) {
    lower = formatValidationTags(tags).map((tag) => tag.toLowerCase());
    known.set(tags, lower);
  }
  return lower;
}
