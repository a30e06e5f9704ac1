import type { TableItem } from '../../gamedata/record';
import type { LinePart } from './line_part';
import type { CompRules } from './model';
import { lowerTags } from './tags';

interface PartTagMaxViolation<P> {
  readonly tag: string;
  readonly max: number;
  /** How many parts add the tag. */
  readonly found: number;
  /** The parts after the allowed number, in their order. */
  readonly overflowParts: readonly P[];
}

type Caps = Pick<CompRules, 'partTagMaxRules'> | null;

/** Lower-case tag → the parts that add it; a part stands there as often as it names the tag. */
function buildPartsByAddTagMap<P extends LinePart>(parts: readonly P[]): Map<string, P[]> {
  const byTag = new Map<string, P[]>();
  for (const part of parts) {
    if (!part.found || part.isValid === false || part.partType === 'inv_comp') continue;
    for (const tag of lowerTags(part.foundPart?.addtags)) {
      const others = byTag.get(tag);
      if (others) others.push(part);
      else byTag.set(tag, [part]);
    }
  }
  return byTag;
}

/** The caps that the parts of an item exceed. */
export function enforcePartTagMaxRules<P extends LinePart>(
  parts: readonly P[],
  rules: Caps,
): PartTagMaxViolation<P>[] {
  const byTag = buildPartsByAddTagMap(parts);
  return (rules?.partTagMaxRules ?? []).flatMap(({ tags: [tag], max }) => {
    const found = byTag.get(tag) ?? [];
    return found.length > max ? [{ tag, max, found: found.length, overflowParts: found.slice(max) }] : [];
  });
}

/** The candidates of which an item can take one more without exceeding a cap. */
export function filterDepsFillableUnderPartTagMaxRules<C extends Pick<TableItem, 'addtags'>>(
  candidates: readonly C[],
  rules: Caps,
  parts: readonly LinePart[],
): C[] {
  const byTag = buildPartsByAddTagMap(parts);
  const full = (rules?.partTagMaxRules ?? [])
    .filter(({ tags: [tag], max }) => (byTag.get(tag)?.length ?? 0) + 1 > max)
    .map(({ tags: [tag] }) => tag);
  return candidates.filter(({ addtags }) => !full.some((tag) => lowerTags(addtags).includes(tag)));
}
