import type { IncomingMessage } from 'node:http';
import type { Answer } from './http';

/** One request that reached a door, as tests read it back. */
interface LoggedRequest {
  /** "site", "bridge" or "gateway"; "game" for a command, whichever way it reached the game. */
  door: string;
  method: string;
  path: string;
  /** 0 when the connection broke instead of an answer. */
  status: number;
  /** The body when it was JSON of a readable size, without what only the two sides may know. */
  body?: unknown;
}

/** A command that reached the game. */
interface LoggedAction {
  action: string;
  payload: Record<string, unknown>;
}

const KEPT = 500;
const READABLE = 64 * 1024;
const SECRET = /nonce|device|token|pairing|password|secret|^code$|^key$/i;

/** What the simulator's own page and the hosts' scripts ask all the time. */
const OWN =
  /^\/(favicon\.ico|simulator\/)($|control|log|links\.|host\.js|card\.|host\/(\w+\.js|contract|events))/;

/** The latest requests to all doors, oldest first. */
export class RequestLog {
  readonly entries: LoggedRequest[] = [];

  /** The commands that reached the game, through whichever door. */
  get actions(): LoggedAction[] {
    return this.entries.filter(({ door }) => door === 'game').map(({ body }) => body as LoggedAction);
  }

  record(door: string, request: IncomingMessage, body: Buffer | undefined, answer: Answer): void {
    const { method = 'GET', url: path = '/' } = request;
    if (OWN.test(path)) return;
    const status = answer.lost ? 0 : (answer.status ?? 200);
    this.add({ door, method, path, status, body: body && body.length < READABLE ? read(body) : undefined });
  }

  add(entry: LoggedRequest): void {
    this.entries.push({ ...entry, body: withoutSecrets(entry.body) });
    if (this.entries.length > KEPT) this.entries.shift();
  }

  clear(): void {
    this.entries.length = 0;
  }
}

function read(body: Buffer): unknown {
  try {
    return JSON.parse(body.toString('utf8'));
  } catch {
    return undefined;
  }
}

function withoutSecrets(body: unknown): unknown {
  if (body === undefined) return undefined;
  return JSON.parse(JSON.stringify(body, (key, value) => (SECRET.test(key) ? '(hidden)' : value)));
}
