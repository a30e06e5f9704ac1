import { indexOf } from '../../gamedata/index';
import type { GameDataRecord } from '../../gamedata/record';
import type { LinePart } from '../rules/line_part';
import { formatPartTokenForSerial } from '../text/rebuilt_line';
import { getDisplayNameForPartOrFallback } from './part_names';
import { findSubItemByTableAndPartKey, resolveInvCompDisplaySuffix } from './unique_names';

type FoundPart = LinePart & { readonly foundInRoot: string | null };

/** How a part of a checked line is called: by its name, for unique items with the item's own, else as the line writes it. */
export function computeValidatorPartDisplaySerial(data: GameDataRecord, part: FoundPart): string {
  return nameOf(data, part)?.trim() || formatPartTokenForSerial(part);
}

function nameOf(data: GameDataRecord, { foundPart, foundInRoot, partType }: FoundPart): string | null {
  if (!foundPart) return null;
  const names = data.invNamePartDisplayNames;
  const name = getDisplayNameForPartOrFallback(foundPart, names);
  if (partType === 'inv_comp') {
    const root = foundInRoot === null ? undefined : indexOf(data).root(foundInRoot);
    const unique = root ? resolveInvCompDisplaySuffix(data, root, foundPart) : null;
    return name && unique ? `${name} (${unique})` : (unique ?? name);
  }
  if (name || !/^(?:class_mod_body$|leg_body)/.test(partType)) return name;
  const inTable = findSubItemByTableAndPartKey(data, 'class_mod_body', foundPart.key);
  return inTable && getDisplayNameForPartOrFallback(inTable, names);
}
