import { callHost } from '../../bridges/desktop_contract';
import { type ActionId, type ActionReply, type Payload, TIME_LIMITS } from '../../bridges/game_contract';
import { confirmAction } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import {
  type QuickMenuSlot,
  type QuickMenuSnapshot,
  quickMenuLimits,
  quickMenuSlotLabel,
  type SlotPlace,
  slotAssignment,
  slotAt,
} from '../../shared/game/quick_menu';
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
  state.quickMenuSnapshot = normalizeQuickMenuLabels(snapshot);
  selectQuickMenuSlot(place);
}

async function readMenu(timeoutMs: number) {
  const number = ++issued;
  const reply = await callHost('bridgeRequest', { method: 'GET', path: '/quick_menu', timeoutMs });
  const data = (reply.data ?? {}) as QuickMenuSnapshot & { message?: string };
  const snapshot = data.ok === true && data.layout ? data : undefined;
  return { number, snapshot, message: textOf(data.message) || textOf(reply.message) };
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
    setQuickMenuStatus(message || 'The game connection could not load the Quick Menu.', 'warning');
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

/** Changes the game's menu and shows it as it is afterwards. The selection stays: the user may have gone on. */
export async function changeQuickMenu(action: ActionId, payload: Payload): Promise<ActionReply> {
  const reply = await bridgeAction(action, payload, TIME_LIMITS.toggle);
  const { ok, layout, revision } = unwrapActionData(reply) as QuickMenuSnapshot;
  const known = state.quickMenuSnapshot;
  if (ok && layout) hold({ ...known, layout, revision: revision || known?.revision }, ++issued);
  else if (actionSucceeded(reply) || reply.unanswered)
    setTimeout(() => loadQuickMenuLayout({ quiet: true }), TIMES.reload);
  return reply;
}

/** A slot as the user saw it. */
type SeenSlot = readonly [place: SlotPlace, slot: QuickMenuSlot | undefined];

/** Reads the menu anew, and asks when another window, a phone or the game has filled one of these slots meanwhile. */
export async function mayReplace(...seen: SeenSlot[]): Promise<boolean> {
  const { number, snapshot, message } = await readMenu(TIMES.poll);
  if (!snapshot) {
    tell(message || 'The game connection could not load the Quick Menu.', 'warning');
    return false;
  }
  hold(snapshot, number);
  const menu = state.quickMenuSnapshot;
  const news = seen.flatMap(([place, before]) => {
    const now = slotAt(menu, place);
    const isNew = now && !(before?.action === now.action && before.custom_label === now.custom_label);
    return isNew ? quickMenuSlotLabel(menu, now) : [];
  });
  const question = `Put there elsewhere meanwhile: ${news.join(', ')}. Replace it?`;
  return !news.length || confirmAction({ message: question, action: 'Replace', danger: true, careful: true });
}

/** Puts a command with its values into a slot. The empty action clears the slot. */
export function assignQuickMenuSlot(
  place: SlotPlace,
  action: string,
  label?: string,
  payload?: Payload,
): Promise<ActionReply> {
  return changeQuickMenu('quick_menu_assign_slot', slotAssignment(place, action, label, payload));
}
