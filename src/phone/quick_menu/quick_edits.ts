import { type ActionData, TIME_LIMITS } from '../../bridges/game_contract';
import { confirmAction, showMessage, withdrawMessage } from '../../shared/dom/dialogs';
import { fieldText } from '../../shared/dom/elements';
import type { LineKind } from '../../shared/dom/status_text';
import {
  basicLabel,
  hasRarityPanel,
  pinProblem,
  type QuickMenuSnapshot,
  type SlotPlace,
} from '../../shared/game/quick_menu';
import {
  clearPageQuestion,
  type MenuEdit,
  pageClearing,
  pinOf,
  sliderEdit,
  slotEdit,
} from '../../shared/game/quick_menu_edits';
import { fieldsOf } from '../../shared/loose_data';
import { MaybeDone } from '../../shared/outcome';
import { errorText, textOf } from '../../shared/text';
import { delay } from '../../shared/time';
import { watchPc } from '../connection/same_pc';
import { logActivity } from '../frame/activity';
import { afterQueue } from '../live/game_queue';
import { inTurn, oncePerWish } from '../live/press_queue';
import { showResult } from '../live/result_line';
import { messageOf, QUEUED, sendOnce } from '../live/send';
import { state } from '../state';
import { type Content, mapBridgeQuickMenu, shownAt, showsContent, withOwnSlot } from './quick_layout';
import { keepOwnSlot, menuEdits, pullQuickMenuFromPc, readGameMenu, takeSnapshot } from './quick_sync';
import { refillQuickEditor, sayQuick, selectedPlace, selectedQuickSlot } from './quick_view';

/** A change of the game's menu from the phone. */
interface Edit extends MenuEdit {
  /** What was pressed, and for which slot: the user may have gone on to another by the time it is refused. */
  about: string;
  /** What the one place is to hold. */
  own?: Content;
  /** Whether the game has carried it out, where the places don't tell. */
  isDone?(menu: QuickMenuSnapshot): boolean;
  /** What is said when it is done, given the game's own words. */
  done(said: string): string;
  /** What the activity log says then. */
  log?: string;
  failure: string;
}

/** How long an outcome waits for those of earlier presses, in milliseconds. */
const LONGEST_HOLD = 1000;
/** Settles once the outcomes so far are told: that of the last press is told last, unless an earlier one takes long. */
let outcomesTold: Promise<unknown> = Promise.resolve();

/** Tells that a change which had to wait is done, if the game's menu shows it. */
async function showOutcome(edit: Edit, earlierTold: Promise<unknown>): Promise<void> {
  const { places, own, isDone = (menu) => showsContent(mapBridgeQuickMenu(menu), places, own) } = edit;
  await pullQuickMenuFromPc({ quiet: true, written: places });
  // Judged before the wait: another edit's reading may put back a menu without this one.
  const isShown = state.quickSnapshot && isDone(state.quickSnapshot);
  await Promise.race([earlierTold, delay(LONGEST_HOLD)]);
  if (isShown) tellDone(edit);
}

function tellDone({ done, log }: Edit, said = ''): void {
  tell(done(said), 'ok');
  if (log) logActivity(log);
}

function tell(text: string, kind: LineKind): void {
  sayQuick(text, kind);
  // The status line is far above the editor's buttons.
  showResult(text, kind);
}

/** The changes that are under way. */
const underWay = new Set<Edit>();

/** Makes a change, and shows the menu as the game has it afterwards. */
async function editMenu(edit: Edit): Promise<void> {
  withdrawMessage(edit.about);
  underWay.add(edit);
  await oncePerWish([edit.about, edit.payload({})], () => editInTurn(edit));
  underWay.delete(edit);
}

async function editInTurn(edit: Edit): Promise<void> {
  const { action, about, failure } = edit;
  const isSamePc = watchPc();
  try {
    await inTurn([action], (check) =>
      menuEdits.make(edit, {
        read: readGameMenu,
        async mayReplace(message, menu) {
          const replaces = await confirmAction({ message, action: 'Replace', danger: true, careful: true });
          check();
          if (!replaces) takeSnapshot(menu);
          return replaces;
        },
        send: (_, payload) => sendOnce(action, payload, TIME_LIMITS.toggle).catch(unansweredOnly),
        isOpen: (reply) => !(reply instanceof MaybeDone) && reply.data.queued === true,
        async after(reply) {
          const isLost = reply instanceof MaybeDone;
          if (isLost) showMessage(errorText(reply), about);
          else if (!reply.ok) throw new Error(messageOf(reply) || failure);
          // Else the menu on the screen is another PC's by now.
          if (isSamePc()) await showReply(edit, isLost ? undefined : reply.data);
        },
      }),
    );
  } catch (error) {
    showMessage(errorText(error), about);
  }
}

function unansweredOnly(error: unknown): MaybeDone {
  if (error instanceof MaybeDone) return error;
  throw error;
}

/** Shows the menu after a change. Without an answer, it tells whether the change has arrived. */
async function showReply(edit: Edit, answer: ActionData | undefined): Promise<void> {
  const { places, own } = edit;
  const isSamePc = watchPc();
  const [place] = places;
  const { queued, layout, message } = answer ?? {};
  if (layout) takeSnapshot({ ...state.quickSnapshot, ...(answer as QuickMenuSnapshot) }, places);
  else await pullQuickMenuFromPc({ quiet: true, written: places });
  if (!isSamePc()) return;
  if (place && own) keepOwnSlot(place, own, answer !== undefined && !queued);
  if (!answer) return;
  if (!queued) return tellDone(edit, textOf(message));
  tell(QUEUED, 'warning');
  afterQueue(() => {
    outcomesTold = showOutcome(edit, outcomesTold);
  });
}

/** A change of one slot. */
function assignment(place: SlotPlace, command: string, typed?: string, values?: unknown) {
  const edit = slotEdit(place, command, typed, values);
  const { custom_label, command_payload } = edit.payload({});
  const label = textOf(custom_label);
  const own = {
    commandId: command,
    label: label || basicLabel(state.quickSnapshot, command),
    payload: fieldsOf(command_payload),
    renamed: label !== '',
  };
  return { ...edit, ...(command && { own }) };
}

/** A place as the user counts. */
const numbersOf = ({ page, slot }: SlotPlace) => [page + 1, slot + 1] as const;

/** What the user sees in the menu at this moment, or has just put there himself. */
function shownNow() {
  let { quick } = state;
  for (const { places, own } of underWay) if (own) quick = withOwnSlot(quick, places[0]!, own, false);
  return (place: SlotPlace) => shownAt(quick, place);
}

/** Puts the chosen command into the selected slot. The same command keeps the values stored with it. */
export async function saveQuickMenuSlotToGame(): Promise<void> {
  const command = fieldText('quickActionSelect');
  if (!command) return showMessage('Choose a command first. Pull from game if the list is empty.');
  if (!state.online) return showMessage('Connect first to save Quick Menu slots to the game.');
  const place = selectedPlace();
  const [page, slot] = numbersOf(place);
  const { commandId, payload } = selectedQuickSlot();
  await editMenu({
    ...assignment(place, command, fieldText('quickCustomLabel'), commandId === command ? payload : {}),
    about: `Save Slot (page ${page}, slot ${slot})`,
    seen: shownNow(),
    done: (said) => said || `Saved page ${page}, slot ${slot}.`,
    log: `Quick Menu slot saved: ${command}`,
    failure: 'Could not save slot.',
  });
}

/** Empties the selected slot. */
export async function clearQuickMenuSlotOnGame(): Promise<void> {
  if (!state.online) return showMessage('Connect first to clear a live Quick Menu slot.');
  const place = selectedPlace();
  const [page, slot] = numbersOf(place);
  await editMenu({
    ...assignment(place, ''),
    about: `Clear Slot (page ${page}, slot ${slot})`,
    seen: shownNow(),
    done: (said) => said || 'Slot cleared.',
    failure: 'Could not clear slot.',
  });
}

/** Empties the active page, after a question. */
export async function clearQuickMenuPageOnGame(): Promise<void> {
  if (!state.online) return showMessage('Connect first to clear this Quick Menu page.');
  const page = state.activeQuickPage;
  const clearing = { ...pageClearing(undefined, page), seen: shownNow() };
  const message = clearPageQuestion(clearing);
  if (!(await confirmAction({ message, action: 'Clear Page', danger: true }))) return;
  await editMenu({
    ...clearing,
    about: `Clear Page (page ${page + 1})`,
    done: (said) => said || `Cleared page ${page + 1}.`,
    failure: 'Could not clear page.',
  });
}

/** Puts the game's last command, with the values it ran with, into the selected slot. */
export async function pinLastCommandToQuickSlot(): Promise<void> {
  const command = state.quickLastCommand ?? {};
  const { action } = command;
  if (!action) return showMessage('No last command to pin. Run a live action first.');
  const problem = pinProblem(state.quickSnapshot, action);
  if (problem) return showMessage(problem);
  const place = selectedPlace();
  const [page, slot] = numbersOf(place);
  const { name, label, values } = pinOf(state.quickSnapshot, command);
  refillQuickEditor();
  await editMenu({
    ...assignment(place, action, label, values),
    about: `Pin Last Command (page ${page}, slot ${slot})`,
    done: () => `Pinned ${name} to slot ${slot}.`,
    failure: 'Pin failed.',
  });
}

/** Shows or hides the rarity sliders in the game's menu. */
export async function setQuickRarityPanel(equipped: boolean): Promise<void> {
  if (!state.online) return showMessage('Connect first to change F7 modules.');
  await editMenu({
    ...sliderEdit(state.activeQuickPage, equipped),
    about: 'Show rarity sliders on F7',
    isDone: (now) => hasRarityPanel(now) === equipped,
    done: () => (equipped ? 'Rarity sliders equipped on F7.' : 'Rarity sliders removed from F7.'),
    failure: 'Could not update F7 modules.',
  });
}
