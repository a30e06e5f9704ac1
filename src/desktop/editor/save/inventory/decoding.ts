/** When the open save's items are decoded, and what the user hears of it. */
import { byId } from '../../../../shared/dom/elements';
import { isTyping } from '../../../../shared/dom/focus';
import { onPress } from '../../../../shared/dom/press';
import { errorText } from '../../../../shared/text';
import { delay } from '../../../../shared/time';
import { onGameData } from '../../gamedata/game_data';
import { onClassicCatalogue } from '../../host_catalogue/catalogue';
import { showNotification } from '../../shell/notifications';
import { showSaveStatus } from '../../shell/status_line';
import type { ChangeCause } from '../../yaml/yaml_editor';
import { yamlEditor } from '../file/save_buffer';
import type { SaveFollower } from '../file/save_events';
import { saveEditorState } from '../file/save_state';
import { decodeOnceServed } from './items/decode_again';
import { decodeItems, distinctSerials, newSerials } from './items/decode_items';
import { type DecodeOutcome, forgetFailures, lineOf } from './items/item_lines';
import { hideProgress, showProgress } from './progress_box';
import { saveInventory } from './save_inventory';

const STATUS = 'save-decrypt-status';
const FAILURE = 'save-decode-failure';
const PROGRESS = 'save-decode-progress';
/**
 * How long (ms) the items wait after a change that is not theirs. After an undo their cards stand for items that are
 * others now. Slots that a tool of the page has left out of order belong to its change, which is soon shown, and that
 * begins another step for undo.
 */
const PAUSES: Record<ChangeCause, number> = { typed: 1000, undone: 0, written: 200 };
const FIRST_PAINT = 50;
const FULL_DECODE_DELAY = 250;
const SERVICE_DOWN =
  '❌ The serial service does not answer, so items could not be decoded. They stay in the save as they are, and are ' +
  'decoded once it answers.';

interface Options {
  /** Asks the service for every serial, not only for the new ones. */
  full?: boolean;
  /** Shows the progress, for a decode that the user waits for. */
  notifyDecodePhases?: boolean;
}

/** Ends when the last decode that was asked for has ended. */
let queue: Promise<unknown> = Promise.resolve();
let settleTimer = 0;
/** Whether somebody else's change may have left slots out of order. */
let isUnsettled = false;
let fullDecodeTimer = 0;
let lastCause: ChangeCause = 'typed';

/** Decodes and judges the open save's items once earlier decodes have ended. Nothing when the save was closed meanwhile. */
export function decodeYamlInventory(options: Options = {}): Promise<DecodeOutcome | undefined> {
  const { opened } = saveEditorState;
  if (options.full) cancelFullDecode();
  const run = queue.then(() => decode(options, () => opened !== null && saveEditorState.opened === opened));
  queue = run.catch((error) => console.warn('[QELT] inventory not decoded:', error));
  return run;
}

async function decode(
  { full = false, notifyDecodePhases = false }: Options,
  isWanted: () => boolean,
): Promise<DecodeOutcome | undefined> {
  if (!isWanted()) return undefined;
  const report = (text: string, share: number) => notifyDecodePhases && showProgress(PROGRESS, text, share);
  const asksService = full || newSerials(saveInventory).length > 0;
  try {
    // It changes nothing and follows each edit, so the save is not busy with it: that would disable the very button
    // for whose sake the user has left a card's field.
    const outcome = await decodeItems(saveInventory, { all: full, isWanted, report });
    if (!isWanted()) return undefined;
    if (asksService) showSaveStatus(FAILURE, outcome.isServiceDown ? SERVICE_DOWN : '', false);
    if (outcome.isServiceDown) decodeOnceServed(saveInventory, { isWanted, served: showDecoded });
    return outcome;
  } finally {
    if (isWanted()) hideProgress(PROGRESS);
  }
}

function showDecoded(): void {
  showSaveStatus(FAILURE, '', false);
  decodeQuietly();
}

/** Nobody waits for this decode; the queue logs its failure. */
function decodeQuietly(options?: Options): void {
  decodeYamlInventory(options).catch(() => {});
}

/** Has every serial decoded anew in a moment, once however often it is asked for. */
export function scheduleFullDecode(): void {
  cancelFullDecode();
  fullDecodeTimer = window.setTimeout(
    () => decodeQuietly({ full: true, notifyDecodePhases: true }),
    FULL_DECODE_DELAY,
  );
}

/** Drops the decode that `scheduleFullDecode` has not begun yet. */
export function cancelFullDecode(): void {
  clearTimeout(fullDecodeTimer);
}

/** The work of the two buttons: tries again what failed, and says how it went. */
async function decodeOnRequest(full: boolean): Promise<void> {
  if (saveEditorState.isProcessing) return tell('⏳ Wait for the current operation to finish.', false);
  forgetFailures();
  saveInventory.changed();
  try {
    const outcome = await decodeYamlInventory({ full, notifyDecodePhases: true });
    if (outcome?.isServiceDown)
      tell('❌ Error decoding item serials: The serial service does not answer.', false);
    else if (outcome) tellCounts(full, outcome.failed);
  } catch (error) {
    tell(`❌ Error decoding item serials: ${errorText(error)}`, false);
  }
}

function tellCounts(full: boolean, failed: number): void {
  const base = full ? '✅ Inventory decoded and bulk-validated.' : '✅ Display refreshed from YAML';
  const rows = saveInventory.items().length;
  const decoded = distinctSerials(saveInventory).filter(lineOf).length;
  const counts = full
    ? `Decoded ${rows} item serials (${decoded} unique)${failed ? ` (${failed} failed)` : ''}.`
    : `Refreshed ${rows} inventory rows (${decoded} deserialized${failed ? `, ${failed} failed` : ''}).`;
  tell(`${base}\n${rows ? counts : 'No item serials found to decode.'}`, rows > 0 && failed === 0);
}

/** "Refresh Display" stands far below the status line, so the outcome is a notice too. */
function tell(message: string, success: boolean): void {
  showSaveStatus(STATUS, message, success);
  showNotification(message, success ? 'success' : 'error', {
    replaceId: 'save-load-indicator',
    durationMs: 5000,
  });
}

/**
 * Puts the slots in order that somebody else's change has left, and shows its items. The line in which the user still
 * types stays as it is, so there may be more to do once he has left it.
 */
function settleChange(cursor?: number): void {
  if (!isUnsettled) return;
  stopWaiting();
  isUnsettled = cursor !== undefined;
  // Renumbering after an undo would put back what the user has just undone.
  if (lastCause === 'undone') saveInventory.changed();
  else if (lastCause === 'written') yamlEditor().complete(() => saveInventory.settle());
  else saveInventory.settle(cursor);
  decodeQuietly();
}

function stopWaiting(): void {
  clearTimeout(settleTimer);
  isUnsettled = false;
}

async function startOver(): Promise<void> {
  stopWaiting();
  // The former save's decode may hang; this one's must not wait for it.
  queue = Promise.resolve();
  forgetFailures();
  hideProgress(PROGRESS);
  showSaveStatus(FAILURE, '', false);
  byId('decode-items-display-btn').hidden = !saveEditorState.opened;
  saveInventory.reset();
  // Showing a large text, finding its items and drawing their cards would be one long pause.
  await delay(FIRST_PAINT);
  saveInventory.items();
  await delay(0);
  saveInventory.changed();
}

/** Keeps the items in step with the text of the open save. */
export const inventoryDecoding: SaveFollower = {
  async opened() {
    await startOver();
    return decodeYamlInventory({ notifyDecodePhases: true });
  },
  cleared: startOver,
  changed(cause) {
    // Changes of the items themselves leave the slots in order.
    if (cause === 'written' && saveInventory.madeLastChange()) return decodeQuietly();
    stopWaiting();
    lastCause = cause;
    isUnsettled = true;
    settleTimer = window.setTimeout(() => settleChange(yamlEditor().cursor()), PAUSES[cause]);
  },
  flush: () => settleChange(isTyping() ? yamlEditor().cursor() : undefined),
};

/** Binds the two buttons that decode, and renews the verdicts when game data arrive. */
export function wireInventoryDecoding(): void {
  const text = byId('save-yaml-textarea');
  text.addEventListener('focusout', ({ relatedTarget }) => {
    // Whoever leaves the text may be on the way to a card, which must not change slots that are out of order.
    if (!text.contains(relatedTarget as Node | null)) settleChange();
  });
  onPress(byId('decode-items-display-btn'), () => decodeOnRequest(true));
  onPress(byId('refresh-display-btn'), () => decodeOnRequest(false));
  onGameData(() => {
    saveInventory.changed();
    decodeQuietly();
  });
  onClassicCatalogue(() => saveInventory.changed());
}
