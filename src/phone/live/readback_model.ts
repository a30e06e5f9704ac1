import type { GameStatus, PlayerReadback } from '../../bridges/game_contract';
import { numberText } from '../../i18n/number_text';
import { fieldsOf, listOf } from '../../shared/loose_data';

const CARDS = [1, 2, 3, 4, 5];

const amount = (value: unknown) =>
  typeof value === 'number' && Number.isFinite(value) ? numberText(value) : 'Unavailable';

/**
 * The game's reading of the player whom the phone addresses; nothing while the game still reads
 * another player.
 */
export function readbackOf(target: string, status: GameStatus): PlayerReadback | undefined {
  const { player_readback: reading, selected_player: name, selected_player_index: index } = status;
  const isOfTarget = reading?.available && reading.name === name && target === `${index}|${name}`;
  return isOfTarget ? reading : undefined;
}

/** A player's values under their labels. Without a reading the labels stand alone, and nothing below them moves. */
export function valuesOf(reading?: PlayerReadback): [label: string, value: string][] {
  const currencies = fieldsOf(reading?.currencies);
  const values: [string, unknown][] = [
    ['Level', reading?.level],
    ['Specialization', reading?.specialization],
    ['Cash', currencies.Cash],
    ['Eridium', currencies.eridium],
    ...CARDS.map((card): [string, unknown] => [
      `Vault card ${card} keys`,
      currencies[`VaultCard0${card}_Tokens`],
    ]),
  ];
  return values.map(([label, value]) => [label, reading ? amount(value) : '']);
}

/** How far a player has brought each vault card. */
export const cardTexts = (reading?: PlayerReadback) =>
  CARDS.map((card) => {
    const entry = listOf(reading?.vault_cards)
      .map(fieldsOf)
      .find((each) => each.card === card);
    if (!entry) return `Card ${card}: Unavailable`;
    return [`Card ${card}: ${amount(entry.rank)}`, entry.active ? 'Active' : 'Inactive'].join(' · ');
  });
