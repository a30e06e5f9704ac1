import { dirname } from 'node:path';
import { groupBy } from '../../src/shared/group_by';

const SENTENCE = /[.!?…:]$|\{0\}/;

const letters = (text: string) => text.toLowerCase().replace(/[^\p{L}\d]/gu, '');
/** Many languages have one word for one thing and for several. */
const singular = (english: string) => letters(english).replace(/s$/, '');

/**
 * Labels that English tells apart and a language doesn't, though they stand in one panel: whoever reads them there
 * can't know which is which. The files of a folder make up a panel.
 */
export function twinsIn(
  written: ReadonlyMap<string, readonly string[]>,
  translations: Readonly<Record<string, string>>,
): [labels: string, folder: string][] {
  const labels = [...written].filter(([key]) => translations[key] && !SENTENCE.test(key));
  const placed = labels.flatMap(([key, files]) =>
    [...new Set(files.map(dirname))].map((folder) => ({ key, folder, shown: letters(translations[key]!) })),
  );
  return [...groupBy(placed, ({ folder, shown }) => `${folder}\n${shown}`).values()]
    .filter((same) => new Set(same.map(({ key }) => singular(key))).size > 1)
    .map((same) => [
      `${same.map(({ key }) => key).join(' | ')} → ${translations[same[0]!.key]}`,
      same[0]!.folder,
    ]);
}
