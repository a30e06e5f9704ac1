import { expect, it } from 'vitest';
import { bodyBytes, bodyText } from './response_body';

const BYTES = new TextEncoder().encode('Häßlich 💥');

/** A response whose pieces end in the middle of signs. */
function inPieces(): Response {
  const start = (stream: ReadableStreamDefaultController) => {
    for (let at = 0; at < BYTES.length; at += 2) stream.enqueue(BYTES.slice(at, at + 2));
    stream.close();
  };
  return new Response(new ReadableStream({ start }));
}

it('joins the pieces of a body, wherever they end', async () => {
  expect(await bodyText(inPieces())).toBe('Häßlich 💥');
  expect(new Uint8Array(await bodyBytes(inPieces()))).toEqual(BYTES);
  expect(await bodyText(new Response(null, { status: 204 }))).toBe('');
});
