import { make, maybeById } from '../../shared/dom/elements';
import { setText } from '../../shared/dom/status_text';
import type { GameStatus, PlayerReadback } from '../shell/game_status';
import { state } from '../shell/state';
import { selectedTargetFromStatus } from '../shell/targets';

/** A reading of the named player is shown while it is younger than this. */
const FRESH = 10_000;

/** Whether the game's reading tells of the player who is named now. */
export function isCurrentReading(status: GameStatus, pending: string, now: number): boolean {
  const reading = status.player_readback;
  return Boolean(
    reading?.available &&
      reading.name === status.selected_player &&
      (!pending || pending === selectedTargetFromStatus(status)) &&
      typeof reading.sampled_at === 'number' &&
      Math.abs(now - reading.sampled_at * 1000) < FRESH,
  );
}

/** Shows the live stats of the named player; without a status it waits for some. */
export function renderPlayerReadback(status: GameStatus = {}): void {
  const current = isCurrentReading(status, state.pendingTargetValue, Date.now());
  const reading = current ? status.player_readback! : undefined;
  const name = maybeById('playerReadbackName');
  name?.toggleAttribute('data-i18n-skip', current);
  setText(name, reading ? `Live stats · ${reading.name}` : 'Live player stats');
  setText(
    maybeById('playerReadbackStatus'),
    reading
      ? `Read from game · ${new Date(reading.sampled_at! * 1000).toLocaleTimeString()}`
      : 'Waiting for a current reading from the selected player.',
  );
  const terms = reading ? valuesOf(reading) : [];
  maybeById('playerReadbackValues')?.replaceChildren(
    ...terms.map(([term, amount]) =>
      make('div', {}, make('dt', { text: term }), make('dd', { text: shown(amount) })),
    ),
  );
  const cards = reading ? [1, 2, 3, 4, 5].map((card) => cardLine(reading, card)) : [];
  maybeById('playerReadbackCards')?.replaceChildren(...cards.map((text) => make('div', { text })));
}

function valuesOf({ level, specialization, currencies = {} }: PlayerReadback): [string, unknown][] {
  return [
    ['Level', level],
    ['Specialization', specialization],
    ['Cash', currencies.Cash],
    ['Eridium', currencies.eridium],
    ...[1, 2, 3, 4, 5].map((card): [string, unknown] => [
      `Vault card ${card} keys`,
      currencies[`VaultCard0${card}_Tokens`],
    ]),
  ];
}

function cardLine({ vault_cards: cards = [] }: PlayerReadback, number: number): string {
  const entry = cards.find(({ card }) => card === number);
  return `Card ${number}: ${shown(entry?.rank)}${entry ? (entry.active ? ' · Active' : ' · Inactive') : ''}`;
}

const shown = (amount: unknown) => (typeof amount === 'number' ? amount.toLocaleString() : 'Unavailable');
