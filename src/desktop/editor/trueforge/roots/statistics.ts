import { datum, make } from '../../../../shared/dom/elements';
import type { GameDataRecord } from '../../gamedata/record';
import { dataFact } from '../facts';
import { builderEl, type TrueforgeInstance } from '../instances';
import { fold, foldClasses } from './fold';
import { type SourceFile, sharedRoots, sourceFilesOf } from './source_files';

const EXAMPLES = 5;

/** Shows how much the game data hold, and which files brought it. */
export function updateStats(
  instance: TrueforgeInstance,
  { statistics, rootDefinitions }: GameDataRecord,
): void {
  const figures = {
    statRoots: statistics.totalRootDefinitions,
    statSubs: statistics.totalSubItems,
    statTables: statistics.dependencyTables.size,
    statMultipliers: statistics.multiplierStructs,
  };
  for (const [id, figure] of Object.entries(figures)) builderEl(instance, id).textContent = String(figure);
  builderEl(instance, 'stats').hidden = false;

  const files = sourceFilesOf(rootDefinitions);
  const folds = [
    fold(foldClasses('files'), ['Files Containing Data:'], () => files.map(fileRow)),
    fold(foldClasses('files'), ['Duplicated Items Between Files:'], () => duplicateRows(files)),
  ];
  const container = builderEl(instance, 'fileListContainer');
  container.replaceChildren(...folds.flatMap(({ header, content }) => [header, content]));
  container.hidden = !files.length;
}

const fileRow = ({ name, rootKeys }: SourceFile, at: number) =>
  make('p', {}, datum(`${at + 1}. ${name}`), ` (${rootKeys.length} items)`);

function duplicateRows(files: readonly SourceFile[]): HTMLElement[] {
  const pairs = sharedRoots(files);
  if (!pairs.length)
    return [
      make('p', { text: 'No duplicate items detected between files. Items may be merged when loaded.' }),
    ];
  return pairs.map(({ name, rootKeys }) => {
    const examples = rootKeys.slice(0, EXAMPLES).map((key) => key.replace('serial_', ''));
    const more = rootKeys.length > EXAMPLES ? ` (+${rootKeys.length - EXAMPLES} more)` : '';
    return make(
      'div',
      {},
      datum(name),
      ` (${rootKeys.length} shared items)`,
      dataFact('Examples:', examples.join(', ') + more),
    );
  });
}
