import type { Game } from '../game';
import type { Player } from '../players';
import {
  type Action,
  type ByAction,
  done,
  each,
  type Family,
  hostPlayer,
  names,
  onOff,
  type Payload,
  playersOf,
  Refusal,
  type Reply,
  remembered,
  text,
} from './table';

/** Features of the farming lab; those for the whole lobby ignore the players of a command. */
const FEATURES: Record<string, string> = {
  infinite_ammo: 'Infinite Reserve Ammo',
  no_reload: 'No Reload',
  instant_reload: 'Fast Reload',
  no_recoil: 'No Recoil / Sway',
  super_accuracy: 'Super Accuracy',
  rapid_fire: 'Rapid Fire',
  critical_hits: 'Critical Hit Boost',
  god_mode: 'God Mode',
  skill_cooldown: 'Instant Action Skill Cooldown',
  skill_duration: 'Unlimited Action Skill Duration',
  grenade_cooldown: 'Fast Grenade Cooldown',
  glide_duration: 'Unlimited Glide Duration',
  vendor_refresh: 'Vendor Refresh On Close',
  legendary_roll: 'Weighted Loot High Roll',
};
const WHOLE_LOBBY = ['vendor_refresh', 'legendary_roll'];

const stateOf = remembered(() => ({ map: '', features: new Map<string, Set<Player>>() }));

/** Who has each feature on. Travelling turns them all off. */
function featuresOf(game: Game): Map<string, Set<Player>> {
  const state = stateOf(game);
  if (state.map !== game.map) state.features.clear();
  state.map = game.map;
  return state.features;
}

function setFeature(game: Game, feature: string, enabled: boolean, payload: Payload): Reply {
  if (!Object.hasOwn(FEATURES, feature)) throw new Refusal(`Unknown feature: ${feature}.`);
  const everybody = WHOLE_LOBBY.includes(feature);
  const players = playersOf(game, everybody ? 'all' : payload.target_scope, payload);
  const on = featuresOf(game).get(feature) ?? new Set();
  for (const player of players) on[enabled ? 'add' : 'delete'](player);
  featuresOf(game).set(feature, on);
  return done(
    `${FEATURES[feature]} ${onOff(enabled)} for ${everybody ? 'the whole lobby' : names(players)}.`,
  );
}

/** Switches the host's God Mode, and answers whether it was on. */
export function setHostGodMode(game: Game, enabled: boolean): boolean {
  const was = featuresOf(game).get('god_mode')?.has(hostPlayer(game)) ?? false;
  setFeature(game, 'god_mode', enabled, {});
  return was;
}

const allOff: Action = (game) => {
  featuresOf(game).clear();
  return done('All gameplay toggles are off.');
};

/** What the quick menu can do with each feature. */
const SWITCHES: ByAction<{ feature: string; enabled: boolean }> = Object.fromEntries(
  Object.keys(FEATURES).flatMap((feature) => [
    [`farming_${feature}_on`, { feature, enabled: true }],
    [`farming_${feature}_off`, { feature, enabled: false }],
  ]),
);

/** Gameplay toggles, each for some of the players. */
export const farming: Family = {
  recent: true,
  menu: {
    farming_all_off: 'All Toggles Off',
    ...Object.fromEntries(
      Object.entries(SWITCHES).map(([id, { feature, enabled }]) => [
        id,
        `${FEATURES[feature]} ${onOff(enabled)}`,
      ]),
    ),
  },
  actions: {
    farming_lab: (game, payload) =>
      payload.op === 'off'
        ? allOff(game, payload)
        : setFeature(game, text(payload.feature), payload.enabled === true, payload),
    farming_all_off: allOff,
    ...each(
      SWITCHES,
      ({ feature, enabled }) =>
        (game, payload) =>
          setFeature(game, feature, enabled, payload),
    ),
  },
  status(game) {
    const features = Object.keys(FEATURES).map((feature) => {
      const on = featuresOf(game).get(feature);
      const targets = game.party.map((player) => ({
        label: player.name,
        index: player.index,
        enabled: on?.has(player) ?? false,
        error: '',
      }));
      const state = { enabled: targets.some(({ enabled }) => enabled), label: FEATURES[feature], error: '' };
      return [feature, { ...state, targets: WHOLE_LOBBY.includes(feature) ? [] : targets }];
    });
    return { farming_lab: { player_targeting: true, features: Object.fromEntries(features) } };
  },
};
