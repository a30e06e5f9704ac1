import { type GameStatus, TIME_LIMITS } from '../../bridges/game_contract';
import { textOf } from '../../shared/text';
import { delay } from '../../shared/time';
import { placeOf } from './connection_texts';
import { sayConnection } from './connection_view';
import { fetchStatus, gatewayFetch, pingPc, verifiedMobilePing } from './gateway';
import { connectionCandidates, type MobileConnection, meansDesktopApp, type RelayPairing } from './record';
import { relayRequest } from './relay_request';

/** How much longer than the quickest place the preferred ones may take to answer. */
const HEAD_START = 700;

/** What came of asking a PC to let the phone in. */
type Answer =
  /** The pairing as it is now, and what the game reports; in `failure`, why the desktop app has not let the phone in. */
  | { connection: MobileConnection; status: GameStatus; failure?: unknown }
  /** It has let the phone in, and its game can't be read just now. */
  | { connection: MobileConnection; status?: undefined; failure: unknown }
  /** No PC has let the phone in. */
  | { connection?: undefined; status?: undefined; failure: unknown };

interface Asked {
  candidate: MobileConnection;
  /** Whether the game itself answers there, and not the desktop gateway. */
  direct: Promise<boolean>;
}

const NOT_PAIRED = 'Phone not paired. Open in-game Phone Pairing and scan the Pair QR.';

/** The PC answered and did not let the phone in: for good, or just now, as while the game loads. */
export class Refused extends Error {
  constructor(
    message: string,
    readonly isForGood = true,
  ) {
    super(message);
  }
}

/**
 * Looks for the PC on all its addresses and ports. All are asked at once who is there, which gives nothing away. Those
 * that answer get the phone's token and code one after another, the preferred first, until one lets the phone in or
 * the search is no longer wanted.
 */
export async function findPc(record: MobileConnection, isWanted: () => boolean): Promise<Answer> {
  const asked = connectionCandidates(record).map((place) => {
    const candidate = { ...record, ...place, standInPort: undefined };
    return { candidate, direct: askWho(candidate) };
  });
  const needsApp = meansDesktopApp(record);
  let failure: unknown;
  for await (const { candidate, direct } of silentLast(asked, needsApp)) {
    try {
      const isGame = await direct;
      if (!isWanted()) break;
      sayConnection(`Trying ${placeOf(candidate)}…`);
      const found = await enter(candidate, isGame);
      if (!isGame || !needsApp || candidate.port === record.port) return found;
      const connection = { ...found.connection, port: record.port, standInPort: candidate.port };
      return { failure: failure instanceof Refused ? failure : undefined, ...found, connection };
    } catch (error) {
      // What the PC itself said tells more than the silence of its other ports.
      if (!(failure instanceof Refused)) failure = error;
    }
  }
  return { failure };
}

async function askWho(candidate: MobileConnection): Promise<boolean> {
  const ping = await pingPc(candidate);
  if (!ping.ok && ping.status) throw new Error(ping.data.message || 'Ping failed.');
  return verifiedMobilePing(ping, candidate.port);
}

/**
 * The places in their order, but last those that stay silent when another has answered. The game alone does not count
 * when the desktop app is needed.
 */
async function* silentLast(asked: readonly Asked[], needsApp: boolean): AsyncGenerator<Asked> {
  const answers = asked.map(({ direct }) => direct);
  const counting = answers.map((answer) =>
    answer.then((isGame) => (isGame && needsApp ? Promise.reject() : isGame)),
  );
  const overdue = Promise.any(counting).then(
    () => delay(HEAD_START).then(() => true),
    () => false,
  );
  const settled = answers.map((answer) => answer.then(() => false).catch(() => false));
  const silent: Asked[] = [];
  for (const [at, each] of asked.entries()) {
    // True when another place has answered and this one stays silent.
    if (await Promise.race([settled[at], overdue])) silent.push(each);
    else yield each;
  }
  yield* silent;
}

/** Connects to the place that was chosen. Throws when it does not let the phone in. */
async function enter(candidate: MobileConnection, direct: boolean): Promise<Answer> {
  const connection = { ...candidate, viaGateway: !direct };
  if (direct && connection.enrollNonce) connection.deviceToken = await enroll(connection);
  try {
    return { connection, status: await readStatus(connection, direct) };
  } catch (failure) {
    // The game gives its token once, and so has let the phone in.
    if (connection.deviceToken !== candidate.deviceToken) return { connection, failure };
    throw failure;
  }
}

async function readStatus(connection: MobileConnection, direct: boolean): Promise<GameStatus> {
  const { ok, status, data } = await fetchStatus({ connection, requirePairing: !direct });
  if (status === 401) throw direct ? notPaired(connection) : wrongCode(connection);
  // The desktop gateway answers 502 for a game that does not run.
  if (!ok && status !== 502) throw new Refused(data.message || `HTTP ${status}.`, false);
  return status === 502 ? { ok: false } : data;
}

function notPaired({ pairingCode }: MobileConnection): Error {
  // A phone with a code means the desktop gateway. That the game does not know it is not what went wrong.
  return pairingCode ? new Error(NOT_PAIRED) : new Refused(NOT_PAIRED);
}

function wrongCode({ enrollNonce, pairingCode }: MobileConnection): Error {
  const message =
    'Invalid pairing code. Scan the QR again or copy the current code from the desktop app → Mobile Gateway tab.';
  // A phone paired with the game itself never had a code. What it misses is the game.
  return enrollNonce && !pairingCode ? new Error(message) : new Refused(message);
}

/** Introduces this phone to the game and answers the token to use from now on. */
async function enroll(connection: MobileConnection): Promise<string | undefined> {
  const { ok, status, data } = await gatewayFetch<{ device?: string }>('/mobile/enroll', {
    method: 'POST',
    connection,
    requirePairing: false,
    timeoutMs: TIME_LIMITS.phoneQuestion,
    payload: {
      nonce: connection.enrollNonce,
      device: connection.deviceToken,
      name: connection.name || 'Phone',
    },
  });
  // A used nonce is no failure: the game may know this phone already.
  if (!ok && status !== 401) throw new Refused(data.message || `Enroll returned HTTP ${status}.`, false);
  return (ok && textOf(data.device)) || connection.deviceToken;
}

/** Asks through the relay. Only the PC itself can answer there, and it does so without its game too. */
export async function askByRelay(connection: MobileConnection, remote: RelayPairing): Promise<Answer> {
  try {
    const { ok, data } = await relayRequest<GameStatus>(remote, '/status');
    if (ok && data.ok !== false) return { connection, status: data };
    return { connection, failure: new Error(data.message || 'Game unavailable') };
  } catch (failure) {
    return { failure };
  }
}
