import { type ActionId, type Payload, TIME_LIMITS } from '../../bridges/game_contract';
import { confirmAction, showMessage } from '../../shared/dom/dialogs';
import { fieldText } from '../../shared/dom/elements';
import type { LineKind } from '../../shared/dom/status_text';
import {
  basicLabel,
  hasRarityPanel,
  layoutWithRarityPanel,
  pinProblem,
  type QuickMenuSnapshot,
  type SlotPlace,
  slotAssignment,
  USUAL_LIMITS,
} from '../../shared/game/quick_menu';
import { fieldsOf } from '../../shared/loose_data';
import { errorText, textOf } from '../../shared/text';
import { logActivity } from '../frame/activity';
import { afterQueue } from '../live/game_queue';
import { showResult } from '../live/result_line';
import { messageOf, QUEUED, sendOnce, Unanswered } from '../live/send';
import { state } from '../state';
import {
  type Content,
  mapBridgeQuickMenu,
  type QuickLayout,
  readQuickLayout,
  showsContent,
  unknownCommands,
} from './quick_layout';
import { keepOwnSlot, pullQuickMenuFromPc, readGameMenu, takeSnapshot } from './quick_sync';
import { refillQuickEditor, sayQuick, selectedPlace, selectedQuickSlot } from './quick_view';

/** A change of the game's menu. */
interface Edit {
  action: ActionId;
  payload: Payload;
  /** The slots that it writes. */
  places: readonly SlotPlace[];
  /** What the one place is to hold. */
  own?: Content;
  /** What the user knows to be there, and means to replace. */
  known: QuickLayout;
  /** Whether the game has carried it out, where the places don't tell. */
  isDone?(menu: QuickMenuSnapshot): boolean;
  /** What is said when it is done, given the game's own words. */
  done(said: string): string;
  /** What the activity log says then. */
  log?: string;
  failure: string;
}

/** Tells that a change which had to wait is done, if the game's menu shows it. */
async function showOutcome(edit: Edit): Promise<void> {
  const { places, own, isDone = (menu) => showsContent(mapBridgeQuickMenu(menu), places, own) } = edit;
  await pullQuickMenuFromPc({ quiet: true, written: places });
  if (state.quickSnapshot && isDone(state.quickSnapshot)) tellDone(edit);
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

/** Sends a change, and shows the menu as the game has it afterwards. */
async function editMenu(edit: Edit): Promise<void> {
  const { action, payload, places, own, known, failure } = edit;
  const { connection } = state;
  const [place] = places;
  const keepOwn = (confirmed: boolean) => {
    if (place && own && connection === state.connection) keepOwnSlot(place, own, confirmed);
  };
  try {
    if (places.length && !(await mayOverwrite(places, known))) return;
    const reply = await sendOnce(action, payload, TIME_LIMITS.toggle);
    if (!reply.ok) throw new Error(messageOf(reply) || failure);
    const { queued, layout, message } = reply.data;
    // The menu on the screen is another PC's by now.
    if (connection !== state.connection) return;
    const written = queued ? [] : places;
    if (layout) takeSnapshot({ ...state.quickSnapshot, ...(reply.data as QuickMenuSnapshot) }, written);
    else await pullQuickMenuFromPc({ quiet: true, written });
    keepOwn(!queued);
    if (!queued) return tellDone(edit, textOf(message));
    tell(QUEUED, 'warning');
    afterQueue(() => showOutcome(edit));
  } catch (error) {
    // The game's menu tells whether the change has arrived.
    if (error instanceof Unanswered && connection === state.connection) {
      await pullQuickMenuFromPc({ quiet: true, written: places });
      keepOwn(false);
    }
    showMessage(errorText(error));
  }
}

/** The menu may have been changed in the game or on the PC since the phone has read it, so it is read again. */
async function mayOverwrite(places: readonly SlotPlace[], known: QuickLayout): Promise<boolean> {
  const menu = await readGameMenu();
  const hidden = unknownCommands(known, mapBridgeQuickMenu(menu), places);
  if (!hidden.length) return true;
  const message = `The game’s menu has this here now: ${hidden.join(', ')}. Replace it?`;
  if (await confirmAction({ message, action: 'Replace', danger: true })) return true;
  takeSnapshot(menu);
  return false;
}

function assignment(place: SlotPlace, command: string, typed?: string, values?: unknown) {
  const payload = slotAssignment(place, command, typed, values);
  const label = textOf(payload.custom_label);
  const own = {
    commandId: command,
    label: label || basicLabel(state.quickSnapshot, command),
    payload: fieldsOf(payload.command_payload),
    renamed: label !== '',
  };
  return {
    action: 'quick_menu_assign_slot',
    payload,
    places: [place],
    ...(command && { own }),
    known: state.quick,
  } as const;
}

/** Puts the chosen command into the selected slot. The same command keeps the values stored with it. */
export async function saveQuickMenuSlotToGame(): Promise<void> {
  const command = fieldText('quickActionSelect');
  if (!command) return showMessage('Choose a command first. Pull from game if the list is empty.');
  if (!state.online) return showMessage('Connect first to save Quick Menu slots to the game.');
  const place = selectedPlace();
  const { commandId, payload } = selectedQuickSlot();
  await editMenu({
    ...assignment(place, command, fieldText('quickCustomLabel'), commandId === command ? payload : {}),
    done: (said) => said || `Saved page ${place.page + 1}, slot ${place.slot + 1}.`,
    log: `Quick Menu slot saved: ${command}`,
    failure: 'Could not save slot.',
  });
}

/** Empties the selected slot. */
export async function clearQuickMenuSlotOnGame(): Promise<void> {
  if (!state.online) return showMessage('Connect first to clear a live Quick Menu slot.');
  await editMenu({
    ...assignment(selectedPlace(), ''),
    done: (said) => said || 'Slot cleared.',
    failure: 'Could not clear slot.',
  });
}

/** Empties the active page, after a question. */
export async function clearQuickMenuPageOnGame(): Promise<void> {
  if (!state.online) return showMessage('Connect first to clear this Quick Menu page.');
  const page = state.activeQuickPage;
  const message = `Clear all 21 slots on page ${page + 1}?`;
  if (!(await confirmAction({ message, action: 'Clear Page', danger: true }))) return;
  await editMenu({
    action: 'quick_menu_clear_page',
    payload: { page },
    places: Array.from({ length: USUAL_LIMITS.slotsPerPage }, (_, slot) => ({ page, slot })),
    known: state.quick,
    done: (said) => said || `Cleared page ${page + 1}.`,
    failure: 'Could not clear page.',
  });
}

/** Puts the game's last command, with the values it ran with, into the selected slot. */
export async function pinLastCommandToQuickSlot(): Promise<void> {
  const { action, label, payload } = state.quickLastCommand ?? {};
  if (!action) return showMessage('No last command to pin. Run a live action first.');
  const problem = pinProblem(state.quickSnapshot, action);
  if (problem) return showMessage(problem);
  const place = selectedPlace();
  refillQuickEditor();
  await editMenu({
    ...assignment(place, action, textOf(label), payload),
    // The button says nothing of the slot, and the first one is selected before the user has chosen any.
    known: readQuickLayout(),
    done: () => `Pinned ${label || action} to slot ${place.slot + 1}.`,
    failure: 'Pin failed.',
  });
}

/** Shows or hides the rarity sliders in the game's menu. */
export async function setQuickRarityPanel(equipped: boolean): Promise<void> {
  if (!state.online) return showMessage('Connect first to change F7 modules.');
  const menu = await readGameMenu().catch((error) => showMessage(errorText(error)));
  if (!menu) return;
  await editMenu({
    action: 'quick_menu_set_layout',
    payload: layoutWithRarityPanel(menu.layout, state.activeQuickPage, equipped),
    places: [],
    known: state.quick,
    isDone: (now) => hasRarityPanel(now) === equipped,
    done: () => (equipped ? 'Rarity sliders equipped on F7.' : 'Rarity sliders removed from F7.'),
    failure: 'Could not update F7 modules.',
  });
}
