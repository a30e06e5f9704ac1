import { fieldsOf, listOf } from '../shared/loose_data';
import type { PlayerReadback } from './game_contract';

const CARDS = [1, 2, 3, 4, 5];

/** How the page writes a number. */
type NumberText = (number: number) => string;

const amount = (value: unknown, numberText: NumberText) =>
  typeof value === 'number' && Number.isFinite(value) ? numberText(value) : 'Unavailable';

/** A player's values under their labels. Without a reading the labels stand alone, and nothing below them moves. */
export function valuesOf(
  reading: PlayerReadback | undefined,
  numberText: NumberText,
): [label: string, value: string][] {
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
  return values.map(([label, value]) => [label, reading ? amount(value, numberText) : '']);
}

/** How far a player has brought each vault card. */
export const cardTexts = (reading: PlayerReadback | undefined, numberText: NumberText) =>
  CARDS.map((card) => {
    const entry = listOf(reading?.vault_cards)
      .map(fieldsOf)
      .find((each) => each.card === card);
    if (!entry) return `Card ${card}: Unavailable`;
    return [`Card ${card}: ${amount(entry.rank, numberText)}`, entry.active ? 'Active' : 'Inactive'].join(
      ' · ',
    );
  });
