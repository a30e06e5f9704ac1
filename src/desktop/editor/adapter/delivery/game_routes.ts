import { gaveUpWaiting } from '../../../../bridges/game_contract';
import { noSuchService } from '../../../../shared/addresses';
import { NotSent } from '../../../../shared/outcome';
import { type Player, playerValue, resolveTargetValue } from '../../../../shared/players';
import { textOf } from '../../../../shared/text';
import type { Notice } from './serial_choice';

// The three routes by which the PC that serves the editor reaches the running game.

const TIME_LIMIT_MS = 60_000;
const QUEUED = 'Delivery was queued but has not finished yet. Watch the in-game log/status.';

interface Progress {
  last_error?: string;
  last_message?: string;
  message?: string;
}

interface PartyStatus {
  players?: Player[];
  selected_player?: string | null;
  selected_player_index?: Player['index'];
  serial_delivery?: Progress;
}

interface RouteReply {
  /** Both the reply and its HTTP status say so. */
  ok: boolean;
  message?: string;
  data?: { message?: string };
  status?: PartyStatus;
  serial_delivery?: Progress;
  queued?: boolean;
}

/**
 * Reads a route, or posts to it. Rejects when no reply comes, or one that is no JSON; with `NotSent` when there is
 * no such route, so that nothing came of the order.
 */
export async function askGame(route: 'status' | 'target' | 'deliver', order?: object): Promise<RouteReply> {
  const post = {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(order),
  };
  const address = `/qelt/${route}`;
  const response = await fetch(address, {
    ...(order && post),
    signal: AbortSignal.timeout(TIME_LIMIT_MS),
  });
  const reply: Partial<RouteReply> = Object(
    await response.json().catch(() => {
      throw response.ok ? new Error(noSuchService(address)) : new NotSent(noSuchService(address));
    }),
  );
  if (gaveUpWaiting(response.status)) throw new Error(reply.message);
  return { ...reply, ok: response.ok && reply.ok === true };
}

/** What a reply says of a delivery. One that still waits, or whose last word is an error, is no success. */
export function deliveryNotice({ ok, message, data, status, serial_delivery, queued }: RouteReply): Notice {
  const { last_error, last_message, message: progress } = serial_delivery ?? status?.serial_delivery ?? {};
  const said = message || data?.message || last_error || last_message || progress || (queued && QUEUED);
  const text = said || (ok ? 'Delivery requested.' : 'Delivery failed.');
  return { text, ok: ok && !queued && text !== last_error };
}

/** How these routes address a player: "2 | Ana". */
export function targetValue({ index, name }: Player): string {
  return (textOf(index) ? `${index} | ${name ?? ''}` : (name ?? '')).trim();
}

export function playerEntry({ index, name }: Player): string {
  return textOf(index) ? `Player ${index}: ${name || 'Unknown'}` : name || 'Unknown player';
}

export function targetLabelFromValue(value: string): string {
  const bar = value.indexOf('|');
  if (bar < 0) return value || 'No target selected';
  return `Player ${value.slice(0, bar).trim()}: ${value.slice(bar + 1).trim()}`;
}

/** A player whom the user has picked, and the party of which. */
export interface PickedTarget {
  readonly target: string;
  readonly party: readonly Player[];
}

/**
 * The players of a status and its target: the player whom the user has picked, wherever he sits by now, if he is there.
 * Without such a choice it is the game's selected player, else the only one there is.
 */
export function partyOf(
  status: PartyStatus = {},
  picked?: PickedTarget,
): { players: Player[]; selectedTarget: string } {
  const { selected_player: name, selected_player_index: index } = status;
  const players = Array.isArray(status.players) ? status.players : [];
  if (picked) {
    const meant = resolveTargetValue(picked.target.replace(' | ', '|'), players, picked.party);
    const player = players.find((each) => meant && playerValue(each) === meant);
    return { players, selectedTarget: player ? targetValue(player) : '' };
  }
  if (name && textOf(index)) return { players, selectedTarget: targetValue({ index, name }) };
  return { players, selectedTarget: players.length === 1 ? targetValue(players[0]!) : '' };
}
