import { afterEach, expect, test, vi } from 'vitest';
import { resolveSerialB85ForBackpack } from './serial_for_save';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const SERIAL = '{"serial_b85":"@Ug12345678"}';

test.each([
  [[503, 429, SERIAL], { serial: '@Ug12345678' }],
  [[503, 503, 503], { message: 'HTTP error! status: 503' }],
  [[504], { message: 'HTTP error! status: 504' }],
  [[400], { message: 'Serialize API error: 400' }],
  [['Welcome'], { message: 'Invalid response format from serialize API' }],
  [['{"error":"No part 500"}'], { message: 'No part 500' }],
  [['{}'], { message: 'No serial_b85 in response' }],
])('a service that answers %j', async (answers, outcome) => {
  vi.useFakeTimers();
  const fetch = vi.fn(async () => {
    const answer = answers[fetch.mock.calls.length - 1];
    return typeof answer === 'number' ? new Response('', { status: answer }) : new Response(answer);
  });
  vi.stubGlobal('fetch', fetch);
  const encoded = resolveSerialB85ForBackpack('9, 0, 1, 50| 2, 7|| {1}|');
  await vi.advanceTimersByTimeAsync(3000);
  expect(await encoded).toMatchObject(outcome);
  expect(fetch).toHaveBeenCalledTimes(answers.length);
});
