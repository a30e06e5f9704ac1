import { createBrowserStore } from '../../shared/browser_store';
import { openDialog, showMessage, withdrawMessage } from '../../shared/dom/dialogs';
import { all, byId } from '../../shared/dom/elements';
import { letSettle } from '../../shared/dom/press';
import type { QuickMenuSnapshot, SlotPlace } from '../../shared/game/quick_menu';
import { createMenuEdits } from '../../shared/game/quick_menu_edits';
import { errorText } from '../../shared/text';
import { fetchStatus, gatewayFetch } from '../connection/gateway';
import { stayConnected, watchPc } from '../connection/same_pc';
import { isSavedPc } from '../connection/saved_connection';
import { logActivity } from '../frame/activity';
import { showResult } from '../live/result_line';
import { state } from '../state';
import {
  type Content,
  followGame,
  mapBridgeQuickMenu,
  mergeQuickLayouts,
  type QuickLayout,
  quickSlotAt,
  readQuickLayout,
  showsContent,
  withOwnSlot,
} from './quick_layout';
import { renderQuick, sayQuick } from './quick_view';

/** What the user does with the game's menu from this phone. */
export const menuEdits = createMenuEdits(async () => {
  const status = await fetchStatus().catch(() => undefined);
  return !status?.ok || Boolean(status.data.queue);
});

const store = createBrowserStore<QuickLayout>({ key: 'qelt.mobile.quick.v1', read: readQuickLayout });
const PULL_LIMIT = 12_000;
const PENDING = 'Phone layout kept; pending upload to PC. Save Slot uploads one slot at a time.';

/** Counts the menus taken from the game, so that a slow pull does not undo a later change. */
let taken = 0;

/** Shows the menu of the last visit, and what other tabs with the same PC do with it. */
export function loadQuick(): void {
  showMenu(store.current());
  store.follow(() => isSavedPc() && showMenu(store.current()));
}

/** Shows a menu. Whoever taps a slot at this moment means what stood there. */
function showMenu(menu: QuickLayout): void {
  const { quick, activeQuickPage: page } = state;
  for (const [slot, button] of all('#quickGrid button').entries())
    if (!showsContent(menu, [{ page, slot }], quickSlotAt(quick, { page, slot }))) letSettle(button);
  state.quick = menu;
  renderQuick();
}

/** The stored menu belongs to the saved PC. A tab with another one keeps its menu to itself. */
function keepQuick(edit: (layout: QuickLayout) => QuickLayout): void {
  const isStored = isSavedPc();
  if (isStored) store.change(edit);
  showMenu(isStored ? store.current() : edit(state.quick));
}

/** Takes over the game's menu, after these places were written. Changes that only the phone has raise a conflict. */
export function takeSnapshot(snapshot: QuickMenuSnapshot, written: readonly SlotPlace[] = []): void {
  taken++;
  state.quickSnapshot = snapshot;
  const pulled = mapBridgeQuickMenu(snapshot);
  keepQuick((layout) => followGame(layout, pulled, written));
  offerChoice();
}

function offerChoice(): void {
  if (state.quick.dirty && state.quickSnapshot) byId<HTMLButtonElement>('quickResolve').disabled = false;
}

/** Keeps a slot that was made on the phone for as long as the game's menu, which was just read, does not show it. */
export function keepOwnSlot(place: SlotPlace, own: Content, confirmed: boolean): void {
  keepQuick((layout) => withOwnSlot(layout, place, own, confirmed));
  offerChoice();
  if (state.quick.dirty) sayQuick(PENDING, 'warning');
}

/** Lets go of an earlier PC's menu. Changes that only the phone has are the user's, and stay. */
export function forgetGameMenu(): void {
  taken++;
  menuEdits.forget();
  state.quickSnapshot = undefined;
  state.quickLastCommand = undefined;
  keepQuick((layout) => (layout.dirty ? layout : readQuickLayout()));
  sayQuick('Offline edits are stored locally.');
}

/** Reads the game's menu. Rejects with a sentence for the user, also when the phone has left that game's PC meanwhile. */
export const readGameMenu = () => menuEdits.read(fetchGameMenu);

async function fetchGameMenu(): Promise<QuickMenuSnapshot> {
  const check = stayConnected();
  const { ok, status, data } = await gatewayFetch<QuickMenuSnapshot>('/quick_menu', {
    timeoutMs: PULL_LIMIT,
  });
  check();
  if (status === 502)
    throw new Error('Game bridge offline. Launch Borderlands 4 with QELT for live Quick Menu.');
  if (!ok) throw new Error(data.message || `HTTP ${status}`);
  if (!data.layout) throw new Error('Not confirmed: the answer holds no Quick Menu.');
  return data;
}

/** The button that brings the game's menu, as messages name it. */
const PULL = 'Pull From Game';

/**
 * Brings the game's menu to the phone; quiet, it tells only the status line. Answers false when it is worth another try.
 */
export async function pullQuickMenuFromPc({
  quiet = false,
  written = [] as readonly SlotPlace[],
} = {}): Promise<boolean> {
  if (!quiet) withdrawMessage(PULL);
  if (!state.online) {
    if (!quiet) showMessage('Connect to the desktop app first.', PULL);
    return true;
  }
  const before = taken;
  const isSamePc = watchPc();
  try {
    const snapshot = await readGameMenu();
    if (taken !== before && !written.length) return true;
    takeSnapshot(snapshot, written);
    const { dirty, baseRevision } = state.quick;
    const conflict = 'Quick Menu pulled from PC; local dirty layout needs conflict choice.';
    if (dirty) sayQuick(conflict, 'warning');
    else sayQuick(`Loaded live Quick Menu from PC (revision ${baseRevision || 'n/a'}).`, 'ok');
    if (quiet) return true;
    const told = dirty ? conflict : 'Pulled live Quick Menu layout from PC.';
    logActivity(told);
    // The status line is far above the button.
    showResult(told, dirty ? 'warning' : 'ok');
    return true;
  } catch (error) {
    if (!isSamePc()) return true;
    const text = `Quick Menu pull failed: ${errorText(error)}`;
    sayQuick(text, 'bad');
    if (quiet) return false;
    logActivity(text);
    showMessage(errorText(error), PULL);
    return false;
  }
}

/** The phone's layout after each choice of the conflict dialog; nothing when the choice can't be carried out. */
const CHOICES: Record<string, (pulled: QuickLayout, local: QuickLayout) => QuickLayout | undefined> = {
  merge: mergeQuickLayouts,
  phone: (pulled, local) => ({ ...local, baseRevision: pulled.localRevision }),
  pc: (pulled) => pulled,
};

function resolveQuickConflict(choice: string): void {
  const resolve = CHOICES[choice];
  if (!resolve || !state.quickSnapshot) return;
  const layout = resolve(mapBridgeQuickMenu(state.quickSnapshot), state.quick);
  if (layout) keepQuick(() => layout);
  if (!layout)
    sayQuick('Not merged: the PC’s menu has too few free slots. Both layouts are as they were.', 'bad');
  else if (layout.dirty) sayQuick(PENDING, 'warning');
  else sayQuick('Quick Menu conflict resolved.', 'ok');
}

/** Binds the dialog that decides between the phone's layout and the PC's. */
export function wireQuickConflict(): void {
  const dialog = byId<HTMLDialogElement>('quickMergeDialog');
  byId('quickResolve').addEventListener('click', () => openDialog(dialog));
  for (const button of all<HTMLButtonElement>('button', dialog))
    button.addEventListener('click', () => resolveQuickConflict(button.value));
}
