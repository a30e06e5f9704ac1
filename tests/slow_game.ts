import type { Payload } from '../src/bridges/game_contract';

/** A command that has reached the game and waits there. */
interface Waiting {
  action: string;
  payload: Payload;
  /** Resolves when the page has dealt with the answer. */
  answer(data: object): Promise<void>;
}

/** Gives a unit test a game that answers each command only when told to. Every reading gets `reading` at once. */
export function connectSlowGame(reading: object = { ok: true }): Waiting[] {
  const commands: Waiting[] = [];
  window.qelt = {
    bridgeRequest: ({ payload: order }) =>
      new Promise((resolve) => {
        const answer = (data: object) => {
          resolve({ ok: true, status: 200, data });
          return new Promise<void>((done) => setTimeout(done));
        };
        if (order) commands.push({ action: order.action, payload: order.payload, answer });
        else void answer(reading);
      }),
  };
  return commands;
}
