import { existsSync, realpathSync } from 'node:fs';
import { readFile, stat } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileNameOfKey, PROXY_FILES } from '../../src/desktop/editor/gamedata/load/file_set';
import { assetPath } from '../assets';
import type { Answer, Route } from '../http';
import type { Pc } from '../pc';
import { sampleTables } from '../sample_data/game_data/files';
import { largeTables } from '../sample_data/game_data/large';

/** Where the game's own data files are dropped in; as long as it lacks them, the sample game's are served. */
const dataFolder = () => assetPath('desktop/editor/VuzedItems');
const SCRIPT = 'ravor_data_proxy.php';

/** The proxy also answers where the editor looks first, so that its search leaves no errors in the console. */
export const isGameDataProxy = (path: string) =>
  ['', '/desktop'].some((folder) => path === `${folder}/VuzedItems/${SCRIPT}`);

const HEADERS = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': 'GET, POST, OPTIONS',
  'Access-Control-Allow-Headers': 'Content-Type, Accept, Authorization, X-Requested-With',
  'Access-Control-Max-Age': '3600',
  'Content-Type': 'application/json; charset=utf-8',
  'X-Content-Type-Options': 'nosniff',
};

/**
 * The game-data proxy: one file for each request, chosen by its key.
 *
 * Faults, for all files (`game-data.status`) or one of them (`game-data.inv4.status`):
 * `delay` (value: ms), `missing`, `status` (value: HTTP status), `page` (a web page instead of the file),
 * `cut` (the file ends in its middle).
 * State: `game-data.large`, files as large as a real game's.
 */
export function gameDataRoutes(pc: Pc): Route[] {
  return [
    ({ path, query }) => (isGameDataProxy(path) ? answerGameData(pc, query.get('file') ?? '') : undefined),
  ];
}

/** Answers one request for a file. */
export async function answerGameData({ faults }: Pc, file: string, folder = dataFolder()): Promise<Answer> {
  const key = file.trim();
  const problem = problemOf(key);
  if (problem) return refusal(400, { ...problem, valid_files: KEYS, examples: EXAMPLES });
  const fault = (name: string) =>
    faults.strike(`game-data.${key}.${name}`) ?? faults.strike(`game-data.${name}`);
  const delay = fault('delay');
  if (delay) await wait(Number(delay.value ?? 3000));
  const status = fault('status');
  if (status) return { status: Number(status.value ?? 500), body: '<html><b>Server error</b></html>' };
  if (fault('page'))
    return { headers: { 'Content-Type': 'text/html' }, body: '<!doctype html><p>Welcome</p>' };
  const name = fileNameOfKey(key);
  const found = fault('missing')
    ? missing(folder, name)
    : ((await find(folder, name)) ?? sample(folder, name, faults.active.has('game-data.large')));
  return fault('cut') && found.body instanceof Uint8Array
    ? { ...found, body: found.body.subarray(0, found.body.length / 2) }
    : found;
}

const KEYS = PROXY_FILES.map(({ key }) => key);
const EXAMPLES = KEYS.map((key) => `${SCRIPT}?file=${key}`);

function problemOf(key: string): Record<string, string> | undefined {
  if (!key)
    return {
      error: 'Missing file parameter',
      message: 'You must specify which file to load (e.g., ?file=inv0, ?file=inv, ?file=itempool4)',
    };
  const error = 'Invalid file parameter';
  if (!/^[a-z0-9_]+$/.test(key))
    return {
      error,
      received: key,
      message: 'file must contain only lowercase letters, digits, and underscores',
    };
  return KEYS.includes(key) ? undefined : { error, received: key };
}

const refusal = (status: number, body: object): Answer => ({
  status,
  headers: { ...HEADERS, 'Content-Type': 'application/json' },
  body,
});

async function find(folder: string, name: string): Promise<Answer | undefined> {
  for (const place of searchFolders(folder)) {
    const path = join(place, name);
    if (!(await stat(path).catch(() => undefined))?.isFile()) continue;
    const failure = (error: string, reason: unknown) =>
      refusal(500, { error, file: name, resolved_directory: place, message: (reason as Error).message });
    const content = await readFile(path).catch((reason) => failure('Failed to read file', reason));
    if (!(content instanceof Uint8Array)) return content;
    try {
      JSON.parse(content.toString('utf8'));
    } catch (reason) {
      return failure('Invalid JSON', reason);
    }
    return { headers: HEADERS, body: content };
  }
  return undefined;
}

const missing = (folder: string, name: string) =>
  refusal(404, { error: 'File not found', expected_file: name, searched_directories: searchFolders(folder) });

/** The proxy's folder and those around it, in the order in which they are searched. */
function searchFolders(folder: string): string[] {
  const parent = dirname(folder);
  const sibling = join(parent, 'VuzedItems');
  return [
    ...[folder, join(folder, 'json'), join(parent, 'json'), parent],
    ...[sibling, join(sibling, 'json')]
      .filter((place) => existsSync(place))
      .map((place) => realpathSync(place)),
  ];
}

function sample(folder: string, name: string, large: boolean): Answer {
  const isReplaced = existsSync(join(folder, fileNameOfKey('inv0')));
  const body = isReplaced ? undefined : (large ? largeFiles() : smallFiles()).get(name);
  return body ? { headers: HEADERS, body } : missing(folder, name);
}

const smallFiles = once(sampleTables);
const largeFiles = once(largeTables);

/** Tables as files; made when they are first asked for. */
function once(make: () => ReadonlyMap<string, object>): () => ReadonlyMap<string, Uint8Array> {
  let files: ReadonlyMap<string, Uint8Array> | undefined;
  return () => {
    files ??= new Map(
      [...make()].map(([key, table]) => [fileNameOfKey(key), Buffer.from(JSON.stringify(table))]),
    );
    return files;
  };
}
