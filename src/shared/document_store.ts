import { holdsSame, redone } from './document_store_changes';
import { type Refused, type Unknown, unknownOutcome } from './outcome';
import { sameData } from './records';
import { errorText } from './text';

/** How a load ended. */
export type Loaded<Document> = { ok: true; document: Document } | Refused;

/** How a change ended, with the document that stands afterwards. */
export type Stored<Document> = Loaded<Document> | Unknown;

interface Keeper<Document> {
  /** What is shown until a load has succeeded. It is never saved. */
  empty: Document;
  /**
   * Whether others write it too, as the desktop tools on a phone do. It is then read anew before each change, and for
   * a while after it.
   */
  hasOtherWriters?(): boolean;
  read(): Promise<Loaded<Document>>;
  /** Answers with the document as it is kept now: the keeper may have tidied it. */
  write(document: Document): Promise<Stored<Document>>;
  /** Told whenever another document stands: loaded, changed, or restored after a refusal. */
  onChange?(document: Document): void;
  /** The field in which the keeper remarks on the document. It is no part of it. */
  remarks?: keyof Document;
  /** Told when somebody keeps writing over what was changed here, so that it is gone although it had been saved. */
  onLost?(): void;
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
   * Runs work in which the keeper changes the document itself, and takes over the one that the work answers. The work
   * is told what stood before. When it answers none, what stands may be out of date: it is read anew before the next
   * change.
   */
  changeAtKeeper(work: (before: Loaded<Document>) => Promise<Stored<Document>>): Promise<Stored<Document>>;
}

/**
 * A keeper refuses with this text when others have changed the document while the new one was on its way. The change
 * is then made again on what stands there now.
 */
export const OVERTAKEN = 'Others were changing this at the same time, so nothing was saved. Try again.';
/** How often that is tried. */
const MOST_TRIES = 3;
const LONGEST_EDIT = 8000;
/** A slow line carries so many signs of a long document in a second. */
const SIGNS_A_SECOND = 100_000;
/** So many milliseconds lie between somebody's reading of a document this long and his writing, also on most slow lines. */
export const longestEdit = (signs: number) => LONGEST_EDIT + 1000 * Math.floor(signs / SIGNS_A_SECOND);
/** After so many milliseconds a change is looked after for the first time, then after longer and longer pauses. */
const FIRST_LOOK = 1000;
/** How often a change is made again. Somebody who then still writes over it does so without end. */
const MOST_REPAIRS = 5;

/**
 * Keeps a document from being lost: nothing is saved before a load has succeeded, loads and changes take
 * turns so that each works on the result of the last, and a refused save restores what stood there.
 * When the answer to a save is lost, the document is read again to see whether the change is in it.
 * A keeper can only store the whole document, so of two who save at once one takes away what the other has changed.
 * Whoever finds a change of his last seconds missing makes it again on what stands there now. When two want different
 * things of the same place, the one who changed it last looks last, and so has the last word.
 */
export function createDocumentStore<Document>(keeper: Keeper<Document>): DocumentStore<Document> {
  let current = keeper.empty;
  let loaded = false;
  let queue: Promise<unknown> = Promise.resolve();
  /** What this page has changed lately, in order, and until when somebody may take it away without knowing. */
  let recent: { before: Document; after: Document; until: number }[] = [];
  let repairs = 0;
  /** What this page has changed was gone at the last look, and could not be written again. */
  let isLost = false;
  let nextLook: ReturnType<typeof setTimeout> | undefined;

  /** The document without the keeper's remarks. */
  function content(document: Document): Document {
    const { remarks } = keeper;
    return remarks === undefined ? document : { ...document, [remarks]: undefined };
  }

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

  /** Reads the document. When the phone slept before the answer came, others may have written since: it reads again. */
  async function read(): Promise<Loaded<Document>> {
    const start = Date.now();
    const result = await keeper.read();
    return Date.now() - start > LONGEST_EDIT ? keeper.read() : result;
  }

  async function load(): Promise<Loaded<Document>> {
    const result = await read().catch(refusal);
    if (!result.ok) return result;
    // What has not changed stays the very same, and need not be drawn again.
    if (!loaded || !sameData(result.document, current)) show(result.document);
    loaded = true;
    const now = Date.now();
    recent = recent.filter(({ until }) => until > now);
    const found = content(current);
    const restored = recent.reduce((document, { before, after }) => redone(before, after, document), found);
    isLost = !holdsSame(found, restored) && !(await repair(restored));
    return { ok: true, document: current };
  }

  /** Writes what somebody has taken away, and answers whether it stands. If not, the next look finds it missing again. */
  async function repair(restored: Document): Promise<boolean> {
    if (++repairs > MOST_REPAIRS) return false;
    const result = await keeper.write(restored).catch(lostAnswer);
    if (result.ok) show(result.document);
    return result.ok;
  }

  /** Takes over a document with a change of this page, and looks after that change. */
  function take(before: Document, document: Document): void {
    loaded = true;
    show(document);
    if (!keeper.hasOtherWriters?.()) return;
    // Else a long list that was deleted at once would come back, as it is looked after for longer than its deletion.
    const earlier = recent.at(-1)?.until ?? 0;
    const until = Math.max(earlier, Date.now() + longestEdit(JSON.stringify(document).length));
    recent.push({ before: content(before), after: content(document), until });
    lookAgain(FIRST_LOOK);
  }

  function lookAgain(pause: number): void {
    clearTimeout(nextLook);
    const look = setTimeout(async () => {
      const start = Date.now();
      const { ok } = await inTurn(load);
      if (look !== nextLook) return;
      // A slow line is left to the user for most of the time, unless somebody else writes too. A look that failed has
      // told nothing.
      const took = ok ? Date.now() - start : 0;
      const least = repairs ? FIRST_LOOK : Math.max(FIRST_LOOK, 3 * took);
      const next = repairs ? FIRST_LOOK : Math.max(2 * pause, least);
      // The last look lies near the end of that time, when the slowest writer is through.
      const left = (recent.at(-1)?.until ?? 0) - FIRST_LOOK - took - Date.now();
      if (left >= least && repairs <= MOST_REPAIRS) return lookAgain(left < 2 * next ? left : next);
      if (isLost) keeper.onLost?.();
    }, pause);
    nextLook = look;
  }

  async function change(
    edit: (document: Document) => Document,
    tries = MOST_TRIES,
  ): Promise<Stored<Document>> {
    if (!loaded || keeper.hasOtherWriters?.()) {
      const result = await load();
      if (!result.ok) return result;
    }
    const before = current;
    const changed = edit(before);
    if (changed === before) return { ok: true, document: before };
    repairs = 0;
    show(changed);
    const result = await keeper.write(changed).catch(lostAnswer);
    if (result.ok) take(before, result.document);
    else if (result.unknown) return settle(result, before, changed);
    else {
      show(before);
      if (result.message === OVERTAKEN && tries > 1) return change(edit, tries - 1);
    }
    return result;
  }

  async function settle(lost: Unknown, before: Document, changed: Document): Promise<Stored<Document>> {
    loaded = false;
    const result = await load();
    if (!result.ok) {
      show(before);
      return lost;
    }
    const [was, wanted, found] = [content(before), content(changed), content(result.document)];
    const complete = redone(was, wanted, found);
    if (complete === found && redone(wanted, was, found) !== found) {
      take(before, result.document);
      return result;
    }
    return holdsSame(complete, wanted) ? { ok: false, message: lost.reason } : lost;
  }

  async function changeAtKeeper(
    work: (before: Loaded<Document>) => Promise<Stored<Document>>,
  ): Promise<Stored<Document>> {
    const before = await load();
    loaded = false;
    const result = await work(before).catch(lostAnswer);
    if (result.ok) take(before.ok ? before.document : result.document, result.document);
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
