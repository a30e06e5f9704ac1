import { beforeEach, expect, it, vi } from 'vitest';
import type { MobileConnection } from './record';

/** What the phone keeps: in the clear, and sealed. */
let open: Record<string, string>;
let sealed: unknown;
/** What the page has written before it is closed. */
let written: 'everything' | 'the secrets' | 'nothing' = 'everything';

vi.mock('./secrets', () => ({
  openSecrets: async () => {
    if (!crypto.subtle) throw new Error('No Web Crypto.');
    return structuredClone(sealed);
  },
  keepSecrets: async (edit: (stored: unknown) => unknown) => {
    if (!crypto.subtle) throw new Error('No Web Crypto.');
    if (written !== 'nothing') sealed = structuredClone(edit(sealed));
    if (written !== 'everything') await new Promise(() => {});
  },
}));

const KEY = 'qelt.mobile.connection.v1';
const den: MobileConnection = { name: 'Den', address: '10.0.0.1', port: '49775', hosts: ['10.0.0.1'] };
const denKeys = { deviceToken: 'den-token', pairingCode: '111111' };
const attic = { id: 'attic', address: '10.0.0.2', deviceToken: 'attic-token', pairingCode: '222222' };

beforeEach(() => {
  vi.unstubAllGlobals();
  open = {};
  sealed = undefined;
  written = 'everything';
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => open[key] ?? null,
    setItem: (key: string, text: string) => {
      open[key] = text;
    },
  });
});

/** Opens the page anew. */
async function start() {
  vi.resetModules();
  const page = await import('./saved_connection');
  const { state } = await import('../state');
  await page.readSavedConnection();
  return { ...page, state };
}

it.each(['everything', 'the secrets', 'nothing'] as const)(
  'keeps the pairings of an earlier version when the page is closed with %s written',
  async (done) => {
    open[KEY] = JSON.stringify(den);
    const other = { hosts: ['10.0.0.2'], deviceToken: 'attic-token' };
    sealed = { ...denKeys, pcs: [{ hosts: ['10.0.0.1'], ...denKeys }, other] };
    written = done;
    await start();
    written = 'everything';
    const { state, knownPcs } = await start();
    expect(state.connection).toMatchObject({ ...den, ...denKeys });
    expect(knownPcs()).toHaveLength(2);
  },
);

it('goes back to the PC so far when the page is closed before a new pairing is sealed', async () => {
  const first = await start();
  first.keepPairing({ id: 'den', ...den, ...denKeys });
  await vi.waitFor(() => expect(sealed).toBeDefined());
  written = 'nothing';
  first.keepPairing(attic);
  const { state } = await start();
  expect(state.connection).toMatchObject({ ...den, ...denKeys });
});

it('goes back to a PC of an earlier version when the browser has forgotten the open part', async () => {
  open[KEY] = JSON.stringify(den);
  sealed = denKeys;
  await start();
  await vi.waitFor(() => expect(sealed).toHaveProperty('id'));
  open = {};
  const { state } = await start();
  expect(state.connection).toMatchObject({ ...den, ...denKeys });
});

it('keeps the address of another PC where a browser seals nothing', async () => {
  vi.stubGlobal('crypto', {});
  open[KEY] = JSON.stringify(den);
  (await start()).keepPairing(attic);
  expect((await start()).state.connection.address).toBe(attic.address);
});
