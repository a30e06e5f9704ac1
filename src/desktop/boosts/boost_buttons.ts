import { all, byId, maybeById } from '../../shared/dom/elements';
import { setLine } from '../../shared/dom/status_text';
import { applyDebugCamFromStatus } from '../live/debug_camera';
import { noteGameToggle } from '../live/live_toggles';
import { namedBoostTargetProblem } from '../players/targets';
import { runAction } from '../shell/actions';
import { getInt, getValue } from '../shell/form';
import type { ActionReply } from '../shell/game_status';
import { getExperienceLevel } from '../shell/level_caps';
import { actionSucceeded, resultMessage, unwrapActionData } from '../shell/replies';
import { state } from '../shell/state';
import { applyDeletedBackpackFromStatus } from './deleted_backpacks';
import { runEmptyBackpackWithCapture, runUndoEmptyBackpack } from './empty_backpack';
import { runMaxAllScoped } from './max_all';
import { aimAtOne, refuse, runScopedPlayerAction } from './scoped_run';

/** Commands that go to each player of the boost scope. */
const PUBLIC_SCOPED_BOOST_ACTIONS = [
  'max_currency',
  'max_eridium',
  'max_player_level',
  'max_spec_level',
  'max_sdu',
  'fog_of_war_clear',
];

/** Commands that go to each player of the party-action scope. */
const DEV_SCOPED_BOOST_ACTIONS = [
  'chaos_launch',
  'chaos_drop_backpack_targeted',
  'chaos_kill',
  'chaos_ffyl',
  'chaos_invert_look',
  'chaos_lock_look',
  'chaos_lock_move',
  'chaos_lock_both',
  'chaos_unlock',
];

/** Commands with a way of their own. */
const OWN_WAYS: Record<string, () => Promise<ActionReply>> = {
  max_all: runMaxAllScoped,
  chaos_empty_backpack: runEmptyBackpackWithCapture,
  chaos_undo_empty_backpack: runUndoEmptyBackpack,
  load_character_late_join: () => runLateJoin('load_character_late_join'),
  select_character_late_join: () => runLateJoin('select_character_late_join'),
};

function run(action: string): Promise<ActionReply> {
  if (Object.hasOwn(OWN_WAYS, action)) return OWN_WAYS[action]!();
  if (PUBLIC_SCOPED_BOOST_ACTIONS.includes(action)) return runScopedPlayerAction(action);
  if (DEV_SCOPED_BOOST_ACTIONS.includes(action)) return runScopedPlayerAction(action, { kind: 'dev' });
  return runAction(action);
}

/** Runs the command of a button for whom it is meant, and shows what the reply tells of the game. */
async function runBoostActionButton(button: HTMLElement): Promise<void> {
  const reply = await run(button.dataset.action!);
  const data = unwrapActionData(reply);
  applyDebugCamFromStatus(data);
  applyDeletedBackpackFromStatus(data);
  if (actionSucceeded(reply)) noteGameToggle(button, resultMessage(reply));
}

/** Opens the game's character screens for the named player, or for the host when nobody is named. */
async function runLateJoin(action: string): Promise<ActionReply> {
  const output = maybeById('boostOutput');
  const hint = maybeById('lateJoinHint');
  const wanted = state.selectedTarget || state.unconfirmedTargetValue;
  if (wanted && (await aimAtOne('selected', output))) {
    const message = 'Could not apply the named party player.';
    setLine(hint, message, 'warning');
    return refuse(message, output);
  }
  const reply = await runAction(action, wanted ? { target_player: state.selectedTarget } : {}, output);
  setLine(hint, resultMessage(reply), actionSucceeded(reply) ? 'ok' : 'warning');
  return reply;
}

/** Gives shiny items to the players in the boost scope. The game reaches several players by itself. */
async function deliverShiniesToBoostScope(): Promise<void> {
  const scope = state.publicBoostScope;
  const one = scope === 'local' || scope === 'selected';
  if (one && (await aimAtOne(scope, maybeById('boostOutput')))) return;
  await runAction(one ? 'shiny_selected' : `shiny_${scope}`);
}

function setLevel() {
  return runScopedPlayerAction('set_level', {
    payload: { xp_track: getValue('xpTrack'), level: getExperienceLevel() },
  });
}

function giveCurrency() {
  const amount = getInt('currencyAmount', 0, 2_147_483_647, 1_000_000);
  return runScopedPlayerAction('give_currency', {
    payload: { currency_kind: getValue('currencyKind'), amount },
  });
}

/** Raises the Mayhem rank of the named player, or of the host when nobody is named. */
async function unlockMayhem(): Promise<void> {
  // Without this the game would take whomever it has named instead.
  if (state.unconfirmedTargetValue) {
    refuse(namedBoostTargetProblem(), maybeById('boostOutput'));
    return;
  }
  const target = state.selectedTarget;
  await runAction('mayhem_boost', {
    mayhem_rank: getInt('mayhemBoostRank', 1, 20, 20),
    ...(target && { target_player: target }),
  });
}

/** Runs UVH from rank 1 up to the chosen one; the game takes the ranks below by itself. */
const runUvhUpTo = () => runAction(`uvh_boost_tier_${getInt('uvhBoostUpToRank', 1, 7, 7)}`);

/** Binds every button that carries a command, and those whose command needs a choice of the user. */
export function wireBoostButtons(): void {
  for (const button of all('[data-action]'))
    button.addEventListener('click', () => runBoostActionButton(button));
  byId('shinyDeliverBtn').addEventListener('click', deliverShiniesToBoostScope);
  byId('setLevelBtn').addEventListener('click', setLevel);
  byId('giveCurrencyBtn').addEventListener('click', giveCurrency);
  byId('mayhemBoostBtn').addEventListener('click', unlockMayhem);
  byId('uvhBoostUpToBtn').addEventListener('click', runUvhUpTo);
}
