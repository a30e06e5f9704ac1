// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../../../tests/desktop_page';
import { state } from '../../state';
import { withFolder, without } from './saved_edits';
import { importThroughHost, persistSerialBookmarks, readSerialBookmarks } from './saved_store';

/**
 * Plays the host's file: loading hands it out, saving replaces it, and tests write to it directly
 * to act as another writer.
 */
let stored: { bookmarks: object[]; folders: string[] };

/**
 * The change that several tests make: it adds the folder "New" and marks no items for it.
 */
const makeFolder = () =>
  persistSerialBookmarks(
    (collection) => withFolder(collection, 'New', new Set()),
    () => 'Done.',
  );

beforeEach(async () => {
  // Only these timers and the date are faked; whatever else the environment schedules runs as
  // usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  showDesktopPage();
  stored = { bookmarks: [{ id: 'old' }], folders: [] };
  window.qelt = {
    loadSerialBookmarks: async () => ({ ok: true, data: stored }),
    saveSerialBookmarks: async (document) => {
      stored = document;
      return { ok: true, data: stored };
    },
  };
  // The store outlives each test, so it has to take over the fresh file before a test begins.
  await readSerialBookmarks();
});

// Until then the list of the next test would count as one that somebody has written over the last one's.
afterEach(() => vi.advanceTimersByTimeAsync(60_000));

it('never saves over what the host imported, even when it could not be read at once', async () => {
  const { loadSerialBookmarks } = window.qelt!;
  // The import isn't awaited here, so that the folder below is asked for while it is still under
  // way.
  const imported = importThroughHost(async () => {
    stored = { ...stored, bookmarks: [...stored.bookmarks, { id: 'imported' }] };
    // Fails a single time: the first read puts the working loader back before it throws.
    window.qelt!.loadSerialBookmarks = async () => {
      window.qelt!.loadSerialBookmarks = loadSerialBookmarks;
      throw new Error('Busy.');
    };
    // An answer without the list makes the store read the file itself, which is the read that
    // fails.
    return { ok: true };
  });
  await Promise.all([imported, makeFolder()]);
  // Had the folder been added to the collection known before the import, the save would have
  // dropped "imported".
  expect(stored).toMatchObject({ bookmarks: [{ id: 'old' }, { id: 'imported' }], folders: ['New'] });
});

it('keeps what the desktop tools on a phone have saved meanwhile', async () => {
  // Changes the file behind the store's back, which still knows only "old" and no folders.
  stored = { bookmarks: [{ id: 'old' }, { id: 'phone' }], folders: ['Phone'] };
  await makeFolder();
  expect(stored).toMatchObject({ bookmarks: [{ id: 'old' }, { id: 'phone' }], folders: ['Phone', 'New'] });
});

it('deletes an item that the file holds without an id', async () => {
  // The id is made up while reading. Since each write is preceded by another read, the item must
  // get the same id again, or the edit would find nothing to delete.
  stored = { bookmarks: [{ name: 'Written by hand' }], folders: [] };
  await readSerialBookmarks();
  const ids = new Set(state.bookmarks.map(({ id }) => id));
  await persistSerialBookmarks(
    (collection) => without(collection, ids),
    () => 'Done.',
  );
  expect(stored.bookmarks).toEqual([]);
});

it('takes a reply without the list for a failure', async () => {
  // Claims success but sends no `data`, so nothing confirms what was stored.
  window.qelt!.saveSerialBookmarks = async () => ({ ok: true });
  expect(await makeFolder()).toMatchObject({ ok: false });
  // The folder isn't taken over, and the missing list doesn't empty the one that stands.
  expect(state).toMatchObject({ bookmarks: [{ id: 'old' }], bookmarkFolders: [] });
});
