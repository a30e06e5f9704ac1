import {
  type ActionId,
  type ActionReply,
  type GameStatus,
  type Payload,
  TIME_LIMITS,
} from '../../../bridges/game_contract';
import { confirmAction } from '../../../shared/dom/dialogs';
import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { fillListBox } from '../../../shared/dom/select';
import { setLine } from '../../../shared/dom/status_text';
import { positionLabel, readXyzBookmarks, replaceQuestion } from '../../../shared/game/saved_positions';
import { textOf, wholeTextNumber } from '../../../shared/text';
import { bridgeAction, runAction } from '../../shell/actions';
import { getValue } from '../../shell/form';
import { unwrapActionData } from '../../shell/replies';
import { bridgeStatus } from '../../status/status_loop';
import { replyLine } from '../panel_action';

const summary = () => byId('locationBookmarkSummary');
const list = () => byId<HTMLSelectElement>('locationBookmarkList');
const nameBox = () => byId<HTMLInputElement>('locationBookmarkName');

/** The position that is being saved, until the game lists it or the user chooses another. */
let saved = '';

/** Lists the positions that the game has saved. */
export function updateLocationBookmarksFromStatus({ location_bookmarks: bookmarks }: GameStatus): void {
  if (!Array.isArray(bookmarks)) return;
  const named = readXyzBookmarks(bookmarks, (coordinate) => String(Math.round(wholeTextNumber(coordinate))));
  fillListBox(
    list(),
    named.map((bookmark) => ({ value: bookmark.name, label: positionLabel(bookmark) })),
  );
  selectSaved();
  setLine(summary(), `${bookmarks.length} XYZ bookmark(s)`, bookmarks.length ? 'ok' : 'warning');
}

/** Whoever deletes the selected position next means this one, not the one that he had selected before. */
function selectSaved(): void {
  if (!saved) return;
  list().value = saved;
  if (list().value) saved = '';
}

/** The list of positions in a reply, if it has one. */
function listIn(reply: ActionReply): unknown {
  const { bookmarks, location_bookmarks: told = bookmarks } = unwrapActionData(reply);
  return told;
}

/** Another window, a phone or the game may have saved a position under this name. A paused game tells by its status. */
async function mayReplace(name: string): Promise<boolean> {
  const listed = listIn(await bridgeAction('location_bookmark_list'));
  const known = listed ?? (await bridgeStatus({ quiet: true })).data?.location_bookmarks;
  const message = replaceQuestion(name, known);
  return !message || confirmAction({ message, action: 'Replace', danger: true });
}

async function runBookmarkAction(action: ActionId, payload: Payload): Promise<void> {
  if (action === 'location_bookmark_save') {
    saved = textOf(payload.bookmark_name);
    selectSaved();
  }
  const reply = await runAction(action, payload, byId('travelOutput'), TIME_LIMITS.quick);
  updateLocationBookmarksFromStatus({ location_bookmarks: listIn(reply) } as GameStatus);
  setLine(summary(), ...replyLine(reply));
}

/** Binds a button to the name in the first of its fields that has one. */
function bindToName(id: string, action: ActionId, fields: readonly HTMLElement[], nameless: string): void {
  onPress(byId(id), async () => {
    const name = fields.map((field) => getValue(field)).find(Boolean);
    if (!name) return setLine(summary(), nameless, 'warning');
    if (action === 'location_bookmark_save' && !(await mayReplace(name))) return;
    await runBookmarkAction(action, { bookmark_name: name });
  });
}

/** Binds the saved positions. */
export function wireLocationBookmarks(): void {
  const [typed, chosen] = [nameBox(), list()];
  const unchosen = 'Select a bookmark first.';
  bindToName(
    'locationBookmarkSaveBtn',
    'location_bookmark_save',
    [typed, chosen],
    'Enter a bookmark name first.',
  );
  bindToName('locationBookmarkGoBtn', 'location_bookmark_go', [chosen, typed], unchosen);
  bindToName('locationBookmarkDeleteBtn', 'location_bookmark_delete', [chosen, typed], unchosen);
  onPress(byId('locationBookmarkRefreshBtn'), () => runBookmarkAction('location_bookmark_list', {}));
  chosen.addEventListener('change', () => {
    saved = '';
    if (chosen.value) typed.value = chosen.value;
  });
}
