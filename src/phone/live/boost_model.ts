import { clamp, leadingInt, typedInt } from '../../shared/text';
import type { GameParameters } from '../state';
import type { Payload } from './commands';

/** Reads what a field of the page holds, by the field's id. */
type ReadField = (id: string) => string;

/** What the Boost screen's commands take from its fields, by how their ids begin. */
export const BOOST_PAYLOADS: Record<string, (field: ReadField) => Payload> = {
  give_currency: (field) => ({
    currency_kind: field('boostCurrency') || 'cash',
    amount: typedInt(field('boostAmount'), 1_000_000),
  }),
  set_level: (field) => ({
    xp_track: field('boostXpTrack') || 'player',
    level: typedInt(field('boostLevel'), 70),
  }),
  set_backpack_bank_: (field) => ({
    backpack_size: typedInt(field('boostBackpack'), 999),
    bank_size: typedInt(field('boostBank'), 1500),
  }),
  cxp_toggle: (field) => ({ multiplier: typedInt(field('cxpMultiplier'), 1000) }),
};

/** The highest level that the game allows on an XP track. */
export function levelCap(track: string, parameters: GameParameters): number {
  const [reported, usual] =
    track === 'specialization'
      ? [parameters.specialization_level_cap, 701]
      : track.startsWith('vaultcard_xp_')
        ? [parameters.vault_card_level_cap, 9999]
        : [parameters.player_level_cap, 70];
  const cap = leadingInt(reported);
  return cap > 0 ? cap : usual;
}

/** A typed level as the game takes it. */
export const allowedLevel = (typed: string, cap: number) => clamp(typedInt(typed, 70), 0, cap);
