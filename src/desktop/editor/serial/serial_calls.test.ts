/*
 * Runs the decoding and encoding of serials against a stubbed `fetch`, so no request leaves the
 * test. The replies cover the shapes a service may answer with, and failures must show up at the
 * place of the entry they belong to. The last table checks when a text counts as several items.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { decodeEntries, encodeEntries } from './bulk_tool/bulk_convert';
import { holdsSeveralItems, vuzedBulkDeserializeSerials } from './serial_calls';

const [A, B] = ['@Ugr$ZCm/&t`H', '@Ugw$Yw2}TYg'];
const LINE = '259, 0, 1, 50| 2, 7|| {1}|';

/** Lets the service answer every request so; the result tells what it was asked. */
function serviceAnswers(body: unknown, status = 200) {
  const asked: unknown[] = [];
  vi.stubGlobal('fetch', async (_: string, request: { body: string }) => {
    asked.push(JSON.parse(request.body));
    return new Response(typeof body === 'string' ? body : JSON.stringify(body), { status });
  });
  // Returned while still empty; it fills as requests come in, so read it after the call.
  return asked;
}

afterEach(() => vi.unstubAllGlobals());

// The second serial is sent without its @, which is put back before the request; the first reply
// still names it without one. With `success: false` even a given text counts as no result.
test.each([
  [{ results: { [A]: 'one', [B.slice(1)]: { deserialized: 'two' } } }, 200, ['one', 'two']],
  [[{ deserialized: 'one' }], 200, ['one', '! Serial not found in response']],
  [
    { index_0: { error: 'Too short' }, index_1: { success: false, deserialized: 'x' } },
    200,
    ['! Too short', '! No result from API'],
  ],
  [null, 200, Array(2).fill('! API returned no data.')],
  ['boom', 500, Array(2).fill('! API responded with 500: boom')],
])('the bulk validator reads the reply %j', async (body, status, lines) => {
  serviceAnswers(body, status);
  const decoded = await vuzedBulkDeserializeSerials([A, B.slice(1)]);
  expect(decoded.map((answer) => (answer.ok ? answer.line : `! ${answer.message}`))).toEqual(lines);
});

test('a mixed list keeps its order, and what fails says so in its place', async () => {
  serviceAnswers({ results: { [A]: { success: true, deserialized: 'one' } } });
  expect(await decodeEntries([LINE, A, B])).toEqual([LINE, 'one', '#3 ERROR: Serial not found in response']);
  const asked = serviceAnswers([B, '']);
  expect(await encodeEntries([A, LINE, '1, 0, 1, 1|| {2}'])).toEqual([
    A,
    B,
    '#3 ERROR: Serialization failed',
  ]);
  // A serial among the lines is not sent but keeps its place, and a missing last bar is added.
  expect(asked).toEqual([{ deserialized_strings: [LINE, '1, 0, 1, 1|| {2}|'] }]);
});

// One serial for two lines could belong to either, so both become errors.
test('serials are never handed out when some are missing, for nobody knows which', async () => {
  serviceAnswers([B]);
  const lines = await encodeEntries([LINE, LINE]);
  expect(lines.map((line) => line.slice(0, 8))).toEqual(['#1 ERROR', '#2 ERROR']);
});

// A further serial needs a blank before it. The four numbers in the last row's seed segment are no
// header, since neither a line break nor a double bar comes before them.
test.each([
  ['18, 0, 1, 50| 2, 7|| {1}|\n"JAK_SG", 0, 1, 50|| {2}|', true],
  ['18, 0, 1, 50| 2, 7|| {1}|9,0,1,50|| {2}|', true],
  ['@Ugabcdefgh @Ugijklmnop', true],
  ['\n@Ugabcde\nfgh@Ugijk', false],
  [' 18, 0, 1, 50| 9, 1| 2, 7, 8, 9||\n{1} {3:[4, 5, 6, 7]}| "c", 70|', false],
])('%j holds several items: %s', (text, isSeveral) => {
  expect(holdsSeveralItems(text)).toBe(isSeveral);
});
