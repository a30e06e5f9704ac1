import type { ActionId, Payload } from '../../bridges/game_contract';
import { confirmAction, showMessage, withdrawMessage } from '../../shared/dom/dialogs';
import { byId, fieldText } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { fillSelect } from '../../shared/dom/select';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { positionLabel, readXyzBookmarks, replaceQuestion } from '../../shared/game/saved_positions';
import { errorText, textOf } from '../../shared/text';
import { fetchStatus, gatewayAction } from '../connection/gateway';
import { stayConnected, watchPc } from '../connection/same_pc';
import { whenShown } from '../frame/screens';
import { addCommands, isQuickControl, type Order, type Outcome } from '../live/commands';
import { afterQueue } from '../live/game_queue';
import { kindOf } from '../live/result_line';
import { messageOf } from '../live/send';
import { after } from '../operations';
import { state } from '../state';

const LIST_LIMIT = 12_000;
/** The button that reads the list, in its own words. */
const REFRESH = 'Refresh List';

/** The number of positions last told. Only another one replaces the result of a command, which a poll would wipe out unread. */
let toldCount: number | undefined;
/** The position that the user has chosen or saved last. The game may list it only later. */
let chosen = '';

const listBox = () => byId<HTMLSelectElement>('xyzBookmarkList');
const say = (text: string, kind?: LineKind) => setLine(byId('xyzBookmarkStatus'), text, kind);

/** Binds the positions that the game keeps under a name. */
export function wireXyzBookmarks(): void {
  addCommands(['location_bookmark_save', 'location_bookmark_go', 'location_bookmark_delete'], {
    payload: bookmarkPayload,
    confirm: mayReplace,
    after(outcome, { action, payload }) {
      const saved = outcome.ok && action === 'location_bookmark_save' && payload.bookmark_name;
      // Whoever has chosen another one meanwhile has its name in the field.
      if (saved === fieldText('xyzBookmarkName')) chosen = saved;
      void showOutcome(outcome);
    },
  });
  onPress(byId('xyzBookmarkRefresh'), () => refreshXyzBookmarks());
  listBox().addEventListener('change', () => {
    chosen = listBox().value;
    if (chosen) byId<HTMLInputElement>('xyzBookmarkName').value = chosen;
  });
  whenShown('travel', () => state.online && refreshXyzBookmarks({ quiet: true }));
  after('otherPc', forgetPositions);
  after('applyStatus', (status) => renderXyzBookmarks(status.location_bookmarks));
}

function bookmarkPayload(action: ActionId): Payload {
  const saving = action === 'location_bookmark_save';
  const name = (saving ? '' : listBox().value) || fieldText('xyzBookmarkName');
  if (!name) throw new Error(saving ? 'Enter a bookmark name first.' : 'Select an XYZ bookmark first.');
  return { bookmark_name: name };
}

/** The user, another phone or the PC may have saved a position under this name. */
async function mayReplace({ action, control, payload }: Order): Promise<boolean> {
  // A slot of the quick menu is pinned with its name, to save there again and again.
  if (isQuickControl(control) || action !== 'location_bookmark_save') return true;
  const name = textOf(payload.bookmark_name);
  const isSamePc = watchPc();
  // A paused game tells of them by its status alone.
  const told = () => fetchStatus().then(({ data }) => data.location_bookmarks);
  const list = await listPositions()
    .catch(told)
    .catch(() => undefined);
  if (!isSamePc()) return false;
  const message = replaceQuestion(name, list);
  return !message || confirmAction({ message, action: 'Replace', danger: true });
}

/** Another PC may have a position of the same name. */
function forgetPositions(): void {
  const name = byId<HTMLInputElement>('xyzBookmarkName');
  if (name.value === chosen) name.value = '';
  chosen = '';
  toldCount = undefined;
  renderXyzBookmarks([]);
}

async function showOutcome(outcome: Outcome): Promise<void> {
  if (outcome.data && !renderXyzBookmarks(outcome.data.bookmarks)) await refreshXyzBookmarks({ quiet: true });
  say(outcome.message, kindOf(outcome));
  if (outcome.queued) afterQueue(() => refreshXyzBookmarks({ quiet: true }));
}

/** Shows a list of the game, and answers whether it was one: a reply without a list empties nothing. */
function renderXyzBookmarks(list: unknown): boolean {
  if (!Array.isArray(list)) return false;
  const bookmarks = readXyzBookmarks(list);
  const count = bookmarks.length;
  const choices = bookmarks.map((bookmark) => ({
    value: bookmark.name,
    label: positionLabel(bookmark),
    data: true,
  }));
  // Phones show this list closed, and would choose its first position by themselves.
  const none = { value: '', label: count ? 'Choose a position' : '(none saved)' };
  fillSelect(listBox(), [none, ...choices], chosen);
  if (count !== toldCount) say(count ? `${count} XYZ bookmark(s)` : 'No XYZ bookmarks loaded yet.');
  toldCount = count;
  return true;
}

async function refreshXyzBookmarks({ quiet = false } = {}): Promise<void> {
  if (!quiet) withdrawMessage(REFRESH);
  if (!state.online) return say('Connect to load XYZ bookmarks from the game.');
  const isSamePc = watchPc();
  try {
    const list = await listPositions();
    toldCount = undefined;
    renderXyzBookmarks(list);
  } catch (error) {
    if (!isSamePc()) return;
    toldCount = undefined;
    say(errorText(error), 'bad');
    if (!quiet) showMessage(errorText(error), REFRESH);
  }
}

/** The positions that the game has now. Rejects with a sentence for the user. */
async function listPositions(): Promise<unknown[]> {
  const check = stayConnected();
  const reply = await gatewayAction('location_bookmark_list', {}, LIST_LIMIT);
  check();
  const list = reply.data.bookmarks ?? reply.data.location_bookmarks;
  if (reply.ok && Array.isArray(list)) return list;
  throw new Error(messageOf(reply) || 'Could not list XYZ bookmarks.');
}
