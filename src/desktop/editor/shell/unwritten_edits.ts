import { afterPause } from '../../../shared/time';
import { tellParent } from './host_bridge';

/** In milliseconds. */
const TYPING_PAUSE = 700;

/** One for each document that the page can hold: whether it has edits that no file has yet. */
const documents: (() => boolean)[] = [];

let reported: boolean | undefined;

const anyUnwritten = () => documents.some((isUnwritten) => isUnwritten());

function holdPage(event: BeforeUnloadEvent): void {
  if (anyUnwritten()) event.preventDefault();
}

/** From now on the page is not left or reloaded without a question while this document has unwritten edits. */
export function guardUnwrittenEdits(isUnwritten: () => boolean): void {
  documents.push(isUnwritten);
  window.addEventListener('beforeunload', holdPage);
  reportUnwrittenEdits();
}

/**
 * Keeps the desktop tools informed, which ask before they reload. Comes after each change, opening and writing.
 * They hear of every edit, as a consent to lose the edits before it does not cover it.
 */
export function reportUnwrittenEdits(unwritten = anyUnwritten()): void {
  if (unwritten || unwritten !== reported) tellParent({ qeltEditorUnwritten: unwritten });
  reported = unwritten;
  // The last edit may have undone all others.
  if (unwritten) settled.schedule();
  else settled.cancel();
}

const settled = afterPause(TYPING_PAUSE, () => anyUnwritten() || reportUnwrittenEdits(false));
