import { callHost, type HostReply } from '../../../bridges/desktop_contract';
import { createDocumentStore, type Loaded } from '../../../shared/document_store';
import type { LineKind } from '../../../shared/dom/status_text';
import { isUnknown, type Refused, type Unknown, unknownText } from '../../../shared/outcome';
import { textOf } from '../../../shared/text';
import { appendActivity } from '../../shell/activity';
import { state } from '../../state';
import { renderBookmarks } from './saved_list';
import { type Collection, normalizeBookmarkForRenderer } from './saved_model';
import { setBookmarkStatus } from './saved_status';

/** Raised on the window after each change that was stored. */
const BOOKMARKS_CHANGED = 'qelt-bookmarks-changed';

const LOST =
  'Your last change is gone: another window or phone keeps writing over it. Close the desktop tools there, then change it again.';

/** The collection with what the host had to say about it. */
type Kept = Collection & { warnings?: string[] };
type Reply = Exclude<HostReply<'loadSerialBookmarks' | 'saveSerialBookmarks'>, Unknown>;
/** A failure that tells whether the host itself said no. */
type Failure = Refused & { refused?: boolean };

/** A reply without the list confirms nothing, and must never empty the one that stands. */
function keptIn(reply: Reply, unsaid: string): Loaded<Kept> | Failure {
  if (!reply.ok && reply.failure === 'missing')
    return { ok: false, message: 'Serial bookmark storage is not available in this app build.' };
  if (!reply.ok) return { ok: false, message: reply.message || unsaid, refused: reply.failure === 'refused' };
  const { bookmarks, folders } = reply.data ?? {};
  if (!Array.isArray(bookmarks)) return { ok: false, message: unsaid, refused: true };
  const document = {
    bookmarks: bookmarks.map(normalizeBookmarkForRenderer),
    folders: Array.isArray(folders) ? folders.map(textOf).filter(Boolean) : state.bookmarkFolders,
    warnings: Array.isArray(reply.warnings) ? reply.warnings : [],
  };
  return { ok: true, document };
}

let lastRead: { text: string; result: ReturnType<typeof keptIn> } | undefined;

/** An unchanged file gives the same collection: items that it holds without an id keep the one they were given. */
async function read(): Promise<Loaded<Kept> | Failure> {
  const reply = await callHost('loadSerialBookmarks');
  const text = JSON.stringify(reply);
  if (lastRead?.text !== text)
    lastRead = { text, result: keptIn(reply, 'Serial bookmarks could not be loaded.') };
  return lastRead.result;
}

const store = createDocumentStore<Kept>({
  empty: { bookmarks: [], folders: [] },
  hasOtherWriters: () => true,
  read,
  async write({ bookmarks, folders }) {
    const reply = await callHost('saveSerialBookmarks', { version: 1, bookmarks, folders });
    return isUnknown(reply) ? reply : keptIn(reply, 'Serial bookmarks could not be saved.');
  },
  onChange({ bookmarks, folders }) {
    state.bookmarks = bookmarks;
    state.bookmarkFolders = folders;
    state.bookmarkLoadProblem = '';
    renderBookmarks();
  },
  remarks: 'warnings',
  onLost: () => reportFailure(LOST, 'bad'),
});

function reportFailure(problem: string, kind: LineKind): void {
  setBookmarkStatus(problem, kind);
  appendActivity(`Saved Items: ${problem}`);
}

/** The collection of which the status line tells. */
let told: Kept | undefined;

function reportSuccess(message: string, document: Kept): void {
  const { warnings = [] } = document;
  told = document;
  setBookmarkStatus([message, ...warnings].join(' '), warnings.length ? 'warning' : 'ok');
}

/** Reads the collection from the host, and answers whether that worked. Once it is known, only news are told. */
export async function readSerialBookmarks(): Promise<boolean> {
  const isFirst = !store.isLoaded();
  const before = store.current();
  const result = await store.load();
  const problem = isFirst && !result.ok ? result.message : '';
  if (problem && problem !== state.bookmarkLoadProblem) {
    state.bookmarkLoadProblem = problem;
    setBookmarkStatus(problem, 'bad');
    renderBookmarks();
  }
  // Somebody may have saved meanwhile, and reads what came of it.
  if (result.ok && result.document !== told && (isFirst || result.document !== before))
    reportSuccess(`Loaded ${result.document.bookmarks.length} bookmark(s).`, result.document);
  return result.ok;
}

/**
 * Stores what `edit` makes of the collection once earlier changes are through, and says how that ended.
 * After a failure the collection, the marks and the open item are what they were.
 */
export async function persistSerialBookmarks(
  edit: (collection: Collection) => Collection,
  successMessage: () => string,
): Promise<{ ok: true } | Failure | Unknown> {
  const result = await store.change((kept) => {
    const changed = edit(kept);
    return changed === kept ? kept : { ...kept, ...changed };
  });
  if (!result.ok) {
    const problem = result.unknown ? unknownText('The change may have been saved.', result) : result.message;
    reportFailure(problem, result.unknown ? 'warning' : 'bad');
    return result;
  }
  const ids = new Set(result.document.bookmarks.map(({ id }) => id));
  for (const id of state.bookmarkCheckedIds) if (!ids.has(id)) state.bookmarkCheckedIds.delete(id);
  if (!ids.has(state.bookmarkActiveId)) state.bookmarkActiveId = '';
  reportSuccess(successMessage(), result.document);
  window.dispatchEvent(new Event(BOOKMARKS_CHANGED));
  return result;
}

/**
 * Makes a call in which the host adds items itself, and takes over the collection that comes of it.
 * It takes its turn among the saves, or one of them would write over the new items.
 */
export async function importThroughHost<Answer extends { ok: boolean; data?: unknown }>(
  call: () => Promise<Answer>,
): Promise<Answer> {
  let answer!: Answer;
  const result = await store.changeAtKeeper(async (before) => {
    answer = await call();
    const sent = isUnknown(answer) ? answer : keptIn(answer as unknown as Reply, '');
    if (sent.ok) return sent;
    const after = await read();
    if (isUnknown(answer) && before.ok && after.ok)
      answer = (arrivals(before.document, after.document) as unknown as Answer) ?? answer;
    return after;
  });
  if (!result.ok && !result.unknown) setBookmarkStatus(result.message, 'bad');
  if (answer.ok) window.dispatchEvent(new Event(BOOKMARKS_CHANGED));
  return answer;
}

/** The answer that got lost, as the collection tells it; nothing when no items have come in. */
function arrivals(before: Collection, after: Collection): object | undefined {
  const imported = after.bookmarks.length - before.bookmarks.length;
  const foldersOf = ({ bookmarks, folders }: Collection) => [
    ...folders,
    ...bookmarks.map(({ group }) => group),
  ];
  const known = new Set(foldersOf(before));
  // An import into a new folder may have made others below it.
  const [destination] = foldersOf(after)
    .filter((path) => !known.has(path))
    .sort((a, b) => a.length - b.length);
  return imported > 0 ? { ok: true, message: '', imported, destination } : undefined;
}
