import { indexOf } from '../../gamedata/index';
import type { GameDataRecord } from '../../gamedata/record';
import type { LinePart } from '../rules/line_part';
import { formatPartTokenForSerial } from '../text/rebuilt_line';
import { getDisplayNameForPartOrFallback } from './part_names';
import { resolveInvCompDisplaySuffix } from './unique_names';

type FoundPart = LinePart & { readonly foundInRoot: string | null };

/** How a part of a checked line is called: by its name, for unique items with the item's own, else as the line writes it. */
export function computeValidatorPartDisplaySerial(data: GameDataRecord, part: FoundPart): string {
  return nameOf(data, part)?.trim() || formatPartTokenForSerial(part);
}

function nameOf(data: GameDataRecord, { foundPart, foundInRoot, partType }: FoundPart): string | null {
  if (!foundPart) return null;
  const name = getDisplayNameForPartOrFallback(foundPart, data.invNamePartDisplayNames);
  if (partType !== 'inv_comp') return name;
  const root = foundInRoot === null ? undefined : indexOf(data).root(foundInRoot);
  const unique = root ? resolveInvCompDisplaySuffix(data, root, foundPart) : null;
  return name && unique ? `${name} (${unique})` : (unique ?? name);
}
