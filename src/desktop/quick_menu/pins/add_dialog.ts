/*
 * Runs the dialog that pins a command with its present values to a page and slot of the game's
 * menu. Opening it reloads the menu, stores the pending pin in the shared state and fills the page
 * and slot lists; confirming sends the edit and, on success, moves on to the Quick Menu tab. The
 * pending pin object doubles as the mark of an open dialog: closing clears it and another opening
 * replaces it, so code that resumes after a wait compares it with its own before touching the
 * dialog.
 */
import { translated } from '../../../i18n/page_translator';
import { openDialog } from '../../../shared/dom/dialogs';
import { byId } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { onPress } from '../../../shared/dom/press';
import { fillSelect } from '../../../shared/dom/select';
import { setLine, setText } from '../../../shared/dom/status_text';
import {
  basicLabel,
  freePlace,
  LONGEST_LABEL,
  placesOn,
  quickMenuLimits,
  quickMenuSlotLabel,
  slotAt,
} from '../../../shared/game/quick_menu';
import { slotEdit } from '../../../shared/game/quick_menu_edits';
import { leadingInt, textOf } from '../../../shared/text';
import { delay } from '../../../shared/time';
import { replyLine } from '../../live/panel_action';
import { appendActivity } from '../../shell/activity';
import { getValue } from '../../shell/form';
import { actionSucceeded, outcomeOf } from '../../shell/replies';
import { switchTab } from '../../shell/tabs';
import { state } from '../../state';
import { editQuickMenu, loadQuickMenuLayout, menuEdits, selectQuickMenuSlot, tell } from '../held_menu';
import type { PinValues } from './pin_values';

/** How long the game's answer stays in the dialog before that closes, in milliseconds. */
const READING_TIME = 350;

/** The menu whose slots the dialog offers. */
let offered: typeof state.quickMenuSnapshot;

const dialog = () => byId<HTMLDialogElement>('quickMenuAddModal');
const line = () => byId('quickMenuAddStatus');
const chosenPage = () => leadingInt(getValue('quickMenuAddPage'));
/**
 * The option values count from 0, unlike their labels, so they serve as a place without
 * conversion.
 */
const chosenPlace = () => ({ page: chosenPage(), slot: leadingInt(getValue('quickMenuAddSlot')) });

/** Asks into which slot a command goes, with the values that it has now. */
export async function openQuickMenuAddModal(
  action: string,
  { payload = {}, label: suggested }: PinValues,
): Promise<void> {
  // A deep copy, so that the pin keeps the values of this moment even if the caller's object
  // changes while the menu loads or the dialog is open.
  const commandPayload = structuredClone(payload);
  // A slot that is offered as empty must be empty now: the menu may have been changed in the game or on a phone.
  const snapshot = await loadQuickMenuLayout({ quiet: true });
  // Covers both a failed load and a command that the game's catalog doesn't list; no dialog opens
  // in either case.
  if (!snapshot?.catalog?.[action]) {
    switchTab('quick-menu');
    return tell(
      `Quick Menu bridge is offline or ${action} is not assignable. Open ★ Quick Menu after the game is in-world.`,
      'warning',
    );
  }
  // A new object for each opening, which confirmQuickMenuAdd relies on when it compares by
  // identity.
  state.quickMenuPendingAdd = { action, commandPayload };
  fillQuickMenuAddSelectors();
  // A suggested name is shown as it is, while a label from the catalog is translated for the title
  // and description. The input field gets the untranslated label, since that is what will be sent.
  const name = textOf(suggested).slice(0, LONGEST_LABEL);
  const label = name || basicLabel(state.quickMenuSnapshot, action);
  const shown = name || translated(label);
  setText(byId('quickMenuAddTitle'), `Add ${shown}`);
  setText(byId('quickMenuAddDescription'), `Pin ${shown} with the current settings.`);
  byId<HTMLInputElement>('quickMenuAddLabel').value = label.slice(0, LONGEST_LABEL);
  setLine(line(), 'Choose a page and slot.');
  dialog().classList.remove('hidden');
  openDialog(dialog());
}

function fillQuickMenuAddSelectors(): void {
  const { maxPages } = quickMenuLimits(state.quickMenuSnapshot);
  const pages = Array.from({ length: maxPages }, (_, page) => ({
    value: String(page),
    label: `Page ${page + 1}`,
  }));
  // Opens on a page with a free slot if there is one, otherwise on the page that is selected in
  // the editor.
  const { page } = freePlace(state.quickMenuSnapshot, state.quickMenuPage) ?? { page: state.quickMenuPage };
  // The page has to be filled in first, because the slot list is built for whichever page this
  // field holds.
  fillSelect(byId('quickMenuAddPage'), pages, String(page));
  updateQuickMenuAddSlotsForPage();
}

function updateQuickMenuAddSlotsForPage(): void {
  const { quickMenuSnapshot: snapshot } = state;
  // Remembers the menu that these choices were drawn from. A click on a slot is then recorded with
  // the content that the user saw, even if a newer menu has been taken over since.
  offered = snapshot;
  const slots = placesOn(snapshot, chosenPage()).map((place) => slotAt(snapshot, place));
  const choices = slots.map((slot, at) => ({
    value: String(at),
    label: slot ? `Slot ${at + 1} — replace ${quickMenuSlotLabel(snapshot, slot)}` : `Slot ${at + 1} — empty`,
  }));
  // Preselects the first empty slot: with slots 1 and 3 taken, indexOf gives 1, which is the
  // choice "Slot 2 — empty". On a full page it gives -1, which matches no choice.
  fillSelect(byId('quickMenuAddSlot'), choices, String(slots.indexOf(undefined)));
}

async function confirmQuickMenuAdd(): Promise<void> {
  const pin = state.quickMenuPendingAdd;
  if (!pin) return;
  // Place and label are read before the wait, so later changes in the fields don't affect this
  // save or its messages.
  const place = chosenPlace();
  const label = getValue('quickMenuAddLabel');
  setLine(line(), 'Saving to the in-game Quick Menu...');
  const reply = await editQuickMenu(slotEdit(place, pin.action, label, pin.commandPayload));
  if (!reply) {
    // The edit may have read a newer menu before it stopped, so the slots are offered again from
    // what is held now. The pin stays pending for another try.
    updateQuickMenuAddSlotsForPage();
    return setLine(line(), 'Nothing was saved. Choose a page and slot.', 'warning');
  }
  // The user may have closed the dialog meanwhile, or opened it for another pin.
  const isOpen = () => state.quickMenuPendingAdd === pin;
  if (isOpen()) setLine(line(), ...replyLine(reply));
  const what = `${pin.action} to page ${place.page + 1}, slot ${place.slot + 1}.`;
  if (actionSucceeded(reply)) {
    appendActivity(`Quick Menu: added ${what}`);
    // Selects the new pin in the editor, unless the dialog has moved on to something else.
    if (isOpen()) selectQuickMenuSlot(place);
    await delay(READING_TIME);
    // Asked again, since the user can close the dialog or start another pin during the delay.
    if (isOpen()) openEditor();
  }
  if (outcomeOf(reply) === 'ok') tell(`Pinned ${what}`, 'ok');
  else tell(...replyLine(reply));
}

function closeQuickMenuAddModal(): void {
  // Clearing the pin tells a save that is still running to leave the dialog alone; the save itself
  // isn't stopped.
  state.quickMenuPendingAdd = undefined;
  dialog().close();
  dialog().classList.add('hidden');
}

function openEditor(): void {
  closeQuickMenuAddModal();
  switchTab('quick-menu');
}

/** Binds the dialog in which a pin gets its slot and label. */
export function wireAddDialog(): void {
  listen('change', {
    quickMenuAddPage: updateQuickMenuAddSlotsForPage,
    // A slot that the page has chosen is no choice of the user's, who is asked before it is replaced.
    quickMenuAddSlot: () => menuEdits.click(chosenPlace(), slotAt(offered, chosenPlace())),
  });
  listen('click', { quickMenuAddCloseBtn: closeQuickMenuAddModal, quickMenuAddOpenEditorBtn: openEditor });
  onPress(byId('quickMenuAddConfirmBtn'), confirmQuickMenuAdd);
  // The browser fires this event for the Escape key, which must clear the pending pin just as the
  // close button does.
  dialog().addEventListener('cancel', closeQuickMenuAddModal);
  // A click on the backdrop has the dialog element itself as its target, while one on its content
  // has an inner element.
  dialog().addEventListener('click', ({ target }) => target === dialog() && closeQuickMenuAddModal());
}
