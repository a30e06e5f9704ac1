import { errorText } from './text';

/** How a load or a change ended, with the document that stands afterwards. */
export type Stored<Document> = { ok: true; document: Document } | { ok: false; message: string };

interface Keeper<Document> {
  /** What is shown until a load has succeeded. It is never saved. */
  empty: Document;
  /** Whether others write it too, as the desktop tools on a phone do. It is then read anew before each change. */
  hasOtherWriters?(): boolean;
  read(): Promise<Stored<Document>>;
  /** Answers with the document as it is kept now: the keeper may have tidied it. */
  write(document: Document): Promise<Stored<Document>>;
  /** Told whenever another document stands: loaded, changed, or restored after a refusal. */
  onChange?(document: Document): void;
}

/** A document that is saved whole, such as the Saved Items or a list of favourites. */
interface DocumentStore<Document> {
  current(): Document;
  isLoaded(): boolean;
  /** Reads the document anew. A failure keeps what stands. */
  load(): Promise<Stored<Document>>;
  /**
   * Saves what `edit` makes of the document. `edit` leaves its argument as it is; it returns that very
   * document when there is nothing to save, and throws to refuse with a message.
   */
  change(edit: (document: Document) => Document): Promise<Stored<Document>>;
  /**
   * Runs work in which the keeper changes the document itself, and takes over the one that the work answers.
   * When it answers none, what stands may be out of date: it is read anew before the next change.
   */
  changeAtKeeper(work: () => Promise<Stored<Document>>): Promise<Stored<Document>>;
}

/**
 * Keeps a document from being lost: nothing is saved before a load has succeeded, loads and changes take
 * turns so that each works on the result of the last, and a refused save restores what stood there.
 */
export function createDocumentStore<Document>(keeper: Keeper<Document>): DocumentStore<Document> {
  let current = keeper.empty;
  let loaded = false;
  let queue: Promise<unknown> = Promise.resolve();

  function show(document: Document): void {
    if (document === current) return;
    current = document;
    keeper.onChange?.(document);
  }

  async function attempt(work: () => Promise<Stored<Document>>): Promise<Stored<Document>> {
    try {
      return await work();
    } catch (error) {
      return { ok: false, message: errorText(error) };
    }
  }

  function inTurn(work: () => Promise<Stored<Document>>): Promise<Stored<Document>> {
    const result = queue.then(() => attempt(work));
    queue = result;
    return result;
  }

  async function load(read = () => keeper.read()): Promise<Stored<Document>> {
    const result = await read();
    if (result.ok) {
      loaded = true;
      show(result.document);
    }
    return result;
  }

  async function change(edit: (document: Document) => Document): Promise<Stored<Document>> {
    if (!loaded || keeper.hasOtherWriters?.()) {
      const result = await load();
      if (!result.ok) return result;
    }
    const before = current;
    const changed = edit(before);
    if (changed === before) return { ok: true, document: before };
    show(changed);
    const result = await attempt(() => keeper.write(changed));
    show(result.ok ? result.document : before);
    return result;
  }

  return {
    current: () => current,
    isLoaded: () => loaded,
    load: () => inTurn(load),
    change: (edit) => inTurn(() => change(edit)),
    changeAtKeeper: (work) =>
      inTurn(() => {
        loaded = false;
        return load(work);
      }),
  };
}
