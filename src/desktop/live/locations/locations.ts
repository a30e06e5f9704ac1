import { type ActionId, type GameStatus, type Payload, TIME_LIMITS } from '../../../bridges/game_contract';
import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { fillListBox } from '../../../shared/dom/select';
import { setLine } from '../../../shared/dom/status_text';
import { textOf, wholeTextNumber } from '../../../shared/text';
import { runAction } from '../../shell/actions';
import { getValue } from '../../shell/form';
import { unwrapActionData } from '../../shell/replies';
import { replyLine } from '../panel_action';

type Bookmarks = GameStatus['location_bookmarks'];

const summary = () => byId('locationBookmarkSummary');
const list = () => byId<HTMLSelectElement>('locationBookmarkList');
const nameBox = () => byId<HTMLInputElement>('locationBookmarkName');

/** Lists the positions that the game has saved. */
export function updateLocationBookmarksFromStatus({ location_bookmarks: bookmarks }: GameStatus): void {
  if (!Array.isArray(bookmarks)) return;
  const choices = bookmarks.map(({ name, x, y, z }) => {
    const place = [x, y, z].map((coordinate) => Math.round(wholeTextNumber(coordinate)));
    return { value: textOf(name), label: `${textOf(name)}  (${place.join(', ')})` };
  });
  fillListBox(
    list(),
    choices.filter(({ value }) => value),
  );
  setLine(summary(), `${bookmarks.length} XYZ bookmark(s)`, bookmarks.length ? 'ok' : 'warning');
}

async function runBookmarkAction(action: ActionId, payload: Payload): Promise<void> {
  const reply = await runAction(action, payload, byId('travelOutput'), TIME_LIMITS.quick);
  updateLocationBookmarksFromStatus({ location_bookmarks: unwrapActionData(reply).bookmarks as Bookmarks });
  setLine(summary(), ...replyLine(reply));
}

/** Binds a button to the name in the first of its fields that has one. */
function bindToName(id: string, action: ActionId, fields: readonly HTMLElement[], nameless: string): void {
  onPress(byId(id), () => {
    const name = fields.map((field) => getValue(field)).find(Boolean);
    return name
      ? runBookmarkAction(action, { bookmark_name: name })
      : setLine(summary(), nameless, 'warning');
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
    if (chosen.value) typed.value = chosen.value;
  });
}
