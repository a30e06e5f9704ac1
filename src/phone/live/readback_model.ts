import type { GameStatus } from '../../bridges/game_contract';
import { numberText } from '../../i18n/number_text';

type Texts = [label: string, value: string][];

/** The selected player's values as the card shows them. */
interface Readback {
  name: string;
  sampledAt: Date;
  values: Texts;
  cards: string[];
}

const CARDS = [1, 2, 3, 4, 5];

const record = (value: unknown) => (value ?? {}) as Record<string, unknown>;
const amount = (value: unknown) =>
  typeof value === 'number' && Number.isFinite(value) ? numberText(value) : 'Unavailable';

/**
 * The game's reading of the player whom the phone addresses; nothing while the game still reads
 * another player.
 */
export function readbackOf(target: string, status: GameStatus): Readback | undefined {
  const { available, name, sampled_at, ...reading } = record(status.player_readback);
  const ofTarget = name === status.selected_player && target === `${status.selected_player_index}|${name}`;
  if (!available || !ofTarget) return undefined;
  const currencies = record(reading.currencies);
  return {
    name: String(name),
    sampledAt: new Date(Number(sampled_at) * 1000),
    values: [
      ['Level', amount(reading.level)],
      ['Specialization', amount(reading.specialization)],
      ['Cash', amount(currencies.Cash)],
      ['Eridium', amount(currencies.eridium)],
      ...CARDS.map((card): Texts[number] => [
        `Vault card ${card} keys`,
        amount(currencies[`VaultCard0${card}_Tokens`]),
      ]),
    ],
    cards: CARDS.map((card) => cardText(card, reading.vault_cards)),
  };
}

function cardText(card: number, cards: unknown): string {
  const entry = (Array.isArray(cards) ? cards.map(record) : []).find((each) => each.card === card);
  const rank = Number.isFinite(entry?.rank)
    ? `Card ${card}: ${amount(entry?.rank)}`
    : `Card ${card}: Unavailable`;
  return entry ? [rank, entry.active ? 'Active' : 'Inactive'].join(' · ') : rank;
}
