import { all, byId } from '../../shared/dom/elements';
import { keepCodesApart } from '../../shared/dom/pasted_codes';
import type { LineKind } from '../../shared/dom/status_text';
import { type AfkLobbyConfig, withCodes } from '../../shared/game/afk_lobby';
import { sameData } from '../../shared/records';
import { errorText } from '../../shared/text';
import { state } from '../state';
import { lootList, showConfig, showLists, shownConfig, showOptions } from './config_form';
import { AfkConfigStore } from './config_store';

/** What came of adding item codes to a list. */
export interface LootAdded {
  ok: boolean;
  message: string;
}

/** The colour in which to say what came of adding item codes. */
export const addedKind = ({ ok }: LootAdded): LineKind => (ok ? 'ok' : 'warning');

/** A list of more signs is kept at the next pause in typing: storing it at each key would make typing lag. */
const LONG_LIST = 100_000;
const TYPING_PAUSE = 300;

let plannedSave: ReturnType<typeof setTimeout> | undefined;
let store: AfkConfigStore;
/** What the markup shows a user who has stored nothing yet. */
let fresh: AfkLobbyConfig;
/** The panel as it last agreed with the store. What differs from it is the user's edit. */
let shown: AfkLobbyConfig;
/** The running lobby's settings, while the panel shows them in place of the user's own. */
let borrowed: AfkLobbyConfig | undefined;
let locked = false;
let showFailure: (message: string) => void;

/** Brings the user's settings back into the panel, and keeps every edit from now on. */
export function wireSettings(onFailure: (message: string) => void): void {
  showFailure = onFailure;
  store = new AfkConfigStore();
  fresh = shownConfig();
  showOwn();
  store.whenSavedElsewhere(showNews);
  void store.load().then((newer) => newer && showNews());
  for (const guaranteed of [false, true]) keepCodesApart(lootList(guaranteed));
  byId('afkLobbyPanel').addEventListener('input', keepEdit);
  byId('afkLobbyPanel').addEventListener('change', saveSettings);
  byId('afkLootDetails').addEventListener('toggle', showBorrowedLists);
  window.addEventListener('pagehide', finishPlannedSave);
}

function keepEdit({ target }: Event): void {
  clearTimeout(plannedSave);
  if (target instanceof HTMLTextAreaElement && target.textLength > LONG_LIST)
    plannedSave = setTimeout(saveSettings, TYPING_PAUSE);
  else saveSettings();
}

function finishPlannedSave(): void {
  if (plannedSave) saveSettings();
}

/** A stored record without a pool must not leave a stranger's pool standing. */
function showOwn(): void {
  const own = store.config ?? fresh;
  showConfig(own.serials ? own : { codes: '', ...own });
  shown = shownConfig();
}

function showNews(): void {
  if (borrowed) return;
  finishPlannedSave();
  showOwn();
}

/** Keeps what the user changed in the panel, unless it shows a running lobby: that may come from elsewhere. */
export function saveSettings(): void {
  clearTimeout(plannedSave);
  plannedSave = undefined;
  if (borrowed) return;
  const before = shown;
  shown = shownConfig();
  store.save(shown, before).then(
    (news) => news && showNews(),
    (error) =>
      showFailure(
        `Could not save AFK lists: ${errorText(error)}. Keep this window open and copy your lists before closing.`,
      ),
  );
}

/** Shows a running lobby's settings, locked; once it has ended, the user's own are back. */
export function followLobby(): void {
  const { enabled = false, config } = state.afkLobby ?? {};
  const running = enabled ? (config ?? borrowed) : undefined;
  // Every status repeats the lists, and writing thousands of lines anew would make the page stutter.
  if (!sameData(running, borrowed)) {
    finishPlannedSave();
    borrowed = running;
    if (running) showOptions(running);
    else showOwn();
    showBorrowedLists();
  }
  if (locked === (enabled || state.afkBusy)) return;
  locked = !locked;
  for (const control of all('input, textarea, select, [data-afk-picker]', byId('afkLobbyPanel')))
    control.toggleAttribute('disabled', locked);
}

/** A running lobby's lists are written only once their fold is open. */
function showBorrowedLists(): void {
  if (borrowed && byId<HTMLDetailsElement>('afkLootDetails').open) showLists(borrowed);
}

/** Adds item codes to the loot pool or to the guaranteed items. Nothing is sent to the game. */
export function appendLoot(codes: readonly string[], guaranteed = false): LootAdded {
  if (locked) return { ok: false, message: 'Stop AFK Lobby before changing its loot list.' };
  if (!codes.length) return { ok: false, message: 'Select an item first.' };
  const text = withCodes(lootList(guaranteed).value, codes);
  showConfig({ ...shownConfig(), loot: true, [guaranteed ? 'guaranteed_codes' : 'codes']: text });
  saveSettings();
  const kind = guaranteed ? 'guaranteed items' : 'loot pool';
  return {
    ok: true,
    message: `Added ${codes.length} item code(s) to AFK ${kind}. Review them in Party & AFK → AFK Lobby before starting.`,
  };
}
