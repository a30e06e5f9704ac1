// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import { createBrowserStore } from './browser_store';
import { withChanges } from './records';

const KEY = 'words';
/** What the browser has stored. */
let stored: Record<string, string>;
let full: boolean;

/** The store of one window. All windows share the browser's storage. */
function wordsOfWindow() {
  // Anything but an array becomes an empty list, also the `undefined` of a new user.
  const read = (stored: unknown) => (Array.isArray(stored) ? (stored as string[]) : []);
  const store = createBrowserStore<string[]>({ key: KEY, read });
  return { ...store, add: (word: string) => store.change((words) => [...words, word]) };
}

beforeEach(() => {
  // The stub's functions look these two up at each call, so the reset also holds for a stub set
  // earlier.
  [stored, full] = [{}, false];
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored[key] ?? null,
    setItem(key: string, text: string) {
      if (full) throw new Error('Full.');
      stored[key] = text;
    },
  });
});

it('keeps what two windows add, and tells each of the other’s', () => {
  const [one, two] = [wordsOfWindow(), wordsOfWindow()];
  const show = vi.fn();
  one.follow(show);
  expect([one.current(), two.current()]).toEqual([[], []]);
  one.add('one');
  two.add('two');
  // The stub sends no event of its own, so the test does what a browser does for the other
  // windows.
  dispatchEvent(new StorageEvent('storage', { key: KEY }));
  expect(show).toHaveBeenLastCalledWith(['one', 'two']);
});

it('holds on to a change without room, and stores it later over what others have done meanwhile', () => {
  const [one, two] = [wordsOfWindow(), wordsOfWindow()];
  one.add('old');
  full = true;
  expect(one.add('held')).toBe(false);
  expect(one.current()).toEqual(['old', 'held']);
  full = false;
  // This stores an empty list. The first window then sees another text than its last one, makes
  // the held edit again on it and gets `['held']`, to which 'last' is added. Had it kept its whole
  // document instead, 'old' would come back.
  two.change((words) => words.filter((word) => word !== 'old'));
  expect(one.add('last')).toBe(true);
  expect(two.current()).toEqual(['held', 'last']);
});

it('puts a damaged text aside before it writes', () => {
  stored[KEY] = '["dam';
  wordsOfWindow().add('new');
  expect(stored).toEqual({ [KEY]: '["new"]', [`${KEY}.damaged`]: '["dam' });
});

it('changes only those fields of a record that were changed in the copy', () => {
  const record = { name: 'theirs', level: 5 };
  expect(withChanges(record, { name: 'old', level: 1 }, { name: 'old', level: 2 })).toEqual({
    name: 'theirs',
    level: 2,
  });
  // The very same object must come back, because `change` takes an identical document for nothing
  // to store.
  expect(withChanges(record, { name: 'old' }, { name: 'old' })).toBe(record);
});
