import { afterEach, expect, it, vi } from 'vitest';
import { decryptSave } from './save_crypt';

afterEach(() => vi.unstubAllGlobals());

it('keeps long numbers of a save that comes as a record', async () => {
  const reply = '{"success": true, "yaml_data": {"guid": "007", "seeds": [98765432109876543210, 1.0]}}';
  vi.stubGlobal('fetch', async () => new Response(reply));
  expect(await decryptSave(new Uint8Array(), '7')).toMatchObject({
    text: '"guid": "007"\n"seeds":\n- 98765432109876543210\n- 1.0\n',
  });
});
