import { noSuchService, serviceIsDown } from '../../../../shared/addresses';
import { bodyBytes } from '../../../../shared/platform/response_body';
import { errorText } from '../../../../shared/text';
import { nextTurn, withTimeLimit } from '../../../../shared/time';
import { type DataState, updateDataStatusIndicator } from '../../shell/data_status';
import { gameData, loadedFileNames, replaceGameData } from '../game_data';
import { withoutPartialLists } from '../manifests/manifests';
import { type LoadedData, type Merger, startMerger } from '../merge/merger';
import { fileNameOfKey, isFileOfKey, isOfTable, mergePlace } from './file_set';
import { hideError, removeLoadingBlock, showFailedLoad, showLoadingBlock } from './messages';
import { hasPack4 } from './pack4_roots';

/** A file to load: one that the user picked, or one that is fetched. */
type DataFile = PickedFile | OnlineFile;

export interface PickedFile {
  readonly file: File;
  /** Its path within the folder that was picked. */
  readonly path?: string;
}

export interface OnlineFile {
  readonly name: string;
  /** Where it may lie; the first address that has it counts. */
  readonly addresses: readonly string[];
  /** The answer of the first address, where it was asked already. */
  readonly answer?: Response | undefined;
  /** Without this file the others are worth nothing. */
  readonly isNeeded?: boolean;
  /** The first address lies in a plain folder. */
  readonly isInFolder?: boolean;
  /** Its place among the files with which it was asked for first. */
  readonly position?: number;
}

interface LoadOptions {
  /** One file that fails stops the load. Otherwise the rest is loaded without it. */
  readonly allOrNothing?: boolean;
  /** The files are the game's whole set, in which add-ons overrule the base game. */
  readonly isWholeSet?: boolean;
  /** The files are all that a folder holds. */
  readonly isFolder?: boolean;
  /** Its place among the loads, where it was asked for before its files were known. */
  readonly number?: number;
}

interface Failure {
  readonly name: string;
  readonly message: string;
  /** The source doesn't have this file, and the data are whole without it. */
  readonly isAbsent: boolean;
}

class AbsentFile extends Error {}

/** A finished load. */
interface Load extends LoadOptions {
  readonly number: number;
  /** Holds the files as long as others may be added to them. */
  merger?: Merger | undefined;
  /** The files that belong to it and have not come yet. */
  missing: readonly OnlineFile[];
}

const READY = 'Trueforge / Ravor JSON ready';
/** On phones all files wait in one line. */
export const LONGEST_DOWNLOAD = 900_000;

const NOT_FOUND = 404;
const SERVER_ERROR = 500;

let started = 0;
const running = new Set<number>();
let shown: Load | undefined;

/** Of two loads, the one with the higher number stays. */
export const nextLoadNumber = () => ++started;

/** The files that belong to the present data and have not come yet; undefined as long as there are no data. */
export const missingFiles = () => shown?.missing;

/** Tells in the header how much of the present data is there. */
export function showDataStatus(): void {
  const missing = shown?.missing.length;
  if (missing)
    updateDataStatusIndicator(
      `${missing} of ${missing + loadedFileNames().length} data files missing`,
      'warning',
    );
  else updateDataStatusIndicator(READY, 'success');
}

/** Answers from then on whether the user or a host has loaded other files since this call. */
export function watchForOtherLoad(): () => boolean {
  const before = shown;
  return () => shown !== before;
}

const nameOf = (source: DataFile) => ('file' in source ? source.path || source.file.name : source.name);

/** Loads files into a new record and tells the user about it. A load that fails leaves the old one; answers whether it worked. */
export async function loadGameData(files: readonly DataFile[], options: LoadOptions = {}): Promise<boolean> {
  const { number = nextLoadNumber() } = options;
  running.add(number);
  // Whoever started a load later wants its files and its outcome, even if these took longer.
  const isSuperseded = () => (shown?.number ?? 0) > number;
  // While a later load runs, the header speaks of that one.
  const isLatest = () => Math.max(...running) === number;
  const tell = (message: string, state: DataState) => isLatest() && updateDataStatusIndicator(message, state);
  tell('Loading Trueforge / Ravor JSON…', 'loading');
  showLoadingBlock(`Loading ${files.length} file(s)${options.isFolder ? ' from folder' : ''}...`);
  const merger = await startMerger(options.isWholeSet);
  try {
    const failures = await readAll(merger, files, options);
    const decisive = options.allOrNothing ? failures[0] : neededFailure(files, failures);
    if (decisive || failures.length === files.length) throw new Error(told(decisive ?? failures[0]!));
    const failed = failures.map(({ name }) => name);
    if (failed.length)
      console.warn('Some files failed to load (datatable/attribute may show as refs):', failed);
    const loaded = await merger.merge();
    // Showing the data takes a turn of its own.
    await nextTurn();
    if (!loaded.record.rootDefinitions.length)
      throw new Error(failures[0] ? told(failures[0]) : noItemsIn(files.map(nameOf)));
    if (isSuperseded()) {
      merger.close();
      return false;
    }
    const names = files.map(nameOf).filter((name) => !failed.includes(name));
    shown?.merger?.close();
    const missing = files.flatMap((file, position) =>
      'file' in file || !isMissing(file, failures) ? [] : { ...file, answer: undefined, position },
    );
    shown = { ...options, number, merger, missing };
    hideError();
    present(shown, loaded, names);
    if (isLatest()) showDataStatus();
    return true;
  } catch (error) {
    merger.close();
    if (isSuperseded()) return false;
    tell('Trueforge JSON failed to load', 'error');
    showFailedLoad(
      `Error loading files: ${errorText(error)}`,
      files.some((file) => 'file' in file),
    );
    return false;
  } finally {
    running.delete(number);
    if (!running.size && gameData()) removeLoadingBlock();
  }
}

/** Makes what a load has brought the game data of the page. */
function present(load: Load, { record, manifests }: LoadedData, names: readonly string[]): void {
  if (!load.missing.length && hasPack4(record)) {
    load.merger?.close();
    load.merger = undefined;
  }
  const data = { ...record, missingFiles: load.missing.map(nameOf) };
  replaceGameData({ record: data, manifests: withoutPartialLists(manifests, data) }, names);
}

/** Adds files to those that the present record came from. Other files may be missing, needed ones not. */
export async function addGameData(files: readonly OnlineFile[]): Promise<void> {
  const load = shown;
  if (!load?.merger) return;
  const failures = await readAll(load.merger, files, load);
  if (failures.length) console.warn('Some files failed to load:', failures);
  if (files.every((file) => isMissing(file, failures)) || neededFailure(files, failures)) {
    load.merger.forget();
    return;
  }
  // Somebody may have loaded other files meanwhile.
  if (shown !== load) return;
  const loaded = await load.merger.merge();
  if (shown !== load) return;
  const failed = failures.map(({ name }) => name);
  const added = files.map(nameOf).filter((name) => !failed.includes(name));
  load.missing = load.missing.filter((file) => isMissing(file, failures));
  present(load, loaded, [...new Set([...loadedFileNames(), ...added])]);
}

const isMissing = (file: OnlineFile, failures: readonly Failure[]) =>
  failures.some(({ name, isAbsent }) => name === file.name && !isAbsent);

const told = ({ name, message }: Failure) => `${name}: ${message}`;

const FILES_NAMED = 3;

/** Values, texts and structs only add to items. */
function noItemsIn(names: readonly string[]): string {
  const more = names.length - FILES_NAMED;
  const named = names.slice(0, FILES_NAMED).join(', ') + (more > 0 ? ` and ${more} more` : '');
  return `No items in ${named}. Choose the game's file ${fileNameOfKey('inv0')} together with the others.`;
}

/** Of the files that a user picks, the base game's inventory is the one that nothing makes up for. */
const isNeeded = (file: DataFile) => ('file' in file ? isFileOfKey(file.file.name, 'inv0') : file.isNeeded);

const neededFailure = (files: readonly DataFile[], failures: readonly Failure[]) =>
  failures.find(({ name }) => files.some((file) => nameOf(file) === name && isNeeded(file)));

async function readAll(
  merger: Merger,
  files: readonly DataFile[],
  { isWholeSet = false }: LoadOptions,
): Promise<Failure[]> {
  const failures: Failure[] = [];
  const reads: Promise<void>[] = [];
  const guarded = (name: string, work: Promise<void>) =>
    work.catch((error) => {
      failures.push({ name, message: errorText(error), isAbsent: error instanceof AbsentFile });
    });
  await Promise.all(
    files.map((source, at) => {
      const name = nameOf(source);
      const position = 'file' in source ? at : (source.position ?? at);
      const place = mergePlace(name, position, isWholeSet);
      const handOver = async () => {
        const bytes = await withTimeLimit(bytesOf(source), LONGEST_DOWNLOAD, 'No answer in time');
        reads.push(guarded(name, merger.read({ name, bytes, place, online: !('file' in source) })));
      };
      return guarded(name, handOver());
    }),
  );
  if (reads.length) merger.prepare();
  await Promise.all(reads);
  // The first in the list is the one that the user is told of.
  return files.flatMap((file) => failures.find(({ name }) => name === nameOf(file)) ?? []);
}

/**
 * Some Windows programs write UTF-16. That begins with a byte-order mark, ff fe or fe ff, or else with the first sign of
 * the JSON: that is ASCII, so one of its two bytes is zero.
 */
function asUtf8(bytes: ArrayBuffer): ArrayBuffer {
  const [first, second] = new Uint8Array(bytes);
  const isLittleEndian = first === 0xff || second === 0;
  if (!isLittleEndian && first !== 0xfe && first !== 0) return bytes;
  const text = new TextDecoder(isLittleEndian ? 'utf-16le' : 'utf-16be').decode(bytes);
  return new TextEncoder().encode(text).buffer;
}

async function bytesOf(source: DataFile): Promise<ArrayBuffer> {
  if ('file' in source) return asUtf8(await source.file.arrayBuffer());
  const failures: unknown[] = [];
  for (const [at, address] of source.addresses.entries()) {
    try {
      const answer = (at === 0 && source.answer) || (await fetch(address));
      if (isFile(answer)) return await bodyBytes(answer);
      // An answer that nobody reads would keep its connection.
      void answer.body?.cancel();
      const cause = answer.status >= SERVER_ERROR ? serviceIsDown(address) : noSuchService(address);
      const message = answer.ok ? cause : `HTTP ${answer.status}: ${cause}`;
      throw lacksFile(answer, source) ? new AbsentFile(message) : new Error(message);
    } catch (error) {
      // A request that reaches nobody fails with a TypeError, in words of the browser's own.
      failures.push(error instanceof TypeError ? new Error(noSuchService(address)) : error);
    }
  }
  // The first address is the source's own.
  throw failures[0];
}

/** Whether an answer says that there is no such file. Inventories are never left out on purpose. */
const lacksFile = ({ status, ok }: Response, { name, isInFolder }: OnlineFile) =>
  !isOfTable(name, 'inv') && (status === NOT_FOUND || (ok && isInFolder === true));

/** Some servers answer any address with a page of their own. */
export const isFile = ({ ok, headers }: Response) =>
  ok && !/\bhtml\b/i.test(headers.get('Content-Type') ?? '');
