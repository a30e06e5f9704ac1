import { type Refused, type Unknown, unknownOutcome } from './outcome';
import { errorText } from './text';

/** How a load ended. */
export type Loaded<Document> = { ok: true; document: Document } | Refused;

/** How a change ended, with the document that stands afterwards. */
export type Stored<Document> = Loaded<Document> | Unknown;

interface Keeper<Document> {
  /** What is shown until a load has succeeded. It is never saved. */
  empty: Document;
  /** Whether others write it too, as the desktop tools on a phone do. It is then read anew before each change. */
  hasOtherWriters?(): boolean;
  read(): Promise<Loaded<Document>>;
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
  load(): Promise<Loaded<Document>>;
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
 * When the answer to a save is lost, the document is read again to see whether the change is in it.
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

  function inTurn<Result>(work: () => Promise<Result>): Promise<Result | Refused> {
    const result = queue.then(work).catch(refusal);
    queue = result;
    return result;
  }

  async function load(): Promise<Loaded<Document>> {
    const result = await keeper.read().catch(refusal);
    if (result.ok) take(result.document);
    return result;
  }

  function take(document: Document): void {
    loaded = true;
    show(document);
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
    const result = await keeper.write(changed).catch(lostAnswer);
    if (!result.ok && result.unknown) return settle(result, before, changed);
    show(result.ok ? result.document : before);
    return result;
  }

  async function settle(lost: Unknown, before: Document, changed: Document): Promise<Stored<Document>> {
    loaded = false;
    const found = await load();
    if (!found.ok) show(before);
    else if (stands(changed, before, found.document)) return found;
    else if (stands(before, changed, found.document)) return { ok: false, message: lost.reason };
    return lost;
  }

  async function changeAtKeeper(work: () => Promise<Stored<Document>>): Promise<Stored<Document>> {
    loaded = false;
    const result = await work().catch(lostAnswer);
    if (result.ok) take(result.document);
    return result;
  }

  return {
    current: () => current,
    isLoaded: () => loaded,
    load: () => inTurn(load),
    change: (edit) => inTurn(() => change(edit)),
    changeAtKeeper: (work) => inTurn(() => changeAtKeeper(work)),
  };
}

const refusal = (error: unknown): Refused => ({ ok: false, message: errorText(error) });
const lostAnswer = (error: unknown) => unknownOutcome(errorText(error));

/** Whether, wherever these two versions differ, the document that was found has what the wanted one has. */
function stands(wanted: unknown, other: unknown, found: unknown): boolean {
  if (wanted === other) return true;
  if (!isObject(wanted) || !isObject(other)) return JSON.stringify(wanted) === JSON.stringify(found);
  if (!isObject(found)) return false;
  const names = new Set([...Object.keys(wanted), ...Object.keys(other)]);
  return [...names].every((name) => stands(wanted[name], other[name], found[name]));
}

const isObject = (value: unknown): value is Record<string, unknown> =>
  value !== null && typeof value === 'object';
