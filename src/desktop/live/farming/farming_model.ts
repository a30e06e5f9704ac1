/*
 * Turns the game's report on the gameplay toggles into the texts and flags that the page shows,
 * without touching the page. describeFeature handles one row: it narrows the toggle to the chosen
 * players through farmingTargetValue where the game supports that, then joins the facts that
 * apply. describeFarmingLab sums up the whole report and leaves the choice of players aside.
 */
import type { FarmingLabStatus, FarmingState } from '../../../bridges/game_contract';
import type { LineKind } from '../../../shared/dom/status_text';
import type { Player } from '../../../shared/players';
import { textOf } from '../../../shared/text';
import { FARMING_GLOBAL_FEATURES } from './farming_features';

/** A toggle as it is for some players, with who those are. */
type ScopedState = FarmingState & { reach?: string };

/** A toggle as the chosen players have it: on only when it is on for each of them. */
function farmingTargetValue(feature: FarmingState, players: readonly Player[]): ScopedState {
  // One state for each chosen player, in the same order. The last matching entry wins, and a
  // player whom the game doesn't list gets an empty state, which counts as off.
  const own = players.map(
    ({ name, index }): FarmingState =>
      feature.targets?.findLast(
        (target) => target.label === name && textOf(target.index) === textOf(index),
      ) ?? {},
  );
  const on = own.filter(({ enabled }) => enabled).length;
  const errors = own.flatMap(({ error }, at) => (error ? [`${players[at]!.name}: ${error}`] : []));
  // With nobody chosen, 0 equals 0, so on > 0 is needed to keep the toggle off.
  const state = { enabled: on > 0 && on === own.length, error: errors.join('; ') };
  // The order of the spreads matters: the player's own facts replace the general ones, and the
  // combined state comes last. Only a single player's facts, such as actual_invulnerable, can be
  // shown this way; several get a count like 1/2 ON.
  if (own.length === 1) return { ...feature, ...own[0], ...state, reach: textOf(players[0]!.name) };
  return { ...feature, ...state, reach: own.length ? `${on}/${own.length} ON` : 'Choose a loaded target' };
}

/**
 * A fact that the game doesn't report gives false and is filtered out of the note, instead of
 * reading as its "no" text.
 */
const either = (fact: unknown, yes: string, no: string) => typeof fact === 'boolean' && (fact ? yes : no);

/** What the row of a toggle shows for the chosen players. */
export function describeFeature(id: string, lab: FarmingLabStatus | undefined, players: readonly Player[]) {
  const reported = lab?.features?.[id];
  if (!reported) {
    const note = lab?.features
      ? 'Unavailable in the connected SDK build'
      : 'Connect to the game to use this control';
    return { available: false, on: false, note };
  }
  let state: ScopedState = reported;
  // Comes before the targeting check, so that a lobby-wide toggle never asks for a target.
  if (FARMING_GLOBAL_FEATURES.includes(id)) state = { ...reported, reach: 'Whole lobby' };
  else if (lab.player_targeting) state = farmingTargetValue(reported, players);
  const facts = [
    state.enabled ? 'ON' : 'OFF',
    state.reach,
    either(state.actual_locked, 'game lock ON', 'game lock OFF'),
    either(state.actual_invulnerable, 'damage BLOCKED', 'damage ENABLED'),
    state.native?.owned && !state.native.active && 'RESTORE NEEDS ATTENTION',
    state.error,
  ];
  return { available: true, on: state.enabled === true, note: facts.filter(Boolean).join(' · ') };
}

/** All the toggles in one line: how many are on, and what went wrong. */
export function describeFarmingLab(lab: FarmingLabStatus | undefined): [text: string, kind: LineKind] {
  if (!lab?.features)
    return ['Controls are shown below. Connect to a supported SDK build to enable them.', 'warning'];
  const features = Object.entries(lab.features);
  // A set, because the same error can be listed repeatedly for one player.
  const errors = new Set<string>();
  // A toggle that the game sends without a label is named by its id.
  for (const [id, { label = id, error, targets }] of features) {
    if (error) errors.add(`${label}: ${error}`);
    for (const target of targets ?? [])
      if (target.error) errors.add(`${label} (${target.label}): ${target.error}`);
  }
  const active = features.filter(([, { enabled }]) => enabled === true).length;
  const ready = `Gameplay controls ready · ${active} active across the lobby.`;
  return errors.size ? [`${ready} Errors: ${[...errors].join('; ')}`, 'warning'] : [ready, 'ok'];
}
