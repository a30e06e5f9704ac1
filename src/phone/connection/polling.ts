import { operations } from '../operations';
import { state } from '../state';
import { sayConnection } from './connection_view';
import { fetchStatus } from './gateway';
import { beginReading } from './refresh';
import { fillPlayerSelects } from './targets';

const PERIOD = 5000;
let timer: ReturnType<typeof setInterval> | undefined;
/** Counts the starts and stops, so that an answer to an earlier poll is recognised. */
let generation = 0;

/** Ends the reading of the game's status; an answer still on its way is dropped. */
export function stopStatusPolling(): void {
  generation++;
  clearInterval(timer);
}

/** Reads the game's status every few seconds, one request at a time, and never while a command runs or others read it. */
export function startStatusPolling(): void {
  stopStatusPolling();
  const mine = generation;
  let pending = false;
  timer = setInterval(async () => {
    if (!state.online || state.busy || state.toolsOpen || pending) return;
    pending = true;
    const show = beginReading();
    const asked = performance.now();
    const read = () => fetchStatus().catch(() => undefined);
    // One lost answer is ordinary on a mobile line. A line that stays silent is dead.
    const wasCutOff = (reply: unknown) => !reply && mine === generation && performance.now() - asked < PERIOD;
    const first = await read();
    const reply = wasCutOff(first) ? await read() : first;
    pending = false;
    if (mine !== generation) return;
    // A 401 is about this phone, which has to pair again. Any other refusal is about the game: it is off
    // or still loading, and the phone waits for it.
    // A relay pairing waits by connecting again and again.
    if (!reply || reply.status === 401 || (!reply.ok && state.connection.remote)) loseConnection();
    else show(reply.ok ? reply.data : { ok: false });
  }, PERIOD);
}

function loseConnection(): void {
  goOffline();
  sayConnection(
    state.connection.remote
      ? 'Connection lost — reconnecting automatically.'
      : 'Lost connection. Tap Connect / Test to retry.',
    'bad',
  );
  operations.connectionLost();
}

/** Nobody answers any more: no game, no party, and no further questions. */
export function goOffline(): void {
  stopStatusPolling();
  state.online = false;
  state.bridgeOnline = false;
  state.players = [];
  fillPlayerSelects();
  operations.updateConnectionChrome();
}
