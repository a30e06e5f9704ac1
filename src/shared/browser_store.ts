import { readStoredText, readStoredWork, whenStoredElsewhere, writeStored } from './platform/storage';

interface Keeper<Document> {
  /** The key in the browser's storage. */
  key: string;
  /** Makes a sound document of what is stored, or of `undefined` for a new user. */
  read(stored: unknown): Document;
  /** The form in which it is stored, where that is another one. */
  write?(document: Document): unknown;
}

/** A document that the browser keeps whole, such as a list of bookmarks. */
export interface BrowserStore<Document> {
  /** The document as it stands now, whoever changed it last. */
  current(): Document;
  /**
   * Stores what `edit` makes of the document as it stands now. `edit` leaves its argument as it is, and returns
   * that very document when there is nothing to store. Answers false when the browser has no room: the change
   * then lasts until the page is closed.
   */
  change(edit: (document: Document) => Document): boolean;
  /** Has the document shown whenever another window or tab has changed it. */
  follow(show: (document: Document) => void): void;
}

/**
 * Keeps a document in the browser's storage, where other windows and tabs write it too: it is read anew before
 * each change, so an edit should touch only what the user changed. Nothing is read before somebody asks for it.
 */
export function createBrowserStore<Document>(keeper: Keeper<Document>): BrowserStore<Document> {
  const { key, read, write = (document: Document): unknown => document } = keeper;
  /** The edits that found no room. They are made again on whatever others store. */
  let unstored: ((document: Document) => Document)[] = [];
  let standing: { text: string | null; document: Document } | undefined;

  function current(): Document {
    const text = readStoredText(key);
    // An unchanged text gives the same document: parts that it holds without an id keep the one they were given.
    if (standing?.text === text) return standing.document;
    const document = unstored.reduce((edited, edit) => edit(edited), read(readStoredWork(key)));
    standing = { text, document };
    return document;
  }

  function change(edit: (document: Document) => Document): boolean {
    const before = current();
    const document = edit(before);
    if (document === before) return !unstored.length;
    const stored = writeStored(key, write(document));
    unstored = stored ? [] : [...unstored, edit];
    standing = { text: readStoredText(key), document };
    return stored;
  }

  return { current, change, follow: (show) => whenStoredElsewhere(key, () => show(current())) };
}
