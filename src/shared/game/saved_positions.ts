import { fieldsOf, listOf } from '../loose_data';
import { textOf } from '../text';

/** A position that the game has saved under a name. `xyz` is empty when the game doesn't tell it. */
interface XyzBookmark {
  name: string;
  xyz: string;
}

/**
 * The saved positions in a list of the game, which holds bare names or records. `write` gives a coordinate the form
 * in which it is shown.
 */
export function readXyzBookmarks(
  list: unknown,
  write: (coordinate: unknown) => string = textOf,
): XyzBookmark[] {
  return listOf(list)
    .map((entry) => {
      if (typeof entry === 'string') return { name: entry.trim(), xyz: '' };
      const { name, label, x, y, z, xyz, position } = fieldsOf(entry);
      const axes = [x, y, z];
      return {
        name: textOf(name) || textOf(label),
        xyz: axes.every(textOf) ? axes.map(write).join(', ') : textOf(xyz) || textOf(position),
      };
    })
    .filter(({ name }) => name);
}

/** What is asked before a position is saved under a name, given the game's list; empty when the name is free. */
export function replaceQuestion(name: string, list: unknown): string {
  if (!Array.isArray(list))
    return `The saved positions can’t be read. One may be named “${name}”. Replace it?`;
  const isTaken = readXyzBookmarks(list).some((bookmark) => bookmark.name === name);
  return isTaken ? `A saved position is named “${name}” already. Replace it?` : '';
}

/** What a list shows for a saved position. */
export const positionLabel = ({ name, xyz }: XyzBookmark) => (xyz ? `${name}  (${xyz})` : name);
