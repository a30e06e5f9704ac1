// @vitest-environment happy-dom

import { expect, it } from 'vitest';
import { showDesktopPage } from '../../../tests/desktop_page';
import { connectSlowGame } from '../../../tests/slow_game';
import { byId } from '../../shared/dom/elements';
import { wireLiveToggles } from './live_toggles';

// The reply is ok and queued at once. The handler first redraws the line as ok from the toggles,
// so the reply's own line has to be written after that.
it('does not show a toggle as done while the game has only queued it', async () => {
  showDesktopPage();
  const commands = connectSlowGame();
  wireLiveToggles();
  byId('instantDropsToggleBtn').click();
  await commands[0]!.answer({ ok: true, queued: true, message: 'Queued.' });
  expect(byId('liveModsStatus').className).toContain('warning');
});
