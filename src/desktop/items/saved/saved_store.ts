import { callHost, type HostReply } from '../../../bridges/desktop_contract';
import { createDocumentStore, type Stored } from '../../../shared/document_store';
import { textOf } from '../../../shared/text';
import { appendActivity } from '../../shell/activity';
import { state } from '../../state';
import { renderBookmarks } from './saved_list';
import { type Collection, normalizeBookmarkForRenderer } from './saved_model';
import { setBookmarkStatus } from './saved_status';

/** Raised on the window after each change that was stored. */
export const BOOKMARKS_CHANGED = 'qelt-bookmarks-changed';

/** The collection with what the host had to say about it. */
type Kept = Collection & { warnings?: string[] };
type Reply = HostReply<'loadSerialBookmarks'>;
/** A failure that tells whether the host said no, or the call broke. */
type Failure = { ok: false; message: string; refused?: boolean };

/** A reply without the list confirms nothing, and must never empty the one that stands. */
function keptIn(reply: Reply, unsaid: string): Stored<Kept> | Failure {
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
async function read(): Promise<Stored<Kept> | Failure> {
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
    return keptIn(reply, 'Serial bookmarks could not be saved.');
  },
  onChange({ bookmarks, folders }) {
    state.bookmarks = bookmarks;
    state.bookmarkFolders = folders;
    renderBookmarks();
  },
});

function reportSuccess(message: string, { warnings = [] }: Kept): void {
  setBookmarkStatus([message, ...warnings].join(' '), warnings.length ? 'warning' : 'ok');
}

/** Reads the collection from the host, and answers whether that worked. */
export async function readSerialBookmarks(): Promise<boolean> {
  const result = await store.load();
  if (result.ok) reportSuccess(`Loaded ${result.document.bookmarks.length} bookmark(s).`, result.document);
  else setBookmarkStatus(result.message, 'bad');
  return result.ok;
}

/**
 * Stores what `edit` makes of the collection once earlier changes are through, and says how that ended.
 * After a failure the collection, the marks and the open item are what they were.
 */
export async function persistSerialBookmarks(
  edit: (collection: Collection) => Collection,
  successMessage: () => string,
): Promise<{ ok: true } | Failure> {
  const result = await store.change(edit);
  if (!result.ok) {
    setBookmarkStatus(result.message, 'bad');
    appendActivity(`Saved Items: ${result.message}`);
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
  const result = await store.changeAtKeeper(async () => {
    answer = await call();
    const sent = keptIn(answer as unknown as Reply, '');
    return sent.ok ? sent : read();
  });
  if (!result.ok) setBookmarkStatus(result.message, 'bad');
  if (answer.ok) window.dispatchEvent(new Event(BOOKMARKS_CHANGED));
  return answer;
}
