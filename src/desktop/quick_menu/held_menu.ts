import { callHost } from '../../bridges/desktop_contract';
import {
  type ActionId,
  type ActionReply,
  type GameStatus,
  type Payload,
  TIME_LIMITS,
} from '../../bridges/game_contract';
import { confirmAction } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import {
  type QuickMenuSnapshot,
  quickMenuLimits,
  type SlotPlace,
  slotAt,
} from '../../shared/game/quick_menu';
import { createMenuEdits, type MenuEdit } from '../../shared/game/quick_menu_edits';
import { clamp, textOf, wholeTextNumber } from '../../shared/text';
import { replyLine } from '../live/panel_action';
import { bridgeAction } from '../shell/actions';
import { showResult } from '../shell/activity';
import { setOutput } from '../shell/form';
import { actionSucceeded, unwrapActionData } from '../shell/replies';
import { state } from '../state';
import { normalizeQuickMenuLabels } from './menu_texts';

/** In milliseconds: the limits of the two kinds of read, and how long a change without a layout is given. */
const TIMES = { load: 10_000, poll: 8000, reload: 750 };

/** What the user does with the menu from this page. */
export const menuEdits = createMenuEdits(async () => {
  const reply = await callHost('bridgeRequest', { method: 'GET', path: '/status', timeoutMs: TIMES.poll });
  const { queue = 0 } = (reply.data ?? {}) as GameStatus;
  return !reply.ok || queue > 0;
});

const followers: (() => void)[] = [];
/** Numbers reads as they start and changes as they end, so that a slow read never undoes something newer. */
let issued = 0;
let held = 0;
/** The status line says that there is no menu, which even a quiet load has to put right. */
let saysUnloaded = true;

/** Has something drawn whenever another menu is held, or another slot selected. */
export function whenMenuChanges(follow: () => void): void {
  followers.push(follow);
}

/** Writes the tab's status line. */
export function setQuickMenuStatus(message: string, kind?: LineKind): void {
  saysUnloaded = false;
  setLine(byId('quickMenuStatus'), message, kind);
}

/** Says what came of a press, also in the status bar: the tab's own line may be scrolled away. */
export function tell(message: string, kind: LineKind): void {
  setQuickMenuStatus(message, kind);
  showResult(message, kind);
}

/** Shows the game's reply to a change, without the whole menu that it carries. */
export function showEditReply(reply: ActionReply, line = replyLine(reply)): void {
  const { layout: _layout, ...data } = unwrapActionData(reply);
  setOutput(byId('quickMenuEditorOutput'), data);
  tell(...line);
}

/** Where the selected slot is. */
export const selectedSlotPlace = (): SlotPlace => ({
  page: state.quickMenuPage,
  slot: state.quickMenuSelectedSlot,
});

/** Selects the slot that the user has clicked. */
export function clickQuickMenuSlot(place: SlotPlace): void {
  menuEdits.click(place, slotAt(state.quickMenuSnapshot, place));
  selectQuickMenuSlot(place);
}

/** Selects a slot, or the nearest one that the menu has. */
export function selectQuickMenuSlot({ page, slot }: SlotPlace): void {
  const { maxPages, slotsPerPage } = quickMenuLimits(state.quickMenuSnapshot);
  state.quickMenuPage = clamp(Math.trunc(page), 0, maxPages - 1);
  state.quickMenuSelectedSlot = clamp(slot, 0, slotsPerPage - 1);
  for (const follow of followers) follow();
}

function hold(snapshot: QuickMenuSnapshot, number: number, place = selectedSlotPlace()): void {
  if (number < held) return;
  held = number;
  state.quickMenuSnapshot = snapshot;
  selectQuickMenuSlot(place);
}

async function readMenu(timeoutMs: number) {
  const number = ++issued;
  let message = '';
  const snapshot = await menuEdits.read(async () => {
    const reply = await callHost('bridgeRequest', { method: 'GET', path: '/quick_menu', timeoutMs });
    const data = (reply.data ?? {}) as QuickMenuSnapshot & { message?: string };
    message =
      textOf(data.message) || textOf(reply.message) || 'The game connection could not load the Quick Menu.';
    return data.ok === true && data.layout ? normalizeQuickMenuLabels(data) : undefined;
  });
  return { number, snapshot, message };
}

/** Reads the game's menu and shows it. Answers nothing when that failed; what was held then stays. */
export async function loadQuickMenuLayout({
  quiet = false,
  preserveSelection = true,
} = {}): Promise<QuickMenuSnapshot | undefined> {
  if (!window.qelt?.bridgeRequest) return undefined;
  if (!quiet) setQuickMenuStatus('Loading the Quick Menu from the game...');
  const { number, snapshot, message } = await readMenu(TIMES.load);
  if (!snapshot) {
    setQuickMenuStatus(message, 'warning');
    saysUnloaded = true;
    return undefined;
  }
  const place = selectedSlotPlace();
  if (!preserveSelection) place.page = wholeTextNumber(snapshot.layout?.page, place.page);
  hold(snapshot, number, place);
  if (!quiet || saysUnloaded)
    setQuickMenuStatus(`Loaded Quick Menu revision ${snapshot.revision ?? 0}.`, 'ok');
  return snapshot;
}

/** Takes over the game's menu when it was changed elsewhere. Says nothing. */
export async function followMenuRevision(): Promise<void> {
  const { number, snapshot } = await readMenu(TIMES.poll);
  const known = state.quickMenuSnapshot;
  if (snapshot && (!known || wholeTextNumber(known.revision) !== wholeTextNumber(snapshot.revision)))
    hold(snapshot, number);
}

/** Sends an edit, and shows the menu as it is afterwards. The selection stays: the user may have gone on. */
async function changeQuickMenu(action: ActionId, payload: Payload): Promise<ActionReply> {
  const reply = await bridgeAction(action, payload, TIME_LIMITS.toggle);
  const { ok, layout, revision } = unwrapActionData(reply) as QuickMenuSnapshot;
  const known = state.quickMenuSnapshot;
  if (ok && layout) hold({ ...known, layout, revision: revision || known?.revision }, ++issued);
  else if (actionSucceeded(reply) || reply.unanswered)
    setTimeout(() => loadQuickMenuLayout({ quiet: true }), TIMES.reload);
  return reply;
}

/** Whether there is a menu to change: what the user can't see is not cleared. */
export function isMenuLoaded(): boolean {
  const loaded = Boolean(state.quickMenuSnapshot?.layout);
  if (!loaded) tell('Connect to the game and load the Quick Menu first.', 'warning');
  return loaded;
}

/** Changes the game's menu, `sending` being what is said meanwhile. Answers nothing when the user was told why not. */
export function editQuickMenu(edit: MenuEdit, sending = ''): Promise<ActionReply | undefined> {
  return menuEdits.make(edit, {
    async read() {
      const { number, snapshot, message } = await readMenu(TIMES.poll);
      if (snapshot) hold(snapshot, number);
      else tell(message, 'warning');
      return snapshot;
    },
    mayReplace: (message) => confirmAction({ message, action: 'Replace', danger: true, careful: true }),
    send(action, payload) {
      if (sending) setQuickMenuStatus(sending);
      return changeQuickMenu(action, payload);
    },
    isOpen: (reply) => unwrapActionData(reply).queued === true,
  });
}
