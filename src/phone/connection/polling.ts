import { operations } from '../operations';
import { state } from '../state';
import { sayConnection } from './connection_view';
import { type GameStatusSnapshot, type GatewayReply, gatewayFetch } from './gateway';

const PERIOD = 5000;
let timer: ReturnType<typeof setInterval> | undefined;
/** Counts the starts and stops, so that an answer to an earlier poll is recognised. */
let generation = 0;

/** Ends the reading of the game's status; an answer still on its way is dropped. */
export function stopStatusPolling(): void {
  generation++;
  clearInterval(timer);
}

/** Reads the game's status every few seconds, one request at a time and never while a command runs. */
export function startStatusPolling(): void {
  stopStatusPolling();
  const mine = generation;
  let pending = false;
  timer = setInterval(async () => {
    if (!state.online || state.busy || pending) return;
    pending = true;
    const { targetEpoch } = state;
    const reply = await gatewayFetch<GameStatusSnapshot>('/status', { timeoutMs: 8000 }).catch(
      () => undefined,
    );
    pending = false;
    if (mine !== generation) return;
    if (isGameOff(reply)) operations.applyStatus({ ok: false });
    else if (!reply?.ok) loseConnection();
    // The user has picked another target meanwhile, which this answer does not know yet.
    else if (targetEpoch === state.targetEpoch) operations.applyStatus(reply.data);
  }, PERIOD);
}

/** The desktop gateway answers for a game that does not run. The phone waits for the game then. */
function isGameOff(reply: GatewayReply<GameStatusSnapshot> | undefined): boolean {
  return reply?.status === 502 && state.connection.viaGateway === true;
}

function loseConnection(): void {
  stopStatusPolling();
  state.online = false;
  state.bridgeOnline = false;
  operations.showConnection();
  sayConnection('Lost connection. Tap Connect / Test to retry.', 'bad');
}
