import { addressed, done, type Family, Refusal } from './table';

/** Who plays, and whom the game's commands address. */
export const party: Family = {
  menu: { refresh_players: 'Refresh Players' },
  actions: {
    set_target_player(game, payload) {
      const player = game.find(payload.target_player);
      if (!player) throw new Refusal('That player is not in the party.');
      game.selected = player;
      return done(`Named player: ${player.name}`, {
        selected_player: player.name,
        selected_player_index: player.index,
      });
    },
    refresh_players: (game) => done(`${game.party.length} players in the party.`),
    kick_player(game, payload) {
      const player = addressed(game, payload);
      if (player === game.host) throw new Refusal('The host can’t be kicked.');
      game.seat(player, false);
      return done(`${player.name} was removed from the party.`);
    },
  },
};
