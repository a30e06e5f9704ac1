import { expect, it } from 'vitest';
import { toBase64 } from '../shared/platform/bytes';
import { open, replyContext, requestContext, seal } from './relay_envelope';

const key = 'ab'.repeat(32);
const context = requestContext('room');

it('opens what was sealed, and seals the same value differently each time', async () => {
  const value = { route: '/status', payload: null, name: 'Zoë' };
  const [first, second] = await Promise.all([seal(key, value, context), seal(key, value, context)]);
  expect(await open(key, first, context)).toEqual(value);
  expect(first.iv).not.toBe(second.iv);
  expect(first.data).not.toBe(second.data);
});

it('opens nothing that was made for another key, room or direction', async () => {
  const packet = await seal(key, 1, context);
  await expect(open('cd'.repeat(32), packet, context)).rejects.toThrow();
  await expect(open(key, packet, requestContext('other'))).rejects.toThrow();
  await expect(open(key, packet, replyContext('room'))).rejects.toThrow();
});

it.each([
  ['a key with capitals', 'AB'.repeat(32), {}, 'Invalid pairing key'],
  ['no packet', key, { data: undefined }, 'Invalid encrypted reply'],
  ['a packet that is too long', key, { data: 'A'.repeat(3_145_729) }, 'Invalid encrypted reply'],
  ['a short nonce', key, { iv: toBase64(new Uint8Array(8)) }, 'Invalid nonce'],
])('refuses %s', async (_, usedKey, change, message) => {
  const packet = { ...(await seal(key, 1, context)), ...change };
  await expect(open(usedKey, packet, context)).rejects.toThrow(message);
});
