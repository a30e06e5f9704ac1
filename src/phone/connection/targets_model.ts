import type { GameStatus } from '../../bridges/game_contract';
import { type Player, playerLabel, playerValue, resolveTargetValue } from '../../shared/players';
import { textOf } from '../../shared/text';
import type { PhoneState } from '../state';

type TargetChoice = Pick<PhoneState, 'selectedTarget' | 'pendingTarget' | 'targetInvalidated'>;

interface Report {
  players: readonly Player[];
  /** The party of the last report that had one. */
  earlier: readonly Player[];
  /** Whom the game addresses. */
  ofGame: string;
  /** Whom it addressed in the report before. */
  ofGameBefore: string;
  /** Whom the phone remembers. */
  stored: string;
}

/** The player whom the game addresses at present, as a player value; empty when it names none. */
export function targetOfGame(status: GameStatus, players: readonly Player[]): string {
  const { selected_player: name, selected_player_index: index } = status;
  return name ? resolveTargetValue(playerValue({ name, index }), players) : '';
}

/**
 * The target after a status of the game. The user's pick comes first until the game confirms it, then the
 * game's own choice, then what was chosen before. The game's choice counts when two reports agree on it: a boost
 * of the desktop tools that goes through the party moves it for a moment. Once the chosen player has left, nobody
 * takes their place: a gift must not go to somebody the user did not pick.
 */
export function nextTarget(
  { selectedTarget, pendingTarget, targetInvalidated }: TargetChoice,
  { players, earlier, ofGame, ofGameBefore, stored }: Report,
): TargetChoice {
  const wasThere = earlier.some((player) => playerValue(player) === selectedTarget);
  const current = resolveTargetValue(selectedTarget, players, wasThere ? earlier : players);
  if (targetInvalidated || (selectedTarget.includes('|') && !current))
    return { selectedTarget: '', pendingTarget: '', targetInvalidated: true };
  const pending = resolveTargetValue(pendingTarget, players);
  const steady = !current || ofGame === ofGameBefore ? ofGame : '';
  const next = (pendingTarget ? pending : steady) || current || resolveTargetValue(stored, players);
  return {
    selectedTarget: next,
    pendingTarget: pending && pending !== ofGame ? pendingTarget : '',
    targetInvalidated: false,
  };
}

/** A target as people read it. */
export function targetDisplay(value: string, players: readonly Player[]): string {
  const target = resolveTargetValue(value, players) || textOf(value);
  const player = players.find((each) => playerValue(each) === target);
  return player ? playerLabel(player) : target || 'None';
}
