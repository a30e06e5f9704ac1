// @vitest-environment happy-dom

import { expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../../tests/desktop_page';
import { connectSlowGame } from '../../../tests/slow_game';
import { all, byId } from '../../shared/dom/elements';
import { delay } from '../../shared/time';
import { loadQuickMenuLayout } from './held_menu';
import { wireLastCommand } from './last_command';
import { wireSlotEditor } from './slot_editor';

// The game here fills the slot after the editor has loaded, so the editor's snapshot still shows
// it empty when the button is clicked.
it('asks before the last command takes a slot that was filled elsewhere meanwhile', async () => {
  showDesktopPage();
  const game = {
    ok: true,
    layout: { pages: [[null as object | null]] },
    catalog: { open_bank: { assignable: true } },
    last_command: { action: 'open_bank' },
  };
  const commands = connectSlowGame(game);
  wireLastCommand();
  await loadQuickMenuLayout();
  game.layout = { pages: [[{ action: 'max_sdu' }]] };
  byId('quickMenuPinLastBtn').click();
  await vi.waitFor(() => expect(document.querySelector('dialog.question')?.textContent).toContain('max_sdu'));
  // The first button is the one that declines: no command may follow it. The zero delay afterwards
  // gives a command sent by mistake a turn to show up before the list is checked.
  all('dialog.question button')[0]!.click();
  await delay(0);
  expect(commands).toEqual([]);
});

it('pins a boost for whomever the game selects, not for the guest who got it', async () => {
  showDesktopPage();
  const payload = { amount: 5, target_player: '3|Ana' };
  const commands = connectSlowGame({
    ok: true,
    layout: { pages: [] },
    assignable_actions: ['give_currency'],
    last_command: { action: 'give_currency', payload },
  });
  wireLastCommand();
  await loadQuickMenuLayout();
  byId('quickMenuPinLastBtn').click();
  await vi.waitFor(() => expect(commands).toHaveLength(1));
  // The last command was sent with target_player '3|Ana'. The pin keeps the amount and drops the
  // player.
  expect(commands[0]?.payload.command_payload).toEqual({ amount: 5 });
  await commands[0]!.answer({ ok: true, layout: { pages: [] } });
});

it('saves into the slot that the user went on to while an earlier save was unanswered', async () => {
  showDesktopPage();
  const commands = connectSlowGame({ ok: true, layout: { pages: [] }, assignable_actions: ['open_bank'] });
  wireSlotEditor();
  await loadQuickMenuLayout();
  byId('quickMenuSaveSlotBtn').click();
  await vi.waitFor(() => expect(commands).toHaveLength(1));

  all('.quick-menu-slot')[4]!.click();
  const label = byId<HTMLInputElement>('quickMenuCustomLabel');
  // Focus has to be in the field before the first save is answered. The redraw that the answer
  // brings sees the field as being edited and leaves the text 'Fifth' alone.
  label.focus();
  label.value = 'Fifth';
  await commands[0]!.answer({ ok: true, layout: { pages: [[{ action: 'open_bank' }]] } });
  byId('quickMenuSaveSlotBtn').click();
  await vi.waitFor(() => expect(commands).toHaveLength(2));
  // Slots count from 0, so the fifth button is slot 4. The answer to the first save filled slot 0
  // and must not pull the selection back there.
  expect(commands[1]?.payload).toMatchObject({ slot: 4, custom_label: 'Fifth' });
});
