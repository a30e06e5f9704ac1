import { type ActionId, type Payload, TIME_LIMITS } from '../../bridges/game_contract';
import { confirmAction, showMessage } from '../../shared/dom/dialogs';
import { fieldText } from '../../shared/dom/elements';
import {
  layoutWithRarityPanel,
  pinProblem,
  type QuickMenuSnapshot,
  type SlotPlace,
  slotAssignment,
  USUAL_LIMITS,
} from '../../shared/game/quick_menu';
import { errorText, textOf } from '../../shared/text';
import { logActivity } from '../frame/activity';
import { showResult } from '../live/result_line';
import { messageOf, QUEUED, sendOnce } from '../live/send';
import { state } from '../state';
import { hidesGameSlot, mapBridgeQuickMenu } from './quick_layout';
import { pullQuickMenuFromPc, readGameMenu, takeSnapshot } from './quick_sync';
import { sayQuick, selectedPlace, selectedQuickSlot } from './quick_view';

/** A change of the game's menu. */
interface Edit {
  action: ActionId;
  payload: Payload;
  /** The slots that it writes. */
  places: readonly SlotPlace[];
  /** What is said when it is done, given the game's own words. */
  done(said: string): string;
  failure: string;
}

/** Sends a change, shows the menu as the game has it afterwards, and answers whether it is done. */
async function editMenu({ action, payload, places, done, failure }: Edit): Promise<boolean> {
  if (!(await mayOverwrite(places))) return false;
  try {
    const reply = await sendOnce(action, payload, TIME_LIMITS.toggle);
    if (!reply.ok) throw new Error(messageOf(reply) || failure);
    const { queued, layout, message } = reply.data;
    const written = queued ? [] : places;
    if (layout) takeSnapshot({ ...state.quickSnapshot, ...(reply.data as QuickMenuSnapshot) }, written);
    else await pullQuickMenuFromPc({ quiet: true, written });
    const [text, kind] = queued ? ([QUEUED, 'warning'] as const) : ([done(textOf(message)), 'ok'] as const);
    sayQuick(text, kind);
    // The status line is far above the editor's buttons.
    showResult(text, kind);
    return !queued;
  } catch (error) {
    await showMessage(errorText(error));
    return false;
  }
}

/** While the phone shows a layout of its own, the game may have other commands in the same places. */
async function mayOverwrite(places: readonly SlotPlace[]): Promise<boolean> {
  const { quick, quickSnapshot } = state;
  if (!quick.dirty || !quickSnapshot || !hidesGameSlot(quick, mapBridgeQuickMenu(quickSnapshot), places))
    return true;
  const message = 'The PC has another command here than the phone shows. Replace it?';
  return confirmAction({ message, action: 'Replace', danger: true });
}

const assignment = (place: SlotPlace, command: string, label?: string, payload?: unknown) =>
  ({
    action: 'quick_menu_assign_slot',
    payload: slotAssignment(place, command, label, payload),
    places: [place],
  }) as const;

/** Puts the chosen command into the selected slot. The same command keeps the values stored with it. */
export async function saveQuickMenuSlotToGame(): Promise<void> {
  const command = fieldText('quickActionSelect');
  if (!command) return showMessage('Choose a command first. Pull from game if the list is empty.');
  if (!state.online) return showMessage('Connect first to save Quick Menu slots to the game.');
  const place = selectedPlace();
  const { commandId, payload } = selectedQuickSlot();
  const saved = await editMenu({
    ...assignment(place, command, fieldText('quickCustomLabel'), commandId === command ? payload : {}),
    done: (said) => said || `Saved page ${place.page + 1}, slot ${place.slot + 1}.`,
    failure: 'Could not save slot.',
  });
  if (saved) logActivity(`Quick Menu slot saved: ${command}`);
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
  await editMenu({
    ...assignment(place, action, textOf(label), payload),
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
    done: () => (equipped ? 'Rarity sliders equipped on F7.' : 'Rarity sliders removed from F7.'),
    failure: 'Could not update F7 modules.',
  });
}
