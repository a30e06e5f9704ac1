// @vitest-environment happy-dom

import { beforeEach, expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../../../tests/desktop_page';
import { connectSlowGame } from '../../../../tests/slow_game';
import { byId } from '../../../shared/dom/elements';
import { readMissionsAnew, wireMissions } from './mission_panel';
import { refresh } from './refresh';

beforeEach(showDesktopPage);

const IDLE = { ok: true, state: 'idle' };

it('reads the missions once though the game connects while they are read', async () => {
  let look = (_sightings: object[]) => {};
  class Sight {
    constructor(act: typeof look) {
      look = act;
    }
    observe() {}
  }
  vi.stubGlobal('IntersectionObserver', Sight);
  const commands = connectSlowGame();
  // Else the panel would go on looking at its jobs once this page is gone.
  vi.useFakeTimers({ toFake: ['setInterval'] });
  wireMissions();
  vi.useRealTimers();
  look([{ isIntersecting: true }]);
  void readMissionsAnew();
  for (const { answer } of commands) await answer(IDLE);
  look([{ isIntersecting: true }]);
  expect(commands.filter(({ action }) => action === 'mission_status')).toHaveLength(1);
});

const PREVIEWS = {
  mission_preview: { ok: true, missions: [{ name: 'beach', title: 'Beach', state: 'active' }] },
  mission_objective_preview: {
    ok: true,
    objectives: ['Reach', 'Report'].map((title) => ({ token: title, title })),
  },
  mission_practice_preview: {
    ok: true,
    mission: 'beach',
    choices: [0, 1].map((index) => ({ index, title: 'Point', save_backed_supported: true })),
  },
};

it('keeps the chosen objective and starting point though readings fail in between', async () => {
  const commands = connectSlowGame();
  const read = async (lost = '') => {
    const replies: Record<string, object | undefined> = { ...PREVIEWS, [lost]: undefined };
    const reading = refresh();
    for (const { action, answer } of commands) await answer(action in replies ? replies[action]! : IDLE);
    commands.length = 0;
    await reading;
  };
  await read();
  const chosen = { missionObjectiveSelect: 'Report', missionPracticeSelect: '1' };
  for (const [id, value] of Object.entries(chosen)) byId<HTMLSelectElement>(id).value = value;
  for (const lost of ['mission_preview', 'mission_practice_preview', '']) await read(lost);
  for (const [id, value] of Object.entries(chosen)) expect(byId(id)).toHaveProperty('value', value);
});

it('looks at a paused game twice a second, however much waits for it', async () => {
  vi.useFakeTimers();
  let looks = 0;
  window.qelt = {
    bridgeRequest: async ({ payload }) => {
      if (!payload) looks++;
      return { ok: true, status: 200, data: { ok: true, queue: 4, queued: true } };
    },
  };
  for (let reading = 0; reading < 3; reading++) void refresh();
  await vi.advanceTimersByTimeAsync(10_000);
  vi.useRealTimers();
  expect(looks).toBeLessThanOrEqual(20);
});
