import type { Faults } from '../faults';
import { type Item, startingItems } from './items';

/** The most that the game lets a player have. */
export const CAPS = {
  level: 70,
  itemLevel: 70,
  specialization: 701,
  cardRank: 9999,
  money: 2_147_483_647,
  mayhem: 20,
  uvhm: 7,
};

/** What lies in a player's purse: the names the game gives it, by those that commands use. */
export const CURRENCIES = {
  cash: 'Cash',
  eridium: 'eridium',
  vaultcard1: 'VaultCard01_Tokens',
  vaultcard2: 'VaultCard02_Tokens',
  vaultcard3: 'VaultCard03_Tokens',
  vaultcard4: 'VaultCard04_Tokens',
  vaultcard5: 'VaultCard05_Tokens',
} as const;

export interface Position {
  x: number;
  y: number;
  z: number;
}

export interface Player {
  /** The slot in the party, from 0; -1 outside it. */
  index: number;
  name: string;
  /** False after leaving the party; the belongings stay with the player. */
  present: boolean;
  level: number;
  specialization: number;
  currencies: Record<string, number>;
  vaultCards: { card: number; rank: number; active: boolean }[];
  backpackSize: number;
  bankSize: number;
  /** The highest ranks of the two difficulties, the looks, and the ids of the completed challenges. */
  unlocks: { mayhem: number; uvhm: number; customs: boolean; challenges: Set<string> };
  /** By equipment slot; a slot can be empty. */
  equipped: (Item | undefined)[];
  /** In the order they were picked up. */
  backpack: Item[];
  position: Position;
}

const PARTY: [name: string, level: number][] = [
  ['Nova', 50],
  ['Ana', 34],
  ['Zoë K', 12],
  ['Rook', 70],
];

/** The host and three guests, as they join. */
export function fullParty(): Player[] {
  return PARTY.map(([name, level], index) => ({
    index,
    name,
    present: true,
    level,
    specialization: level * 2,
    currencies: Object.fromEntries(
      Object.values(CURRENCIES).map((currency, i) => [currency, i < 2 ? level * 1250 : i]),
    ),
    vaultCards: [1, 2, 3, 4].map((card) => ({ card, rank: card * index, active: card === 1 })),
    backpackSize: 60,
    bankSize: 250,
    unlocks: { mayhem: 0, uvhm: 0, customs: false, challenges: new Set() },
    ...startingItems(index, level),
    position: { x: 1200 + index * 150, y: -800, z: 96 },
  }));
}

/** Gives the room that all storage deck upgrades bring. Who has more keeps it. */
export function maxSdus(player: Player): void {
  player.backpackSize = Math.max(player.backpackSize, 80);
  player.bankSize = Math.max(player.bankSize, 500);
}

/** Unlocks a difficulty up to a rank. A higher one stays. */
export function unlockRank({ unlocks }: Player, difficulty: 'mayhem' | 'uvhm', rank: number): void {
  unlocks[difficulty] = Math.max(unlocks[difficulty], rank);
}

/**
 * Gives those who are there their seats, in their order, or as the faults of the party want it. Whoever sits behind a
 * gap moves up.
 */
export function seatParty(players: readonly Player[], there: readonly Player[], faults: Faults): void {
  const active = (name: string) => faults.active.get(`party.${name}`);
  const left = active('left');
  const isAway = (player: Player) =>
    active('empty') ||
    (active('alone') && player !== players[0]) ||
    (left && player === players[Number(left.value ?? 1)]);
  const order = active('swapped') ? [0, 1, 3, 2] : [0, 1, 2, 3];
  const seated = order.flatMap((seat) => there[seat] ?? []).filter((player) => !isAway(player));
  for (const [at, player] of players.entries()) {
    player.index = seated.indexOf(player);
    player.present = player.index >= 0;
    player.name = PARTY[active('namesakes') && at === 2 ? 1 : at]![0];
  }
}
