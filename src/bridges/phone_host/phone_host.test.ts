import { createHash } from 'node:crypto';
import { afterEach, expect, it, vi } from 'vitest';
import type { ChosenFile, MobileDesktopBridge } from '../phone_bridge';
import { phoneHost } from './phone_host';

afterEach(() => vi.useRealTimers());

const hashOf = (text: string) => createHash('sha256').update(text).digest('hex');
const STATUS = { path: '/status' } as const;

/** The host on a phone without a lasting store, whose PC answers every call with `ok` unless told otherwise. */
function hostOnPhone() {
  const files = new Map<unknown, ChosenFile>();
  const phone = {
    call: vi.fn<MobileDesktopBridge['call']>(async () => ({ ok: true })),
    saveDocument: vi.fn<MobileDesktopBridge['saveDocument']>(async () => ({ ok: true })),
    rememberFile: async (kind = 'save', file?: ChosenFile) =>
      (file ? files.set(kind, file) : files).get(kind),
    openExternal: vi.fn(),
    isOpen: vi.fn(() => true),
  };
  const host = phoneHost(phone as unknown as MobileDesktopBridge, '');
  return { phone, host: host as Required<typeof host> };
}

it('holds a status for five seconds, until a command, and for as long as the tools are out of sight', async () => {
  vi.useFakeTimers();
  const { phone, host } = hostOnPhone();
  const readsAfter = async (milliseconds: number) => {
    phone.call.mockClear();
    vi.advanceTimersByTime(milliseconds);
    await Promise.all([host.bridgeRequest(STATUS), host.bridgeRequest(STATUS)]);
    return phone.call.mock.calls.length;
  };
  expect([await readsAfter(0), await readsAfter(4999), await readsAfter(1)]).toEqual([1, 0, 1]);
  const command = () => host.bridgeRequest({ method: 'POST', path: '/action' });
  await command();
  await Promise.all([host.bridgeRequest(STATUS), command()]);
  expect(await readsAfter(0)).toBe(1);
  phone.isOpen.mockReturnValue(false);
  expect(await readsAfter(60_000)).toBe(0);
  // A run that goes on out of sight waits until the game selects its next player.
  await host.bridgeRequest({ ...STATUS, timeoutMs: 8000 });
  expect(phone.call).toHaveBeenCalledTimes(1);
});

it('answers who asks after a command with no status from before it', async () => {
  const { phone, host } = hostOnPhone();
  let answer = (_status: unknown) => {};
  phone.call.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)));
  const early = host.bridgeRequest(STATUS);
  await vi.waitFor(() => expect(phone.call).toHaveBeenCalled());
  await host.bridgeRequest({ method: 'POST', path: '/action' });
  const late = [host.bridgeRequest(STATUS), host.bridgeRequest(STATUS)];
  phone.call.mockResolvedValueOnce({ data: 'after' });
  answer({ data: 'before' });
  expect(await Promise.all([early, ...late])).toEqual(['before', 'after', 'after'].map((data) => ({ data })));
});

it('restores the large texts of a status, keeps the newest 64, and trusts none unchecked', async () => {
  const { phone, host } = hostOnPhone();
  const read = async (data: unknown, texts: Record<string, string> = {}) => {
    await host.bridgeRequest({ path: '/quick_menu' });
    phone.call.mockResolvedValueOnce({ ok: true, data, mobileStatus: { version: 1, texts } });
    return host.bridgeRequest(STATUS);
  };
  const numbers = Array.from({ length: 65 }, (_, number) => String(number));
  const noPlaceholder = { __qelt_status_text__: hashOf('0'), more: null };
  const data = [
    { __qelt_status_text__: hashOf('0') },
    { in: { __qelt_status_json__: hashOf('64') } },
    noPlaceholder,
  ];
  expect(await read(data, Object.fromEntries(numbers.map((text) => [hashOf(text), text])))).toEqual({
    ok: true,
    data: ['0', { in: 64 }, noPlaceholder],
  });
  await expect(read(data)).rejects.toThrow('Status cache incomplete.');
  expect(phone.call.mock.lastCall?.[1]).toMatchObject([{ mobileStatusHashes: numbers.slice(1).map(hashOf) }]);
  await expect(read({}, { [hashOf('a')]: 'b' })).rejects.toThrow('Status data checksum mismatch.');
});

it.each([
  ['d:/Games/x.sav', true, undefined],
  ['\\\\nas\\x.sav', true, undefined],
  ['mobile:x.sav', true, 'mobile:x.sav'],
  ['', false, 'mobile:save_encrypted.sav'],
])('writes over "%s" where that lies', async (overwritePath, overwrite, onPhone) => {
  const { phone, host } = hostOnPhone();
  await host.dorvEditorSaveFile({ base64: 'aGk=', overwritePath, overwrite, kind: 'profile' });
  expect([phone.call.mock.calls.length, phone.saveDocument.mock.calls.length]).toEqual(
    onPhone ? [0, 1] : [1, 0],
  );
  expect(await host.loadDorvEditorPrefs()).toEqual({ ok: true, data: { lastProfileFile: onPhone } });
});

it.each(['aGk=', 'data:image/png;base64,aGk='])(
  'saves a card’s picture that comes as "%s"',
  async (base64) => {
    const { phone, host } = hostOnPhone();
    phone.call.mockResolvedValueOnce({ ok: true, base64 });
    await host.saveNativeCardScreenshot({});
    expect(phone.saveDocument.mock.lastCall).toEqual(['BL4-item-card.png', 'aGk=', 'image/png', true]);
  },
);

it('opens only web addresses', async () => {
  const { phone, host } = hostOnPhone();
  await expect(host.openExternal('mailto:a@b.example')).rejects.toThrow('Unsupported link');
  await host.openExternal('HTTPS://A.example');
  expect(phone.openExternal.mock.calls).toEqual([['https://a.example/']]);
});
