import { afterEach, expect, it, vi } from 'vitest';
import { decryptSave } from './save_crypt';

afterEach(() => vi.unstubAllGlobals());

it('gives a save that comes as a record the form of the others, and keeps its long numbers', async () => {
  const reply =
    '{"success": true, "yaml_data": {"guid": "007", "name": "Vex", "seeds": [98765432109876543210, 1.0]}}';
  vi.stubGlobal('fetch', async () => new Response(reply));
  expect(await decryptSave(new Uint8Array(), '7', 'save')).toMatchObject({
    text: "guid: '007'\nname: Vex\nseeds:\n- 98765432109876543210\n- 1.0\n",
  });
});
