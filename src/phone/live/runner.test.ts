// @vitest-environment happy-dom

import { beforeAll, expect, it, vi } from 'vitest';
import { assemble } from '../../../vite_partials';
import type { ActionId } from '../../bridges/game_contract';
import { state } from '../state';
import { runLiveAction, wireLiveActions } from './runner';
import { sendCommand } from './send';

vi.mock('./send', () => ({ sendCommand: vi.fn(async () => ({ ok: true, queued: false, message: '' })) }));
vi.mock('../connection/refresh', () => ({ refreshStatus: vi.fn() }));

beforeAll(() => {
  document.body.innerHTML = /<body>(.*)<\/body>/s.exec(assemble('index.html'))![1]!;
  wireLiveActions();
  Object.assign(state, { online: true, bridgeOnline: true });
});

it.each<[ActionId, ActionId]>([
  ['rarity_only_legendary', 'rarity_reset'],
  ['movement_preset_moon', 'movement_reset_all'],
  ['movement_set_time', 'movement_reset_time'],
  ['movement_infinite_jump_all_on', 'movement_infinite_jump_all_off'],
  ['open_golden_chest', 'close_golden_chest'],
  ['hoard_start', 'hoard_stop'],
])('gives %s the last word after %s', async (first, other) => {
  vi.mocked(sendCommand).mockClear();
  const press = (action: ActionId) => runLiveAction({ action, label: action, payload: {} });
  await Promise.all([first, other, first, first].map(press));
  expect(vi.mocked(sendCommand).mock.calls.map(([action]) => action)).toEqual([first, other, first]);
});
