import { lowerText, textOf } from './text';

/** A player of the party as the game reports it. Slots count from 0. */
export interface Player {
  index?: number | string | null;
  name?: string | null;
}

/**
 * The text that addresses a player everywhere: "2|Ana", "2" without a name, "Ana" without an index.
 * Two players may have the same name, so the value always carries the index when there is one.
 */
export function playerValue({ index, name }: Player): string {
  if (!hasIndex(index)) return name ?? '';
  return name ? `${index}|${name}` : String(index);
}

/** What lists show for a player: "2 | Ana". */
export function playerLabel({ index, name }: Player): string {
  const shown = name || 'Unknown player';
  return hasIndex(index) ? `${index} | ${shown}` : shown;
}

const hasIndex = (index: Player['index']) => index !== null && index !== undefined && index !== '';

/** The name in a player value; empty for a bare index. */
export function targetName(value: unknown): string {
  const text = textOf(value);
  const bar = text.indexOf('|');
  if (bar >= 0) return text.slice(bar + 1).trim();
  return /^\d+$/.test(text) ? '' : text;
}

/**
 * The present value of the player whom a stored value means, or the empty text. `before` is the party for which the
 * value was stored, as far as it is known. A name leads to another slot only while one player bears it, then and now:
 * with namesakes around, nobody can tell who moved and who left, and what is meant for one must not reach the other.
 * A bare number is a slot, unless it is somebody's name.
 */
export function resolveTargetValue(
  value: unknown,
  players: readonly Player[],
  before: readonly Player[] = players,
): string {
  const text = textOf(value);
  if (!text) return '';
  const key = lowerText(text.includes('|') ? targetName(text) : text);
  const named = (party: readonly Player[]) =>
    party.filter(({ name }) => key !== '' && lowerText(name) === key).map(playerValue);
  const [earlier, present] = [named(before), named(players)];
  if (earlier.length <= 1 && present.length === 1) return present[0]!;
  const moved = earlier.some((other) => !present.includes(other));
  if (!moved && players.some((player) => playerValue(player) === text)) return text;
  const inSlot = players.find(({ index }) => /^\d+$/.test(text) && textOf(index) === text);
  return inSlot ? playerValue(inSlot) : '';
}
