import { type Player, resolveTargetValue, targetName } from './players';

/** A player whom somebody has chosen in a list. */
export interface ChosenPlayer {
  /** His value in `party`; empty for nobody. */
  readonly value: string;
  /** Who played when he was last seen. */
  readonly party: readonly Player[];
  /** He is missing. He stays chosen and gets nothing until he is back, and nobody takes his place. */
  readonly away: boolean;
}

export const NOBODY: ChosenPlayer = { value: '', party: [], away: false };

/** The choice of a player out of the party that the user sees. */
export const choosePlayer = (value: string, party: readonly Player[]): ChosenPlayer =>
  value ? { value, party, away: false } : NOBODY;

/** Whom a choice reaches now, as a player value; empty for nobody. */
export const presentValue = ({ value, away }: ChosenPlayer) => (away ? '' : value);

/** The same choice in the party as it is now. */
export function followPlayer(chosen: ChosenPlayer, party: readonly Player[]): ChosenPlayer {
  if (!chosen.value) return chosen;
  // Whoever comes back may get any seat, so his name alone tells who he is. Of two namesakes, nothing does.
  const sought = chosen.away ? `|${targetName(chosen.value)}` : chosen.value;
  const value = resolveTargetValue(sought, party, chosen.party);
  return value ? { value, party, away: false } : { ...chosen, away: true };
}

/**
 * The player whom a page names, and what it knows of the game's selection: the game selects one player, whom its older
 * commands reach, and every window, every phone and the game's own menu move that selection.
 */
export interface NamedPlayer {
  readonly chosen: ChosenPlayer;
  /** Whether the game has selected him since he was picked on this page. */
  readonly pick: 'made' | 'awaited' | 'refused';
  /**
   * Whom the game may select without anybody having picked them: whom it selected at the last reading, or was asked for
   * by this page. While there is nobody, it selects somebody by itself.
   */
  readonly expected: readonly ChosenPlayer[];
  /** Whom the last reading found selected unexpectedly. */
  readonly likely: ChosenPlayer;
}

export const NOBODY_NAMED: NamedPlayer = { chosen: NOBODY, pick: 'made', expected: [], likely: NOBODY };

/** The user picks a player on this page, or nobody. */
export const namePlayer = (named: NamedPlayer, chosen: ChosenPlayer): NamedPlayer => ({
  ...named,
  chosen,
  pick: chosen.value ? 'awaited' : 'made',
  likely: NOBODY,
});

/** This page is about to have the game select somebody. Until it has time for that, it selects one of those before. */
export const expectSelected = (named: NamedPlayer, player: ChosenPlayer): NamedPlayer => ({
  ...named,
  expected: [...named.expected, player],
});

/**
 * Brings the named player up to date with a reading of the game. `selected` is whom it selects there; undefined when the
 * reading can't tell, as when it was asked for before the latest choice.
 *
 * He changes only when somebody has picked another one, on another page or in the game. While another page serves the
 * whole party, each of its players is selected for a moment, so two readings in a row must find the same one. That moment
 * lasts for as long as commands wait in the game, so none of them may then. What the game does by itself, after a player
 * has left or after its own start, is nobody's pick.
 */
export function followNamed(
  named: NamedPlayer,
  party: readonly Player[],
  selected: string | undefined,
  commandsWaiting = 0,
): NamedPlayer {
  const chosen = followPlayer(named.chosen, party);
  const expected = named.expected.map((player) => followPlayer(player, party));
  const likely = followPlayer(named.likely, party);
  if (selected === undefined) return { ...named, chosen, expected, likely };
  if (!selected) return { ...named, chosen, expected: [], likely: NOBODY };

  const found = choosePlayer(selected, party);
  const settled = { expected: [found], likely: NOBODY };
  if (presentValue(chosen) === selected) return { chosen, pick: 'made', ...settled };
  const isFirst = !expected.length;
  // A player of the last visit was chosen in no party that this page has seen. He gives way to whom the game selects.
  const isExpected = isFirst
    ? named.chosen.party.length > 0
    : expected.some(({ value, away }) => away || value === selected);
  // The user's own pick stands against the game's until the game has made it.
  if (isExpected || named.pick !== 'made') return { ...named, chosen, ...settled };
  const isSteady = !commandsWaiting && likely.value === selected;
  if (isFirst || isSteady) return { chosen: found, pick: 'made', ...settled };
  return { ...named, chosen, expected, likely: commandsWaiting ? NOBODY : found };
}
