import { type ActionId, type Payload, TIME_LIMITS, unansweredMessage } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { checkNumbers } from '../../shared/dom/number_fields';
import { onPress } from '../../shared/dom/press';
import { type AfkLobbyStatus, firstRefusal, wantsLootPassword } from '../../shared/game/afk_lobby';
import { publish } from '../../shared/publish';
import { errorText } from '../../shared/text';
import { untilWorkedOff } from '../players/game_queue';
import { requestBackpackPassword } from '../shell/action_dialogs';
import { bridgeAction } from '../shell/actions';
import { actionSucceeded, resultMessage, unwrapActionData } from '../shell/replies';
import { state } from '../state';
import { bridgeStatus } from '../status/status_loop';
import { wireBookmarkPicker } from './bookmark_picker';
import { shownConfig } from './config_form';
import { qeltAfkConfigSend } from './config_upload';
import { drawLobby, qeltAfkRender } from './lobby_view';
import { appendLoot, saveSettings, wireSettings } from './settings';
import { START_CHECKS } from './start_checks';

const overlay = (mode: string) => () => run('shift_overlay_control', { mode });

function start(extra: Payload = {}): Promise<void> {
  checkNumbers(byId('afkLobbyPanel'));
  return run('afk_lobby_start', { ...shownConfig(), ...extra });
}

const BUTTONS: Record<string, () => Promise<void>> = {
  afkStart: () => start(),
  afkTestHost: () => start({ test_host: true }),
  afkStop: () => run('afk_lobby_stop', {}),
  afkCloseShift: overlay('close'),
  afkBackgroundStart: overlay('background_start'),
  afkBackgroundShow: overlay('background_show'),
  afkBackgroundStop: overlay('background_stop'),
};

/** Binds the panel of the AFK lobby. */
export function wireAfkLobby(): void {
  wireSettings(showError);
  wireBookmarkPicker();
  for (const [id, work] of Object.entries(BUTTONS)) onPress(byId(id), work);
  window.addEventListener('qelt-language-change', drawLobby);
  publish({ qeltAfkRender, qeltAfkAppendLoot: appendLoot });
  drawLobby();
}

function showError(message: string): void {
  Object.assign(state, { afkError: message, afkHeard: undefined });
  drawLobby();
}

/** The one path of every command to the lobby, one command at a time. */
async function run(action: ActionId, payload: Payload): Promise<void> {
  if (state.afkBusy) return;
  state.afkBusy = true;
  showError('');
  try {
    const refusal = action === 'afk_lobby_start' && firstRefusal(START_CHECKS, payload, state.afkLobby ?? {});
    if (refusal) throw new Error(refusal);
    saveSettings();
    const news = await sendUnlocked(action, payload);
    if (news) qeltAfkRender({ afk_lobby: { ...state.afkLobby, ...news } });
    await bridgeStatus({ quiet: true });
  } catch (error) {
    state.afkError = errorText(error);
  }
  Object.assign(state, { afkBusy: false, afkWaits: '' });
  drawLobby();
}

/** Sends a command, once more with the password when the game asks for it; answers what the reply says of the lobby. */
async function sendUnlocked(action: ActionId, payload: Payload): Promise<AfkLobbyStatus | undefined> {
  const request = (id: ActionId, body: Payload) => bridgeAction(id, body, TIME_LIMITS.usual);
  const send = (body: Payload) =>
    qeltAfkConfigSend(action, body, request, state.afkLobby?.config_upload_supported === true);
  let reply = await send(payload);
  if (wantsLootPassword(unwrapActionData(reply))) {
    const password = await requestBackpackPassword('bulk_loot');
    if (password === null) throw new Error('AFK start cancelled.');
    reply = await send({ ...payload, bulk_loot_password: password });
  }
  if (reply.unanswered && (await showsInStatus(action))) return undefined;
  const { message, afk_lobby, queued } = unwrapActionData(reply);
  if (!reply.data || queued) state.afkHeard = state.afkLobby?.message ?? '';
  if (!actionSucceeded(reply)) throw new Error(message || 'AFK command failed.');
  if (queued) await followQueue(action, resultMessage(reply));
  return afk_lobby as AfkLobbyStatus | undefined;
}

/** Holds the panel until the game has had time for the command. */
async function followQueue(action: ActionId, message: string): Promise<void> {
  state.afkWaits = message;
  drawLobby();
  const isOver = await untilWorkedOff(() => !isDone(action));
  if (!isOver || action === 'shift_overlay_control' || (await showsInStatus(action))) return;
  // The lobby may have said why, or take a moment.
  if (state.afkHeard !== undefined) throw new Error(unansweredMessage(''));
}

/** Whether the lobby is as a start or a stop was to leave it. */
const isDone = (action: ActionId) =>
  action !== 'shift_overlay_control' &&
  state.afkLobby !== undefined &&
  Boolean(state.afkLobby.enabled) === (action === 'afk_lobby_start');

/** Whether the game reports what a start or a stop was to bring about. */
async function showsInStatus(action: ActionId): Promise<boolean> {
  await bridgeStatus({ quiet: true });
  return state.bridgeOnline && isDone(action);
}
