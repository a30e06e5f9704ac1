// @vitest-environment happy-dom

import { expect, it } from 'vitest';
import { showDesktopPage } from '../../../../tests/desktop_page';
import { connectSlowGame } from '../../../../tests/slow_game';
import { byId } from '../../../shared/dom/elements';
import { planOf } from '../../../shared/game/wave_plan';
import { state } from '../../state';
import { wireHoardRun } from './hoard_run';

it.each([
  ['hoardStopBtn', 'hoard_stop'],
  ['hoardClearBtn', 'hoard_clear'],
])('starts no hoard when %s is pressed while the plan is on its way', async (button, halt) => {
  showDesktopPage();
  const commands = connectSlowGame();
  Object.assign(state.hoardPlan, planOf([{ actor_id: 'AI_Bandit' }]));
  wireHoardRun();
  byId('hoardStartBtn').click();
  byId(button).click();
  await commands[0]!.answer({ ok: true });
  await commands[1]!.answer({ ok: true, running: false });
  expect(commands.map(({ action }) => action)).toEqual(['hoard_set_plan', halt]);

  byId('hoardStartBtn').click();
  await commands[2]!.answer({ ok: true });
  expect(commands[3]?.action).toBe('hoard_start');
});
