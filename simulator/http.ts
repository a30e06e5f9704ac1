import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname } from 'node:path';

/** One request to a door of the simulator, with its body read in full. */
export interface Call {
  method: string;
  path: string;
  query: URLSearchParams;
  header(name: string): string;
  body: Buffer;
  /** The body as JSON, which is never null. Throws `BadRequest` when it is none. */
  json<T = unknown>(): T;
}

export interface Answer {
  status?: number;
  headers?: Record<string, string>;
  /** A record is sent as JSON, text and bytes as they are. */
  body?: unknown;
  /** The connection breaks instead of answering. */
  lost?: boolean;
}

/** Answers a request, or leaves it to the next one by answering nothing. */
export type Route = (call: Call) => Answer | undefined | Promise<Answer | undefined>;

/** A request that can't be understood, with the status that says so. */
export class BadRequest extends Error {
  constructor(
    message: string,
    readonly status = 400,
  ) {
    super(message);
  }
}

export async function readCall(request: IncomingMessage, bodyLimit: number): Promise<Call> {
  const url = requestUrl(request);
  const parts: Buffer[] = [];
  let size = 0;
  // What is too much is read to its end and dropped: a sender who is cut off never sees the answer.
  for await (const part of request) {
    size += part.length;
    if (size <= bodyLimit) parts.push(part);
    else parts.length = 0;
  }
  if (size > bodyLimit) throw new BadRequest('The request is too large.', 413);
  const body = Buffer.concat(parts);
  return {
    method: request.method ?? 'GET',
    path: url.pathname,
    query: url.searchParams,
    header: (name) => String(request.headers[name.toLowerCase()] ?? ''),
    body,
    json: () => parse(body.toString('utf8')),
  };
}

function parse<T>(text: string): T {
  let value: T;
  try {
    value = JSON.parse(text);
  } catch {
    throw new BadRequest('The body is no valid JSON.');
  }
  if (value === null) throw new BadRequest('The body holds nothing.');
  return value;
}

/** A request that reached the PC inside another one. */
export function innerCall(request: {
  method: string;
  address: string;
  body: string;
  headers?: Record<string, string>;
}): Call {
  const { method, address, body, headers = {} } = request;
  const url = new URL(address, 'http://simulator');
  return {
    method,
    path: url.pathname,
    query: url.searchParams,
    header: (name) => headers[name] ?? '',
    body: Buffer.from(body),
    json: () => parse(body),
  };
}

export async function firstAnswer(routes: readonly Route[], call: Call): Promise<Answer> {
  for (const route of routes) {
    const reply = await route(call);
    if (reply) return reply;
  }
  return { status: 404, body: { ok: false, message: 'Not found' } };
}

function requestUrl(request: IncomingMessage): URL {
  try {
    return new URL(`http://simulator${request.url}`);
  } catch {
    throw new BadRequest('The address is not valid.');
  }
}

export function send(response: ServerResponse, { status = 200, headers = {}, body, lost }: Answer): void {
  if (lost) {
    response.destroy();
    return;
  }
  const raw = typeof body === 'string' || body instanceof Uint8Array;
  const type = raw ? 'text/plain; charset=utf-8' : 'application/json; charset=utf-8';
  response.writeHead(status, { 'Content-Type': type, 'Cache-Control': 'no-store', ...headers });
  response.end(body === undefined ? undefined : raw ? body : JSON.stringify(body));
}

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.webm': 'video/webm',
};

/** The type that a browser must be told of a file with this name. */
export const contentType = (file: string) => TYPES[extname(file)] ?? 'application/octet-stream';

/** Headers that let pages of any origin ask this door; every request of the pages is asked for beforehand. */
export const OPEN_TO_PAGES = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': 'GET, POST, OPTIONS',
  'Access-Control-Allow-Headers':
    'Content-Type, Accept, Authorization, X-QELT-Device, X-QELT-Instance, X-QELT-Pairing-Code',
  'Access-Control-Allow-Private-Network': 'true',
  // Otherwise a browser asks again before nearly every request, which doubles the way on a slow line.
  'Access-Control-Max-Age': '7200',
  // A browser sends a command a second time when a connection that it keeps breaks before the answer.
  Connection: 'close',
};
