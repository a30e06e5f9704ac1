/** Which of the loaded files brought the item roots. */
import { groupBy } from '../../../../shared/group_by';
import type { RootDefinition } from '../../gamedata/record';

export interface SourceFile {
  readonly name: string;
  readonly rootKeys: readonly string[];
}

/** The files that hold roots, the fullest first. */
export function sourceFilesOf(
  roots: readonly Pick<RootDefinition, 'key' | 'sourceFile' | 'sourceFiles'>[],
): SourceFile[] {
  const holdings = roots.flatMap(({ key, sourceFile, sourceFiles }) =>
    [...new Set(sourceFiles.length ? sourceFiles : [sourceFile || 'Unknown'])].map((name) => ({ name, key })),
  );
  return [...groupBy(holdings, ({ name }) => name)]
    .map(([name, held]) => ({ name, rootKeys: held.map(({ key }) => key) }))
    .sort(fullestFirst);
}

const fullestFirst = (a: SourceFile, b: SourceFile) => b.rootKeys.length - a.rootKeys.length;

/** The pairs of files that hold the same roots, each named after both. */
export function sharedRoots(files: readonly SourceFile[]): SourceFile[] {
  return files
    .flatMap((first, at) => {
      const keys = new Set(first.rootKeys);
      return files.slice(at + 1).map((second) => ({
        name: [first.name, second.name].sort().join(' ↔ '),
        rootKeys: second.rootKeys.filter((key) => keys.has(key)),
      }));
    })
    .filter(({ rootKeys }) => rootKeys.length)
    .sort(fullestFirst);
}
