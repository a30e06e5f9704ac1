import { CAPS, CURRENCIES, maxSdus, type Player } from '../players';
import {
  type Action,
  addressed,
  type ByAction,
  done,
  each,
  type Family,
  names,
  type Payload,
  playersOf,
  Refusal,
  selectedPlayer,
  text,
  whole,
} from './table';

type Boost = [what: string, boost: (player: Player) => void];

const MAXIMUM: ByAction<Boost> = {
  max_currency: ['cash', (player) => (player.currencies.Cash = CAPS.money)],
  max_eridium: ['eridium', (player) => (player.currencies.eridium = CAPS.money)],
  max_player_level: ['level', (player) => (player.level = CAPS.level)],
  max_spec_level: ['specialization', (player) => (player.specialization = CAPS.specialization)],
  max_sdu: ['storage deck upgrades', maxSdus],
};

const GIFTS: ByAction<Boost> = {
  devperk_0: ['experience', (player) => (player.level = Math.min(CAPS.level, player.level + 1))],
  devperk_1: ['1,000,000 cash', (player) => earn(player, 'Cash', 1_000_000)],
  devperk_2: ['100,000 eridium', (player) => earn(player, 'eridium', 100_000)],
};

const LOOKS: Boost = ['all customs and hovers', ({ unlocks }) => (unlocks.customs = true)];

function earn({ currencies }: Player, currency: string, amount: number): void {
  currencies[currency] = Math.min(CAPS.money, (currencies[currency] ?? 0) + amount);
}

const maximum =
  ([what, boost]: Boost): Action =>
  (game, payload) => {
    const player = addressed(game, payload);
    boost(player);
    return done(`${player.name} has the maximum ${what}.`);
  };

const gift =
  ([what, boost]: Boost, whom: typeof addressed = selectedPlayer): Action =>
  (game, payload) => {
    const player = whom(game, payload);
    boost(player);
    return done(`${player.name} received ${what}.`);
  };

function resize(players: readonly Player[], payload: Payload): number {
  const backpackSize = whole(payload.backpack_size, 1, 999_999, 999);
  const bankSize = whole(payload.bank_size, 1, 999_999, 1500);
  const changed = players.filter((p) => p.backpackSize !== backpackSize || p.bankSize !== bankSize);
  for (const player of changed) Object.assign(player, { backpackSize, bankSize });
  return changed.length;
}

/** Levels, money and room of the players. */
export const boosts: Family = {
  menu: {
    max_all: 'Max All',
    max_currency: 'Max Cash',
    max_eridium: 'Max Eridium',
    max_player_level: 'Max Level',
    max_spec_level: 'Max Specialization',
    max_sdu: 'Max SDU',
    give_currency: 'Give Currency',
    set_level: 'Set Level',
    set_backpack_bank_selected: 'Set Backpack & Bank',
    set_backpack_bank_all: 'Backpack & Bank for All',
    devperk_0: 'Give Experience',
    devperk_1: 'Give 1M Cash',
    devperk_2: 'Give 100k Eridium',
  },
  actions: {
    ...each(MAXIMUM, maximum),
    ...each(GIFTS, gift),
    devperk_4: gift(LOOKS, addressed),
    async max_all(game, payload) {
      const indices = payload.party_indices;
      const players = Array.isArray(indices)
        ? game.party.filter((player) => indices.includes(player.index))
        : [addressed(game, payload)];
      if (!players.length) throw new Refusal('None of these players is in the party.');
      await game.clock.wait(500 + 1000 * players.length);
      for (const player of players) for (const [, boost] of Object.values(MAXIMUM)) boost(player);
      return done(`Everything is at its maximum for ${names(players)}.`, {
        ok_count: players.length,
        fail_count: Array.isArray(indices) ? indices.length - players.length : 0,
      });
    },
    give_currency(game, payload) {
      const player = addressed(game, payload);
      const kind = text(payload.currency_kind);
      if (!Object.hasOwn(CURRENCIES, kind)) throw new Refusal(`Unknown currency: ${kind}.`);
      const amount = whole(payload.amount, 0, CAPS.money);
      earn(player, CURRENCIES[kind as keyof typeof CURRENCIES], amount);
      return done(`${player.name} received ${amount.toLocaleString('en')} ${kind}.`);
    },
    set_level(game, payload) {
      const player = addressed(game, payload);
      const track = text(payload.xp_track) || 'player';
      const card = Number(/^vaultcard_xp_([1-5])$/.exec(track)?.[1]);
      if (card) {
        const known = player.vaultCards.find((entry) => entry.card === card);
        if (!known?.active) throw new Refusal(`Activate vault card ${card} in the game first.`);
        known.rank = whole(payload.level, 0, CAPS.cardRank);
        return done(`${player.name}: vault card ${card} is at rank ${known.rank}.`);
      }
      if (track === 'specialization') player.specialization = whole(payload.level, 0, CAPS.specialization);
      else if (track === 'player') player.level = whole(payload.level, 1, CAPS.level);
      else throw new Refusal(`Unknown XP track: ${track}.`);
      const level = track === 'player' ? player.level : player.specialization;
      return done(`${player.name}: ${track} level ${level}.`);
    },
    set_backpack_bank_selected(game, payload) {
      const player = addressed(game, payload);
      resize([player], payload);
      return done(`${player.name}: backpack ${player.backpackSize}, bank ${player.bankSize}.`);
    },
    set_backpack_bank_all(game, payload) {
      const players = playersOf(game, 'all');
      resize(players, payload);
      return done(`Backpack and bank sizes are set for ${names(players)}.`);
    },
    auto_inventory_sizes(game, payload) {
      if (payload.enabled === false) return done('Automatic sizes are off.', { applied: 0 });
      const applied = resize(game.party, payload);
      return done(applied ? `Sizes set for ${applied} players.` : 'All sizes are already set.', { applied });
    },
  },
};
