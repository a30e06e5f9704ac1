import type { BoostScope, SpawnAnchor } from '../../bridges/game_contract';
import { type Player, playerLabel, playerValue } from '../../shared/players';
import { textOf } from '../../shared/text';

/** Whom the party and chaos actions reach. */
export type PartyScope = Exclude<BoostScope, 'local'>;

const LABELS: Record<BoostScope, string> = {
  local: 'Local',
  all: 'All players',
  nonhost: 'Other players',
  selected: 'Named player',
};

export const scopeLabel = (scope: BoostScope) => LABELS[scope];

export function boostScopeFrom(value: unknown): BoostScope {
  const scope = textOf(value).toLowerCase();
  return scope === 'all' || scope === 'nonhost' || scope === 'selected' ? scope : 'local';
}

export function partyScopeFrom(value: unknown): PartyScope {
  const scope = textOf(value).toLowerCase();
  return scope === 'all' || scope === 'nonhost' ? scope : 'selected';
}

/** The key `label` tells `npm run untranslated` that even a lone lower-case word is a text of the page. */
const ANCHORS: Record<SpawnAnchor, { label: string }> = {
  local: { label: 'me' },
  selected: { label: 'named player' },
  party: { label: 'other party member' },
  npc_nearest: { label: 'nearest NPC' },
};

export const spawnAnchorLabel = (anchor: SpawnAnchor) => ANCHORS[anchor].label;

export function spawnAnchorFrom(value: unknown): SpawnAnchor {
  const anchor = textOf(value);
  return Object.hasOwn(ANCHORS, anchor) ? (anchor as SpawnAnchor) : 'local';
}

/** The party as scopes see it. */
export interface Party {
  players: readonly Player[];
  /** The host's slot; null when the game does not say. */
  host: number | null;
  /** The named player's value. */
  named: string;
}

/** A slot number, or null for a missing one: that is never slot 0. */
export function slotOf(index: unknown): number | null {
  const text = textOf(index);
  const slot = text === '' ? Number.NaN : Number(text);
  return Number.isInteger(slot) && slot >= 0 ? slot : null;
}

/** The host, or the first player when the game does not say who hosts. */
export function hostPlayerFromList({ players, host }: Party): Player | undefined {
  const known = host === null ? undefined : players.find(({ index }) => slotOf(index) === host);
  return known ?? players[0];
}

/** The players whom a scope reaches, in party order. */
export function playersOfScope(scope: BoostScope, party: Party): Player[] {
  const { players, host, named } = party;
  switch (scope) {
    case 'local': {
      const player = hostPlayerFromList(party);
      return player ? [player] : [];
    }
    case 'all':
      return [...players];
    case 'nonhost':
      if (host === null) return players.slice(1);
      // A player without a slot may be the host.
      return players.filter(({ index }) => slotOf(index) !== null && slotOf(index) !== host);
    case 'selected':
      return players.filter((player) => named !== '' && playerValue(player) === named);
  }
}

/** How a player value reads: its label when the player is in the party. */
export function labelOf(value: string, players: readonly Player[]): string {
  const player = players.find((candidate) => playerValue(candidate) === value);
  return player ? playerLabel(player) : value || 'none';
}
