import { withTimeLimit } from '../../../../shared/time';
import { hostServer, remoteProxy } from '../addresses';
import { isRecord } from '../merge/tables';
import { fileNameOfKey, type GameDataFile, isSupplement } from './file_set';
import { isFile, LONGEST_DOWNLOAD, type OnlineFile } from './loading';

/** Where the game's files come from: a proxy that is asked for their keys, or a plain folder. */
export interface DataSource {
  readonly address: string;
  readonly isProxy: boolean;
}

const SCRIPT = 'ravor_data_proxy.php';
const FOLDERS = ['VuzedItems/', 'vuzeditems/'];

/** The files by which a source is recognised, and how long each may take. */
const PROOFS = { itempool0: 30_000, inv0: LONGEST_DOWNLOAD };

export const addressOf = ({ address, isProxy }: DataSource, { key, fileName }: GameDataFile) =>
  isProxy ? `${address}?file=${key}` : address + fileName;

/** The places where a page may find its game data, nearest first. */
export function sourceCandidates(page: URL, host: string): DataSource[] {
  const isOnline = page.protocol.startsWith('http');
  const site = page.pathname.split('/').find(Boolean);
  const bases = isOnline ? [...(site ? [`${page.origin}/${site}/`] : []), `${page.origin}/`] : [];
  const proxies = [
    ...(host ? [`${host}/VuzedItems/`] : []),
    ...bases.flatMap((base) => FOLDERS.map((folder) => base + folder)),
    ...[...FOLDERS, './', ...FOLDERS.map((folder) => `../${folder}`)].map(
      (folder) => new URL(folder, page).href,
    ),
  ];
  const folders = isOnline
    ? [new URL('.', page).href, ...bases.slice(0, -1)].flatMap((base) =>
        FOLDERS.map((folder) => base + folder),
      )
    : [];
  return [
    ...[...new Set(proxies)].map((folder) => ({ address: folder + SCRIPT, isProxy: true })),
    ...[...new Set(folders)].map((address) => ({ address, isProxy: false })),
  ];
}

/** A source with the answers that it has given already, by file name. */
interface FoundSource extends DataSource {
  readonly answers: ReadonlyMap<string, Response>;
}

/** The first candidate that has the game's files, else the remote proxy; null when there is none either. */
export async function findSource(): Promise<FoundSource | null> {
  for (const candidate of sourceCandidates(new URL(location.href), hostServer())) {
    const answers = await probe(candidate).catch(() => null);
    if (answers) return { ...candidate, answers };
  }
  const address = remoteProxy();
  if (!address) return null;
  console.warn(
    'The remote game-data proxy is used. The data delivered with the app load when it is served over HTTP or HTTPS, or through a local proxy.',
  );
  return { address, isProxy: true, answers: new Map() };
}

/** The file for want of which a place with game data is no source; nothing when there is no such place. */
export async function lackingFile(): Promise<string | undefined> {
  const keys = Object.keys(PROOFS);
  for (const candidate of sourceCandidates(new URL(location.href), hostServer())) {
    const isThere = await Promise.all(keys.map((key) => has(candidate, key)));
    if (isThere.includes(true) && isThere.includes(false))
      return fileNameOfKey(keys[isThere.indexOf(false)]!);
  }
  return undefined;
}

async function has(source: DataSource, key: string): Promise<boolean> {
  const asking = fetch(addressOf(source, { key, fileName: fileNameOfKey(key) }));
  const answer = await withTimeLimit(asking, PROOFS.itempool0, 'No answer').catch(() => null);
  void answer?.body?.cancel();
  return answer !== null && isFile(answer);
}

/** The small file is asked for first: most candidates end there. */
async function probe(source: DataSource): Promise<Map<string, Response> | null> {
  const answers = new Map<string, Response>();
  for (const [key, limit] of Object.entries(PROOFS)) {
    const fileName = fileNameOfKey(key);
    const answer = await withTimeLimit(fetch(addressOf(source, { key, fileName })), limit, 'No answer');
    if (!isFile(answer)) {
      void answer.body?.cancel();
      return null;
    }
    answers.set(fileName, answer);
  }
  if (!source.isProxy) return answers;
  // A proxy that does not know these keys says so in a reply that looks like a success.
  const pools: unknown = await answers.get(fileNameOfKey('itempool0'))!.clone().json();
  return isRecord(pools) && pools.error ? null : answers;
}

/** What to ask a source for, in their order. Supplements may also lie in other folders beside the page. */
export function filesFrom(source: DataSource, files: readonly GameDataFile[]): OnlineFile[] {
  const page = new URL(location.href);
  const folders = page.protocol.startsWith('http')
    ? [
        source.isProxy ? source.address.slice(0, -SCRIPT.length) : source.address,
        ...[...FOLDERS, 'json/'].map((folder) => new URL(folder, page).href),
      ]
    : [];
  return files.map((file) => ({
    name: file.fileName,
    addresses: [
      addressOf(source, file),
      ...(isSupplement(file.fileName) ? folders.map((folder) => folder + file.fileName) : []),
    ].filter((address, at, all) => all.indexOf(address) === at),
    isNeeded: file.key in PROOFS,
    isInFolder: !source.isProxy,
  }));
}
