import { translated } from '../../../i18n/page_translator';
import { openDialog } from '../../../shared/dom/dialogs';
import { byId } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { onPress } from '../../../shared/dom/press';
import { fillSelect } from '../../../shared/dom/select';
import { setLine, setText } from '../../../shared/dom/status_text';
import {
  basicLabel,
  LONGEST_LABEL,
  quickMenuLimits,
  quickMenuSlotLabel,
  slotAt,
} from '../../../shared/game/quick_menu';
import { leadingInt, textOf } from '../../../shared/text';
import { delay } from '../../../shared/time';
import { replyLine } from '../../live/panel_action';
import { appendActivity } from '../../shell/activity';
import { getValue } from '../../shell/form';
import { actionSucceeded, outcomeOf } from '../../shell/replies';
import { switchTab } from '../../shell/tabs';
import { state } from '../../state';
import {
  assignQuickMenuSlot,
  loadQuickMenuLayout,
  mayReplace,
  selectQuickMenuSlot,
  tell,
} from '../held_menu';
import type { PinValues } from './pin_values';

/** How long the game's answer stays in the dialog before that closes, in milliseconds. */
const READING_TIME = 350;

/** The menu whose slots the dialog offers. */
let offered: typeof state.quickMenuSnapshot;

const dialog = () => byId<HTMLDialogElement>('quickMenuAddModal');
const line = () => byId('quickMenuAddStatus');
const chosen = (list: 'Page' | 'Slot') => leadingInt(getValue(`quickMenuAdd${list}`));

/** Asks into which slot a command goes, with the values that it has now. */
export async function openQuickMenuAddModal(
  action: string,
  { payload = {}, label: suggested }: PinValues,
): Promise<void> {
  const commandPayload = structuredClone(payload);
  // A slot that is offered as empty must be empty now: the menu may have been changed in the game or on a phone.
  const snapshot = await loadQuickMenuLayout({ quiet: true });
  if (!snapshot?.catalog?.[action]) {
    switchTab('quick-menu');
    return tell(
      `Quick Menu bridge is offline or ${action} is not assignable. Open ★ Quick Menu after the game is in-world.`,
      'warning',
    );
  }
  state.quickMenuPendingAdd = { action, commandPayload };
  fillQuickMenuAddSelectors();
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
  fillSelect(byId('quickMenuAddPage'), pages, String(state.quickMenuPage));
  updateQuickMenuAddSlotsForPage();
}

function updateQuickMenuAddSlotsForPage(): void {
  const { quickMenuSnapshot: snapshot } = state;
  offered = snapshot;
  const page = chosen('Page');
  const slots = Array.from({ length: quickMenuLimits(snapshot).slotsPerPage }, (_, slot) =>
    slotAt(snapshot, { page, slot }),
  );
  const choices = slots.map((slot, at) => ({
    value: String(at),
    label: slot ? `Slot ${at + 1} — replace ${quickMenuSlotLabel(snapshot, slot)}` : `Slot ${at + 1} — empty`,
  }));
  fillSelect(byId('quickMenuAddSlot'), choices, String(slots.indexOf(undefined)));
}

async function confirmQuickMenuAdd(): Promise<void> {
  const pin = state.quickMenuPendingAdd;
  if (!pin) return;
  const place = { page: chosen('Page'), slot: chosen('Slot') };
  const label = getValue('quickMenuAddLabel');
  setLine(line(), 'Saving to the in-game Quick Menu...');
  if (!(await mayReplace([place, slotAt(offered, place)]))) {
    updateQuickMenuAddSlotsForPage();
    return setLine(line(), 'Nothing was saved. Choose a page and slot.', 'warning');
  }
  const reply = await assignQuickMenuSlot(place, pin.action, label, pin.commandPayload);
  // The user may have closed the dialog meanwhile, or opened it for another pin.
  const isOpen = () => state.quickMenuPendingAdd === pin;
  if (isOpen()) setLine(line(), ...replyLine(reply));
  const what = `${pin.action} to page ${place.page + 1}, slot ${place.slot + 1}.`;
  if (actionSucceeded(reply)) {
    appendActivity(`Quick Menu: added ${what}`);
    if (isOpen()) selectQuickMenuSlot(place);
    await delay(READING_TIME);
    if (isOpen()) openEditor();
  }
  if (outcomeOf(reply) === 'ok') tell(`Pinned ${what}`, 'ok');
  else tell(...replyLine(reply));
}

function closeQuickMenuAddModal(): void {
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
  listen('change', { quickMenuAddPage: updateQuickMenuAddSlotsForPage });
  listen('click', { quickMenuAddCloseBtn: closeQuickMenuAddModal, quickMenuAddOpenEditorBtn: openEditor });
  onPress(byId('quickMenuAddConfirmBtn'), confirmQuickMenuAdd);
  dialog().addEventListener('cancel', closeQuickMenuAddModal);
  dialog().addEventListener('click', ({ target }) => target === dialog() && closeQuickMenuAddModal());
}
