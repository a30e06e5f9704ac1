import { type ActionId, actionsFor, UVH_TIER_ACTIONS } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { setLine } from '../../shared/dom/status_text';
import { replyLine } from '../live/panel_action';
import { runAction } from '../shell/actions';
import { addCommands, commandsFor, runPlainly } from '../shell/commands';
import { getInt, getValue } from '../shell/form';
import { getExperienceLevel } from '../shell/level_caps';
import { unwrapActionData } from '../shell/replies';
import { state } from '../state';
import { applyDeletedBackpackFromStatus } from './deleted_backpacks';
import { runEmptyBackpackWithCapture, runUndoEmptyBackpack } from './empty_backpack';
import { runMaxAllScoped } from './max_all';
import { type RunReply, runForNamedOrHost, runScopedPlayerAction } from './scoped_run';

/** Commands that go to each player of the party-action scope. */
const DEV_SCOPED_BOOST_ACTIONS: readonly ActionId[] = [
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

/** The game's own commands for one player, which pay no heed to a scope. */
const GAME_SHORTCUTS: readonly ActionId[] = ['devperk_0', 'devperk_1', 'devperk_2', 'devperk_4', 'devperk_7'];

const LATE_JOIN_CHARACTER_ACTIONS: readonly ActionId[] = [
  'load_character_late_join',
  'select_character_late_join',
];

const UVH_RUN = ['uvh_boost_all', 'uvh_boost_status', 'uvh_boost_resume', 'uvh_boost_cancel'] as const;

/** Runs a command after which the game may keep other deleted items than before. */
const onBackpacks = (run: (action: ActionId) => Promise<RunReply>) => async (action: ActionId) =>
  applyDeletedBackpackFromStatus(unwrapActionData(await run(action)));

const namedPayload = () => (state.selectedTarget ? { target_player: state.selectedTarget } : {});

/** Opens the game's character screens for the named player, or for the host when nobody is named. */
async function runLateJoin(action: ActionId): Promise<void> {
  const reply = await runForNamedOrHost(action, namedPayload());
  const [said, kind] = replyLine(reply);
  const message = state.named.pick === 'refused' ? 'Could not apply the named party player.' : said;
  setLine(byId('lateJoinHint'), message, kind);
}

/** Gives shiny items to the players in the boost scope. The game reaches several players by itself. */
function deliverShiniesToBoostScope() {
  const scope = state.publicBoostScope;
  const several = scope === 'all' || scope === 'nonhost';
  return several ? runAction(`shiny_${scope}`) : runScopedPlayerAction('shiny_selected');
}

/** The track and the level on the screen, as the game takes them. */
export const levelPayload = () => ({ xp_track: getValue('xpTrack'), level: getExperienceLevel() });

/** The currency and the amount on the screen, as the game takes them. */
export const currencyPayload = () => ({
  currency_kind: getValue('currencyKind'),
  amount: getInt('currencyAmount', 0, 2_147_483_647, 1_000_000),
});

const setLevel = () => runScopedPlayerAction('set_level', { payload: levelPayload() });
const giveCurrency = () => runScopedPlayerAction('give_currency', { payload: currencyPayload() });

/** Raises the Mayhem rank of the named player, or of the host when nobody is named. */
function unlockMayhem() {
  const payload = { mayhem_rank: getInt('mayhemBoostRank', 1, 20, 20), ...namedPayload() };
  return runForNamedOrHost('mayhem_boost', payload);
}

/** Runs UVH from rank 1 up to the chosen one; the game takes the ranks below by itself. */
const runUvhUpTo = () => runAction(UVH_TIER_ACTIONS[getInt('uvhBoostUpToRank', 1, 7, 7) - 1]!);

/** Binds the boosts and the party actions. */
export function wireBoostButtons(): void {
  addCommands(
    {
      // Boosts go to each player of the boost scope, but for those below.
      ...commandsFor([...actionsFor('boost'), 'fog_of_war_clear'], (action) => runScopedPlayerAction(action)),
      ...commandsFor(GAME_SHORTCUTS, (action) => runForNamedOrHost(action)),
      max_all: runMaxAllScoped,
    },
    commandsFor(DEV_SCOPED_BOOST_ACTIONS, (action) => runScopedPlayerAction(action, { kind: 'dev' })),
    commandsFor(LATE_JOIN_CHARACTER_ACTIONS, runLateJoin),
    commandsFor([...UVH_TIER_ACTIONS, ...UVH_RUN], runPlainly),
    {
      chaos_empty_backpack: onBackpacks(runEmptyBackpackWithCapture),
      chaos_undo_empty_backpack: onBackpacks(runUndoEmptyBackpack),
      chaos_clear_empty_backpack_memory: onBackpacks(runAction),
    },
  );
  onPress(byId('shinyDeliverBtn'), deliverShiniesToBoostScope);
  onPress(byId('setLevelBtn'), setLevel);
  onPress(byId('giveCurrencyBtn'), giveCurrency);
  onPress(byId('mayhemBoostBtn'), unlockMayhem);
  onPress(byId('uvhBoostUpToBtn'), runUvhUpTo);
}
