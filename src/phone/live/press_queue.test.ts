// @vitest-environment happy-dom

import { expect, it, vi } from 'vitest';
import { operations } from '../operations';
import { state } from '../state';
import { inTurn, oncePerWish, wirePressQueue } from './press_queue';

it('keeps no press for one PC waiting for another that has fallen silent', async () => {
  wirePressQueue();
  const answers: (() => void)[] = [];
  const press = () =>
    oncePerWish('MAX ALL', () =>
      inTurn(['max_all'], () => new Promise<void>((answer) => answers.push(answer))),
    );
  const first = press();
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  state.connection = { ...state.connection, id: 'second' };
  operations.otherPc();
  expect(state.busy).toBe(false);

  const second = press();
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[0]!();
  await first;
  expect(state.busy).toBe(true);
  answers[1]!();
  await second;
  expect(state.busy).toBe(false);
});

it('has the game select nobody else before a slot has reached its player', async () => {
  const done: string[] = [];
  const slot = inTurn(['devperk_4'], async () => {
    await new Promise((resolve) => setTimeout(resolve, 20));
    done.push('slot');
  });
  await inTurn(['set_target_player'], async () => done.push('selection'));
  await slot;
  expect(done).toEqual(['slot', 'selection']);
});
