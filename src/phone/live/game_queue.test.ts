// @vitest-environment happy-dom

import { expect, it, vi } from 'vitest';
import { beginReading } from '../connection/refresh';
import { state } from '../state';
import { afterQueue, followGameQueue } from './game_queue';

it('takes no report for the end of a wait that was asked for before the command', () => {
  followGameQueue();
  state.bridgeOnline = true;
  const act = vi.fn();
  const early = beginReading();
  afterQueue(act);
  early({ queue: 0 });
  expect(act).not.toHaveBeenCalled();
  beginReading()({ queue: 1 });
  expect(act).not.toHaveBeenCalled();
  beginReading()({ queue: 0 });
  expect(act).toHaveBeenCalledOnce();
});
