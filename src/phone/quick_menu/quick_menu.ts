/*
 * Wires the quick menu screen: it builds the page tabs and slot buttons once, then turns taps into
 * changes of the shared `state`, followed by a redraw. A slot tap either leads to the editor or
 * fires the slot's command on the game, depending on edit mode and on whether the slot is empty.
 * The selection lives in `state`, so page and slot must be written before the selected slot is
 * read. Game events and showing the screen bring in newer data.
 */
import type { ActionId } from '../../bridges/game_contract';
import { showMessage } from '../../shared/dom/dialogs';
import { byId, make } from '../../shared/dom/elements';
import { listen } from '../../shared/dom/events';
import { onPress } from '../../shared/dom/press';
import { USUAL_LIMITS } from '../../shared/game/quick_menu';
import { refreshStatus } from '../connection/refresh';
import { leadTo, whenShown } from '../frame/screens';
import { onLivePress, runLiveAction } from '../live/runner';
import { after } from '../operations';
import { state } from '../state';
import {
  clearQuickMenuPageOnGame,
  clearQuickMenuSlotOnGame,
  pinLastCommandToQuickSlot,
  saveQuickMenuSlotToGame,
  setQuickRarityPanel,
} from './quick_edits';
import { shownAt } from './quick_layout';
import { forgetGameMenu, menuEdits, pullQuickMenuFromPc, wireQuickConflict } from './quick_sync';
import {
  chooseQuickAction,
  populateQuickActionSelect,
  renderQuick,
  selectedPlace,
  selectedQuickSlot,
  syncQuickEditorFromSnapshot,
} from './quick_view';

const EDITS = {
  quickSaveSlot: saveQuickMenuSlotToGame,
  quickClearSlot: clearQuickMenuSlotOnGame,
  quickClearPage: clearQuickMenuPageOnGame,
  quickPinLast: pinLastCommandToQuickSlot,
};

/** Binds the phone's mirror of the menu inside the game. */
export function wireQuickMenu(): void {
  addButtons();
  wireQuickConflict();
  onPress(byId('quickPull'), () => pullQuickMenuFromPc());
  for (const [id, edit] of Object.entries(EDITS)) onLivePress(byId(id), edit);
  listen('click', { quickEditToggle: () => setEditMode(!state.quickEdit) });
  listen('input', { quickActionSearch: populateQuickActionSelect });
  listen('change', { quickActionSelect: chooseQuickAction, quickRarityPanel: changeRarityPanel });
  whenShown('quick', refreshFromGame);
  after('otherPc', forgetGameMenu);
  // Quiet, because the user did not ask for this pull: the outcome goes to the status line and no
  // dialog opens.
  after('gameCameOnline', () => void pullQuickMenuFromPc({ quiet: true }));
  after('applyStatus', ({ last_command }) => {
    // A status without a last command leaves the earlier one in place, so that it can still be
    // shown.
    if (last_command) state.quickLastCommand = last_command;
    syncQuickEditorFromSnapshot();
  });
}

/** The buttons stay; only their labels and marks change, so that a tap never loses its target or the focus. */
function addButtons(): void {
  for (let page = 0; page < USUAL_LIMITS.maxPages; page++) {
    const tab = make('button', { type: 'button', text: String(page + 1) });
    // Pages count from 0 in `state` and from 1 on screen: the tab labelled 3 sets page 2.
    tab.addEventListener('click', () => turnTo(page));
    byId('quickPages').append(tab);
  }
  for (let slot = 0; slot < USUAL_LIMITS.slotsPerPage; slot++) {
    const button = make('button', { type: 'button' });
    onLivePress(button, () => activateQuickSlot(slot));
    byId('quickGrid').append(button);
  }
}

function turnTo(page: number): void {
  state.activeQuickPage = page;
  // Each page opens at its first slot, so the editor never describes a slot of the page just left.
  state.quickSelectedSlot = 0;
  renderQuick();
}

function setEditMode(on: boolean): void {
  state.quickEdit = on;
  syncQuickEditorFromSnapshot();
}

async function activateQuickSlot(slot: number): Promise<void> {
  state.quickSelectedSlot = slot;
  // Read after the slot is stored, since `selectedPlace` takes both numbers from `state`.
  const place = selectedPlace();
  // Whoever fires a slot does not mean to replace it.
  if (state.quickEdit) menuEdits.click(place, shownAt(state.quick, place));
  const { commandId, label, payload } = selectedQuickSlot();
  // An empty slot has nothing to fire, so tapping it turns edit mode on, even offline. The mode
  // then stays on until it is toggled.
  if (!commandId) state.quickEdit = true;
  renderQuick();
  // The editor's fields stand below the slots.
  if (state.quickEdit) return leadTo(byId('quickSlotButtons'), byId('quickSlotSummary'));
  if (!state.online)
    return showMessage(
      'Connect first, then tap the Quick Menu slot to fire it. Turn Edit Mode on to assign slots.',
    );
  await runLiveAction({ action: commandId as ActionId, label, payload: payload ?? {} });
}

async function changeRarityPanel(): Promise<void> {
  await setQuickRarityPanel(byId<HTMLInputElement>('quickRarityPanel').checked);
  // Sets the box again from the last snapshot, so it shows what the game's menu is known to hold,
  // not merely what was tapped.
  syncQuickEditorFromSnapshot();
}

/** The menu may have been changed in the game or on the PC since the screen was last shown. */
async function refreshFromGame(): Promise<boolean> {
  menuEdits.forgetClick();
  // Not awaited: the answer given to the caller depends on the menu pull alone.
  if (state.online) void refreshStatus();
  return pullQuickMenuFromPc({ quiet: true });
}
