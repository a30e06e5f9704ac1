import type { Faults } from '../faults';

type Fields = Record<string, unknown>;

/** Commands that only ask for something, which is no optional part of their answer. */
const READS =
  /^(read_|mission_|full_progress_|afk_config_upload)|_(status|list|catalog|preview|harvest|location)$/;

/** Of a status, what a game tells that knows little more than its players. */
const PARTY = ['ok', 'players', 'selected_player', 'selected_player_index'];

/**
 * An answer of the game in another form than its usual one. Pages have to understand them all.
 * `game.terse` leaves out all that callers can do without; `game.other-names` says the same in other words.
 */
export function inForm(faults: Faults, path: string, action: string | undefined, body: object): object {
  let answer = body as Fields;
  if (faults.active.has('game.terse')) answer = terse(path, action, answer);
  if (faults.active.has('game.other-names')) answer = renamed(path, action, answer);
  return answer;
}

function only(fields: Fields, names: readonly string[]): Fields {
  return Object.fromEntries(names.filter((name) => name in fields).map((name) => [name, fields[name]]));
}

function terse(path: string, action: string | undefined, answer: Fields): Fields {
  if (answer.ok === false || answer.queued) return answer;
  if (path === '/status') return only(answer, PARTY);
  if (path === '/quick_menu') return only(answer, ['ok', 'layout', 'catalog']);
  return READS.test(action ?? '') ? { ...answer, message: undefined } : { ok: true };
}

const asRecord = (value: unknown) => (value ?? {}) as Fields;

/** Moves fields to their other names. */
function move(fields: unknown, names: Readonly<Record<string, string>>): Fields {
  return Object.fromEntries(
    Object.entries(asRecord(fields)).map(([name, value]) => [names[name] ?? name, value]),
  );
}

const DELIVERY = {
  current_chunk: 'index',
  total_chunks: 'total',
  target_label: 'scope',
  next_delay_seconds: 'wait_remaining',
  message: 'last_message',
};

/** A job that tells how many steps are left, not how many are done. */
function counted(job: unknown): Fields {
  const { steps_done, steps_total: total, percent: _percent, ...others } = asRecord(job);
  const remaining = Number(total) - Number(steps_done);
  return { ...others, total, ...(remaining >= 0 && { steps_remaining: remaining }) };
}

function renamed(path: string, action: string | undefined, answer: Fields): Fields {
  if (answer.queued) return { ...answer, ok: false };
  if (answer.ok === false) return move(answer, { message: 'error' });
  if (path === '/quick_menu') {
    const layout = asRecord(answer.layout);
    return {
      ...answer,
      layout: { ...layout, pages: (layout.pages as unknown[]).map((slots) => ({ slots })) },
    };
  }
  if (path === '/status') return renamedStatus(answer);
  if (/^(complete_challenges|spawn_itempool_)/.test(action ?? '')) return counted(answer);
  const { read_serials: read, ...others } = answer;
  return read ? { ...others, ...asRecord(read) } : move(answer, { bookmarks: 'location_bookmarks' });
}

function renamedStatus(status: Fields): Fields {
  const { players, location_bookmarks: bookmarks, serial_delivery, afk_lobby } = status;
  const { percent, total: _total, ...delivery } = asRecord(serial_delivery);
  const { active_guests: guests, ...lobby } = asRecord(afk_lobby);
  const { codes, guaranteed_codes, ...config } = asRecord(lobby.config);
  const lines = (text: unknown) => String(text ?? '').split('\n');
  return {
    ...status,
    players: (players as { index: number }[]).map((player) => ({ ...player, index: String(player.index) })),
    ...(Array.isArray(bookmarks) && { location_bookmarks: bookmarks.map(({ name }) => name) }),
    serial_delivery: {
      ...move(delivery, DELIVERY),
      ...(percent !== undefined && { fraction: Number(percent) / 100 }),
    },
    ...(status.challenge_bulk !== undefined && { challenge_bulk: counted(status.challenge_bulk) }),
    ...(status.itempool_bulk !== undefined && { itempool_bulk: counted(status.itempool_bulk) }),
    ...(afk_lobby !== undefined && {
      afk_lobby: {
        ...lobby,
        current: (guests as unknown[] | undefined)?.[0],
        ...(lobby.config !== undefined && {
          config: { ...config, serials: lines(codes), guaranteed_serials: lines(guaranteed_codes) },
        }),
      },
    }),
  };
}
