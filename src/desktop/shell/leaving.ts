import { confirmAction } from '../../shared/dom/dialogs';
import { readStoredText, writeStoredText } from '../../shared/platform/storage';
import { keepInSight } from './activity';
import { lossesNow, workNow } from './page_losses';

const CUT_OFF_KEY = 'qelt.cutOff.v1';
/** Nobody reads and answers the browser's own question faster, in milliseconds. */
const QUICKEST_ANSWER = 400;

const releases: (() => void)[] = [];
/** How many losses the user has agreed to; nothing before that, and again once the page was used. */
let agreedTo: number | undefined;
let asking = false;

/** Has something let go of the page as it is left, where it would hold the page itself. */
export function whenLeaving(release: () => void): void {
  releases.push(release);
}

interface Departure {
  /** Asked in any case. Without it, the user is asked only when something would be lost. */
  question?: string;
  /** What the confirming button says. */
  action: string;
}

/**
 * Whether the page may be left or reloaded now: the user is told what would be lost, and may stay. Nothing is let go
 * of before the page is really left. While one question is open, there is no second one.
 */
export async function mayLeave({ question, action }: Departure): Promise<boolean> {
  if (asking) return false;
  const losses = lossesNow();
  const warning = losses.length ? ['⚠ This would be lost or cut off now:', ...losses] : [];
  const message = [question, ...warning].filter(Boolean).join('\n');
  const atRisk = losses.length > 0;
  asking = true;
  const agrees = !message || (await confirmAction({ message, action, danger: atRisk, careful: atRisk }));
  asking = false;
  if (agrees) agreedTo = losses.length;
  return agrees;
}

/** The page stays after all, or was used since the user agreed to leave it: it asks again the next time. */
export function stay(): void {
  agreedTo = undefined;
}

function holdPage(event: BeforeUnloadEvent): void {
  const losses = lossesNow().length;
  if (agreedTo !== undefined && losses <= agreedTo) {
    for (const release of releases) release();
    return;
  }
  if (!losses) return;
  event.preventDefault();
  const asked = Date.now();
  // A browser asks, and the page stands still until it has its answer. An app's window may just stay open, unasked.
  setTimeout(() => Date.now() - asked < QUICKEST_ANSWER && askInstead(), QUICKEST_ANSWER / 2);
}

async function askInstead(): Promise<void> {
  const question =
    'The window stays open. To leave it all the same, agree here, then close or reload it again.';
  await mayLeave({ question, action: 'Agree' });
}

function noteCutOff(): void {
  const work = workNow();
  if (work.length) writeStoredText(CUT_OFF_KEY, work.join('\n'));
}

/** Holds the page while something would be lost with it, and tells what was cut off when it was last left. */
export function wireLeaving(): void {
  addEventListener('beforeunload', holdPage);
  for (const use of ['input', 'click']) document.addEventListener(use, stay, { capture: true });
  addEventListener('pagehide', noteCutOff);
  const cutOff = readStoredText(CUT_OFF_KEY);
  if (!cutOff) return;
  writeStoredText(CUT_OFF_KEY, null);
  for (const work of cutOff.split('\n')) keepInSight(`Cut off when the page was left: ${work}`);
}
