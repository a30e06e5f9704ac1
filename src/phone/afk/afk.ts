import type { ActionId, GameStatus, Payload } from '../../bridges/game_contract';
import { t } from '../../i18n/runtime';
import { byId } from '../../shared/dom/elements';
import { checkNumbers } from '../../shared/dom/number_fields';
import { keepCodesApart } from '../../shared/dom/pasted_codes';
import { onPress } from '../../shared/dom/press';
import { type LineKind, setLine, setText } from '../../shared/dom/status_text';
import { type AfkLobbyStatus, firstRefusal, joinCounts } from '../../shared/game/afk_lobby';
import { errorText } from '../../shared/text';
import { gatewayFetch } from '../connection/gateway';
import { beginReading } from '../connection/refresh';
import { watchPc } from '../connection/same_pc';
import { afterQueue } from '../live/game_queue';
import { inTurn } from '../live/press_queue';
import { showResult } from '../live/result_line';
import { QUEUED, sendUnlocked } from '../live/send';
import { after } from '../operations';
import { state } from '../state';
import { historyText, queueText, START_CHECKS, shiftText } from './afk_model';
import {
  adoptSettings,
  followLobby,
  forgetLobbies,
  needsChoice,
  startSettings,
  wireAfkSettings,
} from './afk_settings';

const UNAVAILABLE = 'AFK unavailable. Connect to the PC with the updated SDK mod loaded.';

const PASSWORD_TEXTS = {
  note: 'Required once when starting this AFK session. Never saved on this phone.',
  cancelled: 'Start cancelled.',
};

let lobby: AfkLobbyStatus | undefined;
let busy = false;
/** The game has yet to carry out a start, which can be stopped already. */
let startWaits = false;
/** What the lobby said last. Only news replaces the result of a command, which a poll would wipe out unread. */
let lastWord: string | undefined;

const say = (text: string, kind?: LineKind) => setLine(byId('afkMobileStatus'), text, kind);
const connected = () => state.online && state.bridgeOnline;

/** Binds the AFK screen. Its controls are no live controls: they also work over a relay that takes nothing else. */
export function wireAfk(): void {
  wireAfkSettings();
  for (const list of ['afkGuaranteed', 'afkPool']) keepCodesApart(byId<HTMLTextAreaElement>(list));
  onPress(byId('afkMobileStart'), () => {
    checkNumbers(byId('afkSettings'));
    return run('afk_lobby_start', startSettings());
  });
  onPress(byId('afkMobileStop'), () => run('afk_lobby_stop', {}));
  onPress(byId('afkShiftOpen'), () => run('shift_overlay_control', { mode: 'open' }));
  onPress(byId('afkShiftClose'), () => run('shift_overlay_control', { mode: 'close' }));
  onPress(byId('afkPull'), pullSettings);
  onPress(byId('afkUseOwn'), () => {
    forgetLobbies();
    lock();
  });
  onPress(byId('afkUseLast'), async () => {
    await adoptSettings();
    lock();
  });
  after('applyStatus', render);
  after('otherPc', forgetLobby);
  after('updateConnectionChrome', connectionChanged);
  window.addEventListener('qelt-language-change', drawGuests);
}

function render(status: GameStatus): void {
  lobby = status.afk_lobby ?? undefined;
  followLobby(lobby?.enabled ? lobby.config : undefined);
  lock();
  const word = lobby?.message || UNAVAILABLE;
  if (word !== lastWord) say(word, lobby?.enabled ? 'ok' : undefined);
  lastWord = word;
  drawGuests();
}

/** The earlier PC's lobby runs on, out of this phone's reach. */
function forgetLobby(): void {
  startWaits = false;
  forgetLobbies();
  render({});
  lastWord = undefined;
}

function drawGuests(): void {
  byId('afkGuests').hidden = !lobby;
  if (!lobby) return;
  setText(byId('afkShiftLine'), shiftText(lobby));
  setText(byId('afkQueueLine'), queueText(lobby));
  setText(byId('afkCountsLine'), joinCounts(lobby, t));
  setText(byId('afkLog'), historyText(lobby));
}

function connectionChanged(): void {
  lock();
  // A phone that was never connected has left no lobby behind.
  if (state.online || lastWord === undefined) return;
  lastWord = undefined;
  say('Disconnected. The PC lobby continues running; reconnect to control it.', 'warning');
}

function lock(): void {
  const running = startWaits || Boolean(lobby?.enabled);
  const waits = busy || !connected();
  const disabled = {
    afkSettings: busy || running || needsChoice(),
    afkMobileStart: waits || !lobby || running,
    afkMobileStop: waits || !running,
    afkShiftOpen: waits,
    afkShiftClose: waits,
    afkPull: waits || !lobby,
  };
  for (const [id, off] of Object.entries(disabled)) byId(id).toggleAttribute('disabled', off);
}

async function pullSettings(): Promise<void> {
  const config = lobby?.config;
  // A reply without the record must not empty the phone's lists.
  if (!config) return say('The PC has no lobby settings to load.', 'warning');
  if (await adoptSettings(config)) say('Loaded the current PC lobby settings.', 'ok');
  lock();
}

async function run(action: ActionId, payload: Payload): Promise<void> {
  if (busy || !connected()) return;
  busy = true;
  lock();
  try {
    const refusal = action === 'afk_lobby_start' && firstRefusal(START_CHECKS, payload, lobby ?? {});
    if (refusal) throw new Error(refusal);
    const { ok, data } = await inTurn([action], () => sendUnlocked(action, payload, PASSWORD_TEXTS));
    if (!ok) throw new Error(data.message || 'Command failed.');
    await showOutcome();
    if (data.queued) followQueue(action);
    // The lobby's own line says nothing of SHiFT.
    else if (action === 'shift_overlay_control') showResult(data.message || shiftText(lobby ?? {}), 'ok');
  } catch (error) {
    say(errorText(error), 'bad');
    // A busy lobby has news at every report, which would wipe this out unread.
    showResult(errorText(error), 'bad');
  }
  busy = false;
  lock();
}

/** The lobby's own word may be the same as before, and has to be said anew once the game has done its work. */
function followQueue(action: ActionId): void {
  startWaits ||= action === 'afk_lobby_start';
  say(QUEUED, 'warning');
  afterQueue(() => {
    startWaits = false;
    lastWord = undefined;
    if (lobby) render({ afk_lobby: lobby });
  });
}

async function showOutcome(): Promise<void> {
  const isSamePc = watchPc();
  const show = beginReading();
  const status = await gatewayFetch<GameStatus>('/status').catch(() => undefined);
  if (!status?.ok || !state.online || !isSamePc())
    throw new Error('Command sent; PC status could not be confirmed. Reconnect before retrying.');
  lastWord = '';
  show(status.data);
}
