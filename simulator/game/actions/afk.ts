import { createHash, randomUUID } from 'node:crypto';
import { AFK_BOOSTS, type AfkLobbyConfig, type AfkLobbyStatus } from '../../../src/shared/game/afk_lobby';
import type { Game } from '../game';
import { codesOf, isSentAway, lootCount, serveGuest } from '../guest_boosts';
import type { Player } from '../players';
import { setHostGodMode } from './farming';
import {
  type Action,
  checkBulkLoot,
  done,
  type Family,
  type Payload,
  Refusal,
  remembered,
  text,
} from './table';

/** What the lobby calls each step, by the setting that asks for it. */
const STEPS: Record<string, string> = {
  level: 'Character level',
  spec: 'Specialization',
  sdu: 'SDUs',
  cash: 'Cash',
  eridium: 'Eridium',
  keys: 'Vault card keys',
  vault_levels: 'Vault card levels',
  challenges: 'Challenges',
  uvhm: 'UVHM',
  mayhem: 'Mayhem',
  cosmetics: 'Customs',
  loot: 'Loot',
};
/** Who drops in after the guests of the party were served. They take no seat, and leave with their gifts. */
const VISITORS = ['Guest1', 'Mira', 'Old Tom'];

/** Times of the lobby in milliseconds of game time. */
const FIRST_GUEST = 3000;
const NEXT_GUEST = 9000;
const STEP = 2000;

interface Lobby {
  config: AfkLobbyConfig;
  /** Who comes, in order; a test has the host alone. */
  guests: string[];
  /** The first of the guests: those who are in the party, and whose gifts can be seen there. */
  players: Player[];
  /** How many of the players have their gifts. */
  served: number;
  /** The lobby turned the host's God Mode on, and turns it off again. */
  protects: boolean;
  startedAt: number;
}

const stateOf = remembered(() => ({
  lobby: undefined as Lobby | undefined,
  /** Guests of lobbies that ended. */
  history: [] as NonNullable<AfkLobbyStatus['history']>,
  lastConfig: undefined as AfkLobbyConfig | undefined,
  earlierJoins: 0,
  shift: 'idle',
  uploads: new Map<string, Buffer[]>(),
}));

function open(game: Game, config: Payload) {
  const state = stateOf(game);
  if (state.lobby && running(game, state.lobby)) throw new Refusal('The AFK lobby already runs.');
  if (config.loot === true) {
    if (!codesOf(config.guaranteed_codes).length && !codesOf(config.codes).length)
      throw new Refusal('Both loot lists are empty.');
    checkBulkLoot(game, lootCount(config), config);
  }
  const { bulk_loot_password: _secret, test_host, ...kept } = config;
  close(game);
  const players = game.party.filter((player) => (player === game.host) === (test_host === true));
  state.lastConfig = kept;
  let protects = false;
  if (config.god_mode === true && test_host !== true) protects = !setHostGodMode(game, true);
  state.lobby = {
    config: kept,
    guests: [...players.map(({ name }) => name), ...(test_host === true ? [] : VISITORS)],
    players,
    served: 0,
    protects,
    startedAt: game.clock.now(),
  };
  return done(
    test_host === true ? 'Testing the boosts on the host.' : 'The AFK lobby is open.',
    status(game),
  );
}

/** Ends the lobby and keeps what its guests got. */
function close(game: Game): void {
  const state = stateOf(game);
  const { lobby } = state;
  if (!lobby) return;
  const { history, joins } = course(game, lobby);
  handOver(game, lobby, history.length);
  if (lobby.protects && game.host) setHostGodMode(game, false);
  state.history.push(...history);
  state.earlierJoins += joins;
  state.lobby = undefined;
}

/** Gives the players whose visit is over what they were sent. */
function handOver(game: Game, lobby: Lobby, visitsOver: number): void {
  for (const player of lobby.players.slice(lobby.served, visitsOver)) {
    serveGuest(player, lobby.config);
    if (player !== game.host && isSentAway(player, lobby.config)) game.seat(player, false);
  }
  lobby.served = visitsOver;
}

interface Visit {
  name: string;
  joins: number;
  begins: number;
  ends: number;
}

/** One guest after another; who joins meanwhile waits. */
function visits({ config, guests }: Lobby, steps: number): Visit[] {
  const all: Visit[] = [];
  for (const [at, name] of guests.entries()) {
    const joins = FIRST_GUEST + at * NEXT_GUEST;
    const begins = Math.max(joins, all.at(-1)?.ends ?? 0);
    const pause = config.auto_kick === true ? STEP : 0;
    all.push({ name, joins, begins, ends: begins + steps * STEP + pause });
  }
  return all;
}

/** What the lobby has come to by now, worked out from the time alone. */
function course(game: Game, lobby: Lobby) {
  const steps = AFK_BOOSTS.filter((key) => lobby.config[key] === true);
  const elapsed = game.clock.now() - lobby.startedAt;
  const all = visits(lobby, steps.length);
  const current = all.find(({ begins, ends }) => begins <= elapsed && elapsed < ends);
  return {
    over: all.every(({ ends }) => ends <= elapsed),
    joins: all.filter(({ joins }) => joins <= elapsed).length,
    queued: all.filter(({ joins, begins }) => joins <= elapsed && elapsed < begins).map(({ name }) => name),
    active: current && guest(current, steps, elapsed - current.begins, lootCount(lobby.config)),
    history: all
      .filter(({ ends }) => ends <= elapsed)
      .map(({ name }) => ({
        name,
        message: 'All selected boosts were sent.',
        results: steps.map((step) => ({ step: STEPS[step], ok: true, message: 'Sent.' })),
      })),
  };
}

function guest({ name }: Visit, steps: string[], elapsed: number, items: number) {
  const at = Math.floor(elapsed / STEP);
  const step = steps[at];
  const submitted = Math.floor((items * (elapsed - at * STEP)) / STEP);
  return {
    name,
    step: step ? STEPS[step] : 'Leaving',
    delivery: { players: step === 'loot' ? [{ name, total: items, submitted }] : [] },
  };
}

/** A lobby runs until it is stopped, a test until the host has everything. */
const running = (game: Game, lobby: Lobby) => lobby.guests.length > 1 || !course(game, lobby).over;

const waiting = (boosted = 0) =>
  boosted ? `${boosted} guest(s) boosted. Waiting for more.` : 'Waiting for guests.';

function status(game: Game): { afk_lobby: AfkLobbyStatus } {
  const { lobby, history, earlierJoins, shift, lastConfig } = stateOf(game);
  const now = lobby && course(game, lobby);
  if (now) handOver(game, lobby, now.history.length);
  const enabled = lobby !== undefined && running(game, lobby);
  const joins = earlierJoins + (now?.joins ?? 0);
  return {
    afk_lobby: {
      enabled,
      config: lastConfig,
      message: !enabled
        ? 'AFK lobby is off.'
        : now?.active
          ? 'Boosting guests.'
          : waiting(now?.history.length),
      god_mode_restore_pending: false,
      ...Object.fromEntries(FLAGS.map((flag) => [flag, true])),
      loot_modes: ['all', 'random70'],
      shift_connected: shift !== 'idle',
      shift_running: enabled && lobby.config.auto_accept !== false,
      shift_background: { state: shift, available: true },
      active_guests: now?.active ? [now.active] : [],
      queued: now?.queued ?? [],
      session_joins: joins,
      lifetime_joins: 40 + joins,
      history: [...history, ...(now?.history ?? [])],
    },
  };
}

const FLAGS = [
  'host_test_supported',
  'god_mode_supported',
  'boost_amounts_supported',
  'cleanup_rewards_supported',
  'guaranteed_loot_supported',
  'bulk_loot_password_required',
  'random_count_supported',
  'mayhem_supported',
  'vault_card_levels_supported',
  'kick_exempt_names_supported',
  'item_level_override_supported',
  'config_upload_supported',
  'kick_delay_supported',
];

/** A long configuration arrives in parts. */
const upload: Action = (game, payload) => {
  const { uploads } = stateOf(game);
  if (payload.mode === 'begin') {
    const token = randomUUID();
    uploads.set(token, []);
    return done('Send the parts.', { token });
  }
  const parts = uploads.get(text(payload.token));
  if (!parts) throw new Refusal('This transfer is not known.');
  if (payload.mode === 'cancel') {
    uploads.delete(text(payload.token));
    return done('The transfer is cancelled.');
  }
  if (payload.index !== parts.length) throw new Refusal('The parts are out of order.');
  parts.push(Buffer.from(text(payload.data), 'base64'));
  const wrong = game.faults.strike('afk.wrong-count') ? 1 : 0;
  return done('Part received.', { count: parts.length + wrong });
};

const startUploaded: Action = (game, payload) => {
  const { uploads } = stateOf(game);
  const parts = uploads.get(text(payload.token));
  if (!parts) throw new Refusal('This transfer is not known.');
  uploads.delete(text(payload.token));
  const bytes = Buffer.concat(parts);
  const sha256 = createHash('sha256').update(bytes).digest('hex');
  if (payload.count !== parts.length || payload.size !== bytes.length || payload.sha256 !== sha256)
    throw new Refusal('The transfer is damaged. Start again.');
  return open(game, JSON.parse(bytes.toString('utf8')));
};

const SHIFT: Record<string, string> = {
  open: 'foreground',
  close: 'idle',
  background_start: 'active',
  background_show: 'foreground',
  background_stop: 'idle',
};

/** The lobby that boosts its guests while nobody is at the keyboard. */
export const afk: Family = {
  recent: true,
  actions: {
    afk_lobby_start: (game, payload) => open(game, payload),
    afk_config_upload: upload,
    afk_lobby_start_uploaded: startUploaded,
    afk_lobby_stop(game) {
      if (!stateOf(game).lobby) throw new Refusal('The AFK lobby is not open.', status(game));
      close(game);
      return done('The AFK lobby is closed.', status(game));
    },
    shift_overlay_control(game, payload) {
      const shift = SHIFT[text(payload.mode)];
      if (!shift) throw new Refusal('Unknown overlay command.');
      stateOf(game).shift = shift;
      return done(`SHiFT: ${shift}.`, status(game));
    },
  },
  status,
};
