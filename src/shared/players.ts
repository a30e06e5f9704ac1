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

/** The index in a player value as text; empty for a bare name. */
export function targetIndex(value: unknown): string {
  const [index = ''] = textOf(value).split('|', 1);
  return /^\d+$/.test(index.trim()) ? index.trim() : '';
}

/**
 * The present value of the player that a stored value means, or the empty text.
 * The exact value comes first, so that of two players with one name the right one is found;
 * then the name, which follows a player to another slot; a bare number is a slot.
 */
export function resolveTarget(
  value: unknown,
  players: readonly Player[],
  { ignoreCase = false }: { ignoreCase?: boolean } = {},
): string {
  const text = textOf(value);
  if (!text) return '';
  const exact = players.find((player) => playerValue(player) === text);
  if (exact) return text;
  const nameKey = (name: unknown) => (ignoreCase ? lowerText(name) : String(name ?? ''));
  const name = text.includes('|') ? targetName(text) : text;
  const found =
    players.find((player) => name !== '' && nameKey(player.name) === nameKey(name)) ??
    players.find((player) => /^\d+$/.test(text) && String(player.index ?? '') === text);
  return found ? playerValue(found) : '';
}

/**
 * Where a player of an earlier party is now; empty when the player has left.
 * A name leads to another slot only while one player bears it: with namesakes around, nobody can tell
 * who moved and who left, and what is meant for one must not reach the other.
 */
export function followPlayer(target: string, before: readonly Player[], now: readonly Player[]): string {
  const name = targetName(target);
  const named = (players: readonly Player[]) =>
    players.filter((player) => name !== '' && player.name === name).map(playerValue);
  const [earlier, present] = [named(before), named(now)];
  if (earlier.length <= 1 && present.length === 1) return present[0]!;
  const unmoved = earlier.every((value) => present.includes(value));
  return unmoved && now.some((player) => playerValue(player) === target) ? target : '';
}
