import type { IncomingMessage, ServerResponse } from 'node:http';

/** One request to a door of the simulator, with its body read in full. */
export interface Call {
  method: string;
  path: string;
  query: URLSearchParams;
  header(name: string): string;
  body: Buffer;
  /** The body as JSON. Throws `BadRequest` when it is none. */
  json<T = unknown>(): T;
}

export interface Answer {
  status?: number;
  headers?: Record<string, string>;
  /** A record is sent as JSON, text and bytes as they are. */
  body?: unknown;
}

/** Answers a request, or leaves it to the next one by answering nothing. */
export type Route = (call: Call) => Answer | undefined | Promise<Answer | undefined>;

export class BadRequest extends Error {}

const BODY_LIMIT = 256 * 1024 * 1024;

export async function readCall(request: IncomingMessage): Promise<Call> {
  const url = new URL(request.url ?? '/', 'http://simulator');
  const parts: Buffer[] = [];
  let size = 0;
  for await (const part of request) {
    size += part.length;
    if (size > BODY_LIMIT) throw new BadRequest('The request is too large.');
    parts.push(part);
  }
  const body = Buffer.concat(parts);
  return {
    method: request.method ?? 'GET',
    path: url.pathname,
    query: url.searchParams,
    header: (name) => String(request.headers[name.toLowerCase()] ?? ''),
    body,
    json<T>() {
      try {
        return JSON.parse(body.toString('utf8')) as T;
      } catch {
        throw new BadRequest('The body is no valid JSON.');
      }
    },
  };
}

export function send(response: ServerResponse, { status = 200, headers = {}, body }: Answer): void {
  const raw = typeof body === 'string' || body instanceof Uint8Array;
  const type = raw ? 'text/plain; charset=utf-8' : 'application/json; charset=utf-8';
  response.writeHead(status, { 'Content-Type': type, 'Cache-Control': 'no-store', ...headers });
  response.end(body === undefined ? undefined : raw ? body : JSON.stringify(body));
}

/** Headers that let pages of any origin ask this door; every request of the pages is asked for beforehand. */
export const OPEN_TO_PAGES = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': 'GET, POST, OPTIONS',
  'Access-Control-Allow-Headers':
    'Content-Type, Accept, Authorization, X-QELT-Device, X-QELT-Instance, X-QELT-Pairing-Code',
  'Access-Control-Allow-Private-Network': 'true',
};
