import { isRecord } from '../../gamedata/merge/tables';
import type { GameDataRecord } from '../../gamedata/record';

/** The merged game data as a file that other tools read and the editor loads again. */
export function parsedDataFile(data: GameDataRecord, sourceFiles: readonly string[], now: Date) {
  const { rootDefinitions, statistics, subItemsByTable, multiplierStructs, compositionSummary } = data;
  const totals = { totalRootDefinitions: rootDefinitions.length, totalSubItems: statistics.totalSubItems };
  const exportedAt = now.toISOString();
  const document = {
    metadata: {
      exportedAt,
      version: '1.0',
      ...totals,
      multiplierStructs: multiplierStructs.size,
      sourceFiles: sourceFiles.length ? sourceFiles : ['unknown'],
    },
    rootDefinitions,
    dependencyTables: statistics.dependencyTables,
    subItemsByTable,
    multiplierStructs,
    compositionSummary,
    statistics: {
      ...totals,
      dependencyTables: statistics.dependencyTables.size,
      multiplierStructs: multiplierStructs.size,
    },
  };
  return {
    name: `inventory_data_parsed_${exportedAt.slice(0, 19).replace('T', '_').replaceAll(':', '-')}.json`,
    pieces: jsonPieces(document, 0),
  };
}

const INDENT = '  ';
/** Single parts lie this deep. */
const SPLIT_DEPTH = 4;

const plain = (value: unknown) => (value instanceof Map ? Object.fromEntries(value) : value);

/** Indented JSON in small pieces: the whole would halt the page for seconds, and may be longer than a text can be. */
function* jsonPieces(given: unknown, depth: number): Generator<string> {
  const value = plain(given);
  const margin = `\n${INDENT.repeat(depth)}`;
  const isList = Array.isArray(value);
  const members =
    depth < SPLIT_DEPTH && (isList || isRecord(value))
      ? Object.entries(value).filter(([, member]) => member !== undefined)
      : [];
  if (!members.length) {
    yield JSON.stringify(value, (_, inner) => plain(inner), INDENT).replaceAll('\n', margin);
    return;
  }
  yield isList ? '[' : '{';
  for (const [at, [name, member]] of members.entries()) {
    yield `${at ? ',' : ''}${margin}${INDENT}${isList ? '' : `${JSON.stringify(name)}: `}`;
    yield* jsonPieces(member, depth + 1);
  }
  yield margin + (isList ? ']' : '}');
}
