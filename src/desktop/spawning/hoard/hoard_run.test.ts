// @vitest-environment happy-dom

import { expect, it } from 'vitest';
import { showDesktopPage } from '../../../../tests/desktop_page';
import { connectSlowGame } from '../../../../tests/slow_game';
import { byId } from '../../../shared/dom/elements';
import { planOf } from '../../../shared/game/wave_plan';
import { state } from '../../state';
import { refreshHoardStatus, wireHoardRun } from './hoard_run';

it('keeps an arena that was chosen before the page was loaded anew, until the game has another', async () => {
  showDesktopPage();
  const commands = connectSlowGame();
  const afterReport = async (arena_station: string) => {
    const reading = refreshHoardStatus();
    await commands.at(-1)!.answer({ ok: true, running: false, arena_station });
    await reading;
    return state.hoardPlan.arena;
  };
  const tower = 'World_P.FT_GRA_BeachTower';
  const shown = [];
  for (const arena of [tower, tower, 'here', tower]) shown.push(await afterReport(arena));
  expect(shown).toEqual(['here', 'here', 'here', tower]);
});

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
