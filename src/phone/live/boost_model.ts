import type { ActionId, GameParameters, Payload } from '../../bridges/game_contract';
import { capOfTrack, USUAL_CAPS } from '../../bridges/level_caps';
import { leadingInt } from '../../shared/text';

/** Reads what a field of the page holds, by the field's id; of a number field, the plain number. */
type ReadField = (id: string) => string;

const roomPayload = (field: ReadField): Payload => ({
  backpack_size: Number(field('boostBackpack')),
  bank_size: Number(field('boostBank')),
});

/** What the Boost screen's commands take from its fields. */
export const BOOST_PAYLOADS: Partial<Record<ActionId, (field: ReadField) => Payload>> = {
  give_currency: (field) => ({
    currency_kind: field('boostCurrency') || 'cash',
    amount: Number(field('boostAmount')),
  }),
  set_level: (field) => ({
    xp_track: field('boostXpTrack') || 'player',
    level: Number(field('boostLevel')),
  }),
  set_backpack_bank_selected: roomPayload,
  set_backpack_bank_all: roomPayload,
  cxp_toggle: (field) => ({ multiplier: Number(field('cxpMultiplier')) }),
};

/** The highest level that the game allows on an XP track. */
export function levelCap(track: string, parameters: GameParameters): number {
  const cap = capOfTrack(track);
  const reported = leadingInt(parameters[cap]);
  return reported > 0 ? reported : USUAL_CAPS[cap];
}
