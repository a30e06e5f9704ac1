import type { Game } from '../game';
import type { Position } from '../players';
import {
  type Action,
  done,
  type Family,
  hostPlayer,
  type Payload,
  playersOf,
  remembered,
  whole,
} from './table';

/** The game measures in centimetres. */
const METRE = 100;
const OFF_THE_MAP = { x: 0, y: 0, z: -1_000_000 };

const groundOf = remembered(() => ({ items: undefined as Position[] | undefined }));

/** Where each item on the ground lies. At first they trail away from the host, one every 25 metres. */
export function groundLoot(game: Game): Position[] {
  const { x = 0, y = 0, z = 0 } = game.host?.position ?? {};
  const ground = groundOf(game);
  ground.items ??= Array.from({ length: 24 }, (_, at) => ({ x, y: y + (at + 1) * 25 * METRE, z }));
  return ground.items;
}

/** Puts items on the ground. */
export function dropLoot(game: Game, place: Position, count: number): void {
  groundLoot(game).push(...Array.from({ length: count }, () => ({ ...place })));
}

const distance = (a: Position, b: Position) => Math.hypot(a.x - b.x, a.y - b.y, a.z - b.z);

function lootInReach(game: Game, payload: Payload): Position[] {
  const players = playersOf(game, payload.loot_scope, payload);
  const radius = payload.loot_unlimited === true ? 0 : whole(payload.loot_radius_m, 0, 500) * METRE;
  return groundLoot(game).filter(
    (item) => !radius || players.some(({ position }) => distance(item, position) <= radius),
  );
}

const moveLoot =
  (placeOf: (game: Game) => Position, outcome: string): Action =>
  (game, payload) => {
    const items = lootInReach(game, payload);
    for (const item of items) Object.assign(item, placeOf(game));
    return done(`${items.length} item(s) ${outcome}.`);
  };

/** Gathering and clearing what lies on the ground. */
export const groundLootActions: Family = {
  menu: {
    movement_pull_ground_loot: 'Pull Loot Here',
    movement_hide_ground_loot: 'Hide Ground Loot',
    movement_delete_ground_items: 'Delete Ground Items',
  },
  actions: {
    movement_pull_ground_loot: moveLoot((game) => hostPlayer(game).position, 'were pulled to your feet'),
    movement_hide_ground_loot: moveLoot(() => OFF_THE_MAP, 'are hidden'),
    movement_delete_ground_items(game, payload) {
      const items = lootInReach(game, payload);
      groundOf(game).items = groundLoot(game).filter((item) => !items.includes(item));
      return done(`${items.length} item(s) were deleted.`);
    },
  },
};
