// @vitest-environment happy-dom

import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { assemble } from '../../../vite_partials';
import type { ActionId } from '../../bridges/game_contract';
import { beginReading } from '../connection/refresh';
import { applyStatus } from '../connection/status';
import { operations } from '../operations';
import { state } from '../state';
import { addCommands } from './commands';
import { runLiveAction, wireLiveActions } from './runner';
import { sendCommand } from './send';

vi.mock('./send', () => ({ sendCommand: vi.fn() }));

const press = (action: ActionId) => runLiveAction({ action, label: action, payload: {} });

beforeAll(() => {
  document.body.innerHTML = /<body>(.*)<\/body>/s.exec(assemble('index.html'))![1]!;
  operations.applyStatus = applyStatus;
  wireLiveActions();
  addCommands(['travel_to_map'], {
    payload() {
      throw new Error('Select a travel map first.');
    },
  });
});

beforeEach(() => {
  Object.assign(state, { online: true, bridgeOnline: true });
  vi.mocked(sendCommand).mockReset().mockResolvedValue({ ok: true, queued: false, message: '' });
});

it.each<[rule: string, pressed: ActionId[], sent: ActionId[]]>([
  [
    'means the last of several presses, however often it is repeated',
    ['movement_preset_moon', 'movement_reset_all', 'movement_preset_moon', 'movement_preset_moon'],
    ['movement_preset_moon', 'movement_reset_all', 'movement_preset_moon'],
  ],
  [
    'does not want what it has just switched on to be off',
    ['movement_toggle_noclip', 'movement_pull_ground_loot', 'movement_toggle_noclip'],
    ['movement_toggle_noclip', 'movement_pull_ground_loot'],
  ],
])('an impatient hand %s', async (_, pressed, sent) => {
  await Promise.all(pressed.map(press));
  expect(vi.mocked(sendCommand).mock.calls.map(([action]) => action)).toEqual(sent);
});

it('shows at once what a reply says of its switch, and no older reading undoes it', async () => {
  const label = (id: string) => document.getElementById(id)!.textContent;
  const showOlder = beginReading();
  for (const key of ['instant_drops', 'third_person'] as const) {
    const data = { [key]: { enabled: true } };
    vi.mocked(sendCommand).mockResolvedValue({ ok: true, queued: false, message: '', data });
    await press(`${key}_toggle`);
  }
  showOlder({ ok: true, players: [], instant_drops: { enabled: false } });
  expect(label('instantDropsToggleBtn')).toBe('Instant Drops: On');
  expect(label('thirdPersonToggleBtn')).toBe('Third Person: On');
});

it('tells what is missing at the press, and not when its turn has come', async () => {
  vi.mocked(sendCommand).mockReturnValue(new Promise(() => {}));
  void press('movement_pull_ground_loot');
  await press('travel_to_map');
  expect(document.querySelector('[data-about]')?.textContent).toContain('Select a travel map first.');
});
