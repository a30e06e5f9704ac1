/*
 * Assembles the status record from the game's current state. A base record comes first, then each
 * action family merges in its own fields, and a fault can finally swell the result. Nothing here
 * updates the party, so the game settles it before calling.
 */
import type { GameStatus } from '../../src/bridges/game_contract';
import type { Family } from './actions/table';
import type { Game } from './game';
import { CAPS } from './players';

/** The game-side mod that this game runs. */
export const MOD_VERSION = '1.4.0';

/** The record that the pages read every few seconds. */
export function gameStatus(game: Game, families: readonly Family[]): GameStatus {
  const { party, selected, host, faults } = game;
  const oldMod = faults.active.has('game.old-mod');
  // Without a selected player the name is empty, the index null and the readback undefined. Index
  // 0 survives the null fallback. Currencies and vault cards are the player's own objects, not
  // copies, so later changes show in a record that is kept.
  const status: GameStatus = {
    ok: true,
    started: true,
    name: 'Borderlands 4',
    snapshot_ready: !faults.active.has('game.not-ready'),
    remote_commands_supported: !faults.active.has('relay.afk-only'),
    diagnostics: {
      qelt_mod_version: oldMod ? '1.0.0' : MOD_VERSION,
      morvath_available: true,
      overlay_ui_available: true,
      gamesdk_version: '2.0.0',
      pygamesdk_version: '1.8.0',
    },
    game_parameters: {
      player_level_cap: CAPS.level,
      item_level_cap: CAPS.itemLevel,
      specialization_level_cap: CAPS.specialization,
      vault_card_level_cap: CAPS.cardRank,
    },
    players: party.map(({ index, name }) => ({ index, name })),
    host_player_index: host?.index ?? null,
    selected_player: selected?.name ?? '',
    selected_player_index: selected?.index ?? null,
    queue: game.waiting,
    player_readback: selected && {
      available: true,
      name: selected.name,
      sampled_at: Date.now() / 1000,
      level: selected.level,
      specialization: selected.specialization,
      currencies: selected.currencies,
      vault_cards: selected.vaultCards,
    },
    last_command: game.lastCommand,
    last_drop: game.lastDrop,
  };
  // On equal field names the later family wins. A family without a status adds nothing.
  for (const family of families) {
    // A mod of an older build knows less.
    if (!(oldMod && family.recent)) Object.assign(status, family.status?.(game));
  }
  const ballast = faults.active.get('game.large-status');
  // Set after the families, so it replaces any catalogue of theirs. The default size gives 20,000
  // vehicles.
  if (ballast) status.vehicle_catalog = manyVehicles(Number(ballast.value ?? 2_000_000));
  return status;
}

/** So many vehicles that their list takes about so many bytes. */
function manyVehicles(bytes: number): GameStatus['vehicle_catalog'] {
  // Reckons 100 bytes a vehicle and rounds up: 250 bytes give 3.
  return Array.from({ length: Math.ceil(bytes / 100) }, (_, at) => ({
    id: `Vehicle_${String(at).padStart(6, '0')}`,
    label: `Scrap runner ${at}`,
    category: 'Generated',
    unlock: '',
    verified: false,
    unreleased: true,
  }));
}
