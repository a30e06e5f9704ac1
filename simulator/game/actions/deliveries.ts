import type { SerialDelivery } from '../../../src/bridges/game_contract';
import { updateSerialLevel } from '../../../src/desktop/editor/serial/level';
import type { Game } from '../game';
import { serialsOfDelivery } from '../items';
import { Job } from '../jobs';
import { CAPS, type Player } from '../players';
import {
  type Action,
  addressed,
  checkBulkLoot,
  done,
  type Family,
  names,
  onOff,
  type Payload,
  playersOf,
  Refusal,
  remembered,
  text,
  whole,
} from './table';

interface Delivery {
  job: Job;
  players: Player[];
  serials: string[];
}

/** Items that the game hands over at once; then it pauses. */
const BATCH = 16;
const PAUSE = 900;

const stateOf = remembered(() => ({
  deliveries: [] as Delivery[],
  /** Who gets every repeated drop. */
  locked: undefined as Player | undefined,
}));

function deliver(game: Game, players: Player[], serials: string[]): void {
  const { deliveries } = stateOf(game);
  const handOver = (batch: number) => {
    const items = serials.slice(batch * BATCH, (batch + 1) * BATCH).map((serial) => ({ serial }));
    for (const player of players) player.backpack.push(...items);
  };
  const job = new Job(game.clock, Math.ceil(serials.length / BATCH), PAUSE, handOver, deliveries.at(-1)?.job);
  deliveries.push({ job, players, serials });
}

/** Whatever is still on its way is handed over before anybody looks into a backpack. */
export function finishDeliveries(game: Game): void {
  for (const { job } of stateOf(game).deliveries) job.finish();
}

const give =
  (scope: string): Action =>
  (game, payload) => {
    const players = playersOf(game, scope, payload);
    const serials = serialsOf(payload);
    checkBulkLoot(game, serials.length, payload);
    deliver(game, players, serials);
    return done(`${serials.length} item(s) on their way to ${names(players)}.`);
  };

function serialsOf(payload: Payload): string[] {
  let serials: string[];
  try {
    serials = serialsOfDelivery(text(payload.serial_text));
  } catch (error) {
    throw new Refusal(`Serial resolve failed: ${(error as Error).message}.`);
  }
  if (!serials.length) throw new Refusal('There is no serial to deliver.');
  if (payload.serial_override_level !== true) return serials;
  const level = whole(payload.serial_level, 1, CAPS.itemLevel, CAPS.itemLevel);
  return serials.map((serial) => updateSerialLevel(serial, level));
}

function progress({ job, players, serials }: Delivery): SerialDelivery {
  const total = serials.length;
  const submitted = Math.min(total, job.done * BATCH);
  const message = job.active
    ? `Sending items to ${names(players)}.`
    : `${total} item(s) delivered to ${names(players)}.`;
  return {
    active: job.active,
    complete: !job.active,
    method: 'direct',
    stage: job.active ? 'sending' : 'done',
    message,
    percent: Math.round((100 * submitted) / total),
    current: submitted,
    total,
    current_chunk: Math.min(job.total, job.done + 1),
    total_chunks: job.total,
    current_chunk_serials: Math.min(BATCH, total - submitted) || BATCH,
    total_serials: total,
    target_label: names(players),
    next_delay_seconds: job.active ? PAUSE / 1000 : 0,
    players: players.map(({ name }) => ({ name, total, submitted, done: !job.active })),
  };
}

function lockReport(game: Game) {
  const { locked } = stateOf(game);
  const { name = '', index = null } = locked ?? {};
  return { drop_player_lock: { enabled: locked !== undefined, name, index } };
}

/** Items by serial, which arrive in the backpacks batch by batch. */
export const deliveries: Family = {
  menu: {
    give_serial_local: 'Give Items to Me',
    give_serial_selected: 'Give Items to Named Player',
    give_serial_all: 'Give Items to All',
    give_serial_nonhost: 'Give Items to Others',
    repeat_last_drop: 'Repeat Last Drop',
  },
  actions: {
    give_serial_local: give('local'),
    give_serial_selected: give('selected'),
    give_serial_all: give('all'),
    give_serial_nonhost: give('nonhost'),
    repeat_last_drop(game, payload) {
      const drop = game.lastDrop;
      if (!drop) throw new Refusal('Nothing was dropped yet.');
      const { locked } = stateOf(game);
      const target = locked ? `${locked.index}|${locked.name}` : payload.target_player;
      return game.act(drop.action, {
        ...drop.payload,
        ...(target !== undefined && { target_player: target }),
      });
    },
    set_drop_player_lock(game, payload) {
      const enabled = payload.enabled === true;
      stateOf(game).locked = enabled ? addressed(game, payload) : undefined;
      return done(`Drop player lock ${onOff(enabled)}.`, lockReport(game));
    },
  },
  status(game) {
    const state = stateOf(game);
    for (const { job } of state.deliveries) job.settle();
    state.deliveries = state.deliveries.filter(({ job }) => job.reported);
    const shown = state.deliveries.find(({ job }) => job.active) ?? state.deliveries.at(-1);
    return { serial_delivery: shown ? progress(shown) : {}, ...lockReport(game) };
  },
};
