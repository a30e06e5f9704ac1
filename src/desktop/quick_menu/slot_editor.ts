/*
 * Draws the grid of the game's quick menu and edits the slot that is selected in it. Each change
 * of the menu runs one full redraw from the shared state, which reuses the buttons already there.
 * The redraw also fills the two fields, except while one of them has the focus, and remembers the
 * slot that the user last saw. Saving and clearing send that remembered slot along with the edit,
 * so that it can be compared with what the game holds by then.
 */
import { confirmAction } from '../../shared/dom/dialogs';
import { byId, make } from '../../shared/dom/elements';
import { reconcile } from '../../shared/dom/list';
import { markPressed, onPress } from '../../shared/dom/press';
import { fillSelect } from '../../shared/dom/select';
import { setText } from '../../shared/dom/status_text';
import {
  assignableCommands,
  basicLabel,
  type QuickMenuSlot,
  quickMenuLimits,
  quickMenuSlotLabel,
  slotAt,
} from '../../shared/game/quick_menu';
import { clearPageQuestion, type MenuEdit, pageClearing, slotEdit } from '../../shared/game/quick_menu_edits';
import { getValue } from '../shell/form';
import { state } from '../state';
import {
  clickQuickMenuSlot,
  editQuickMenu,
  isMenuLoaded,
  selectedSlotPlace,
  selectQuickMenuSlot,
  showEditReply,
  tell,
  whenMenuChanges,
} from './held_menu';
import { quickMenuPayloadFromCurrentControls } from './pins/pin_table';

/** The slot that the two fields were filled from. They keep what the user has entered while it stays the same. */
let filledFrom = '';
/** What the selected slot held when the user last looked at it without editing. */
let seenSlot: QuickMenuSlot | undefined;

const commandList = () => byId<HTMLSelectElement>('quickMenuActionSelect');
const labelField = () => byId<HTMLInputElement>('quickMenuCustomLabel');
/**
 * Reads the page at the time of the call, so the same slot number means another slot once the user
 * turns the page.
 */
const slotOnPage = (slot: number) => slotAt(state.quickMenuSnapshot, { page: state.quickMenuPage, slot });
const numbersBelow = (count: number) => Array.from({ length: count }, (_, at) => at);

function renderQuickMenuEditor(): void {
  const { maxPages, slotsPerPage, gridCols } = quickMenuLimits(state.quickMenuSnapshot);
  const slots = numbersBelow(slotsPerPage);
  reconcile(byId('quickMenuPageTabs'), numbersBelow(maxPages), {
    key: String,
    create: pageTab,
    update: showPageTab,
  });
  setText(byId('quickMenuPageTitle'), `Page ${state.quickMenuPage + 1}`);
  setText(byId('quickMenuPageSummary'), `${slots.filter(slotOnPage).length} / ${slotsPerPage} assigned`);
  const grid = byId('quickMenuSlotGrid');
  grid.style.setProperty('--columns', String(gridCols));
  // The key is the slot's number, not its content or page. A button therefore outlives page turns
  // and refreshes, and showSlot has to set everything on it that can differ, including what an
  // empty slot must lose.
  reconcile(grid, slots, { key: String, create: slotButton, update: showSlot });
  showSelectedSlot();
}

function pageTab(page: number): HTMLElement {
  const tab = make('button', { type: 'button', text: `Page ${page + 1}` });
  tab.addEventListener('click', () => selectQuickMenuSlot({ page, slot: 0 }));
  return tab;
}

const showPageTab = (tab: HTMLElement, page: number) => markPressed(tab, page === state.quickMenuPage);

function slotButton(slot: number): HTMLElement {
  const button = make('button', { type: 'button', class: 'quick-menu-slot' }, make('span'), make('small'));
  // The page is looked up at the click. A page captured when the button was made would be wrong
  // after the first page turn, as the button is reused.
  button.addEventListener('click', () => clickQuickMenuSlot({ page: state.quickMenuPage, slot }));
  return button;
}

function showSlot(button: HTMLElement, at: number): void {
  const slot = slotOnPage(at);
  // A filled slot reads as it does in the game.
  button.toggleAttribute('data-i18n-skip', Boolean(slot));
  setText(
    button.firstElementChild,
    slot ? `${at + 1}. ${quickMenuSlotLabel(state.quickMenuSnapshot, slot)}` : `${at + 1}. + Assign`,
  );
  setText(button.lastElementChild, slot?.action ?? 'Empty — use + QM on other tabs');
  button.classList.toggle('empty', !slot);
  markPressed(button, at === state.quickMenuSelectedSlot, 'selected');
}

function showSelectedSlot(): void {
  const { quickMenuSnapshot: snapshot, quickMenuPage: page, quickMenuSelectedSlot: at } = state;
  const slot = slotOnPage(at);
  // Place and content together decide whether the fields are filled again. Two empty slots still
  // differ by place: [0,3,null,null] against [0,4,null,null]. A refresh that brings the same
  // command and label gives the same text, so an unsaved label survives it even after the field
  // has lost the focus.
  const source = JSON.stringify([page, at, slot?.action, slot?.custom_label]);
  const editing = [commandList(), labelField()].some((field) => field === document.activeElement);
  const refill = source !== filledFrom && !editing;
  // Frozen during an edit. If the slot is changed elsewhere while the user types, a save still
  // reports the slot as it was before the typing began.
  if (!editing) seenSlot = slot;
  if (refill) {
    filledFrom = source;
    labelField().value = slot?.custom_label ?? '';
  }
  const commands = assignableCommands(snapshot, seenSlot?.action);
  const choices = commands.map((value) => ({ value, label: basicLabel(snapshot, value) }));
  // Moving to a filled slot selects its command. For an empty slot, or when nothing is refilled,
  // the list keeps its present choice: going from a slot with open_bank to an empty one clears the
  // label but leaves open_bank selected, ready to be saved.
  fillSelect(commandList(), choices, (refill && slot?.action) || commandList().value);
  setText(
    byId('quickMenuSelectedSummary'),
    slot && !editing
      ? `Page ${page + 1}, slot ${at + 1}: ${quickMenuSlotLabel(snapshot, slot)}`
      : `Page ${page + 1}, slot ${at + 1}: ${editing ? 'editing…' : 'empty'}`,
  );
}

/** A slot that keeps its command keeps its values; another command takes those of the page's controls. */
async function saveSelectedQuickMenuSlot(): Promise<void> {
  const action = commandList().value;
  if (!action) return tell('Choose a command first.', 'warning');
  // All three are read before the first await. A redraw or a click on another slot during the save
  // can then no longer change where it goes or what it holds.
  const [place, label, slot] = [selectedSlotPlace(), getValue(labelField()), seenSlot];
  const payload = slot?.action === action ? slot.payload : quickMenuPayloadFromCurrentControls(action);
  await edit({ ...slotEdit(place, action, label, payload), seen: () => slot });
}

async function clearSelectedQuickMenuSlot(): Promise<void> {
  const slot = seenSlot;
  if (isMenuLoaded()) await edit({ ...slotEdit(selectedSlotPlace(), ''), seen: () => slot });
}

async function clearCurrentQuickMenuPage(): Promise<void> {
  if (!isMenuLoaded()) return;
  // Held across the question, which may stay open for long. What is cleared and what counts as
  // seen both come from this one snapshot, even if a newer one has taken its place in the state by
  // the time the user agrees.
  const menu = state.quickMenuSnapshot;
  const clearing = pageClearing(menu, state.quickMenuPage);
  const question = { message: clearPageQuestion(clearing), action: 'Clear Page', danger: true };
  if (await confirmAction(question)) await edit({ ...clearing, seen: (place) => slotAt(menu, place) });
}

async function edit(change: MenuEdit): Promise<void> {
  // Without a reply there is nothing to show, and the edit ends quietly here.
  const reply = await editQuickMenu(change);
  if (reply) showEditReply(reply);
}

/** Binds the pages of slots and the editor of the selected one. */
export function wireSlotEditor(): void {
  whenMenuChanges(renderQuickMenuEditor);
  onPress(byId('quickMenuSaveSlotBtn'), saveSelectedQuickMenuSlot);
  onPress(byId('quickMenuClearSlotBtn'), clearSelectedQuickMenuSlot);
  onPress(byId('quickMenuClearPageBtn'), clearCurrentQuickMenuPage);
}
