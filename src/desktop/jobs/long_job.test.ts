import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { delay } from '../../shared/time';
import { report } from '../shell/activity';
import { JobTrack, type LongJobRecord } from './long_job';

vi.mock('../shell/activity', () => ({ report: vi.fn(), withdrawWarnings: vi.fn() }));

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const LOST = new Error('Lost.');
const anyOrder = async () => ({});
const ERROR = { ok: false, message: 'The game is off.' };
const job = (state: string, more: LongJobRecord = {}) => ({ id: 'a', ok: true, state, ...more });
const CLEANUP = { ok: false, completion_context: { placement: { stop_state: 'restoring' } } };

/** A track whose game gives these replies in turn, and then errors. */
function trackWith(replies: (LongJobRecord | Error)[]) {
  const verbs: string[] = [];
  const messages: unknown[] = [];
  const call = async <Reply>(action: string) => {
    verbs.push(action.replace('mission_', ''));
    const reply = replies.shift() ?? ERROR;
    if (reply instanceof Error) throw reply;
    return reply as Reply;
  };
  const keep = ({ message }: LongJobRecord) => messages.push(message);
  return { track: new JobTrack('mission', call, keep, async () => {}), verbs, messages };
}

it.each<[string, (LongJobRecord | Error)[], string[], string]>([
  [
    'a lost reply',
    [LOST, LOST, job('running'), job('finished')],
    ['step', 'status', 'status', 'step'],
    'finished',
  ],
  ['a lost last reply', [LOST, job('finished')], ['step', 'status'], 'finished'],
  ['a game that stays away', [], ['step', ...Array(15).fill('status')], 'running'],
  ['another job in the game', [ERROR, job('finished', { id: 'b' })], ['step', 'status'], 'gone'],
  ['a restart of the game', [ERROR, { ok: true, state: 'idle' }], ['step', 'status'], 'gone'],
  ['a failed step', [job('running', { ok: false })], ['step'], 'running'],
  [
    'a failed step while players are brought back',
    [job('running', CLEANUP), job('stopped')],
    ['step', 'step'],
    'stopped',
  ],
])('steps once after %s, whoever else asks', async (_, replies, expected, state) => {
  const { track, verbs } = trackWith(replies);
  track.accept(job('running'));
  await Promise.all([track.advance(), track.advance(), vi.runAllTimersAsync()]);
  expect(verbs).toEqual(expected);
  expect(track.job).toMatchObject({ id: 'a', state });
});

it('brings players back whom a halted job has moved, though the game was not ready at first', async () => {
  const halted = job('stopped', { completion_context: { placement: {} } });
  const cleanup = job('running', CLEANUP);
  const replies = [{ ok: false, message: 'Loading.' }, halted, cleanup, cleanup, job('stopped')];
  const { track, verbs } = trackWith(replies);
  track.accept(halted);
  await Promise.all([track.stop(), vi.runAllTimersAsync()]);
  expect(verbs).toEqual(['cancel', 'status', 'cancel', 'status', 'step']);
});

it('keeps its job until the game says that it has none', () => {
  const { track } = trackWith([]);
  for (const reply of [job('stopped'), ERROR, { ok: false, state: 'idle' }, { id: 'b' }]) track.take(reply);
  expect(track.job?.state).toBe('stopped');
  track.take({ ok: true, state: 'idle' });
  expect(track.job).toBeUndefined();
});

it('tells how far a run came that the game has forgotten', async () => {
  const forgotten = (state: string) => {
    const { track } = trackWith([ERROR, { ok: true, state: 'idle' }]);
    track.accept(job(state, { index: 7, total: 15 }));
    return track;
  };
  expect(await forgotten('stopped').send('resume')).toMatchObject({ state: 'gone', index: 7, total: 15 });
  await Promise.all([forgotten('running').advance(), vi.runAllTimersAsync()]);
  expect(report).toHaveBeenLastCalledWith(
    'The mission run was cut off at 7 of 15. The game no longer knows it.',
    'warning',
  );
});

it('finds at once the run that another window has started in place of the held one', async () => {
  const { track } = trackWith([job('running', { id: 'b' })]);
  track.accept(job('stopped', { index: 7, total: 15 }));
  expect(await track.latest()).toMatchObject({ id: 'b', state: 'running' });
  expect(report).toHaveBeenLastCalledWith(expect.stringContaining('was cut off at 7 of 15.'), 'warning');
});

it('waits for a job whose start the game has queued, past one that has ended', async () => {
  const queued = { ok: true, queued: true, message: 'Queued.' };
  const { track, verbs } = trackWith([queued, job('finished'), job('running', { id: 'b' })]);
  track.accept(job('finished'));
  const started = track.start('mission_start', anyOrder, {});
  await vi.runAllTimersAsync();
  expect([await started, track.job?.id, ...verbs]).toEqual([true, 'b', 'start', 'status', 'status']);
});

/** Somebody thinks better of a start while the game still has it queued. */
async function startAndStop(track: JobTrack<LongJobRecord>): Promise<void> {
  const started = track.start('mission_start', anyOrder, {}).then(() => track.advance());
  await vi.advanceTimersByTimeAsync(1000);
  await Promise.all([track.stop(), started]);
}

it('takes no silence of the game for the end of a start that was to be stopped', async () => {
  const { track } = trackWith([{ ok: true, queued: true }]);
  const started = track.start('mission_start', anyOrder, {});
  await vi.advanceTimersByTimeAsync(500);
  const stopped = expect(track.stop()).rejects.toThrow('The game is off.');
  await Promise.all([started, stopped, vi.runAllTimersAsync()]);
});

it('lets the game’s word stand on a job that has ended before it could be stopped', async () => {
  const finished = job('finished', { message: 'Objective completed.' });
  const { track, messages } = trackWith([{ ok: true, queued: true }, finished]);
  const started = track.start('mission_start', anyOrder, {});
  await vi.advanceTimersByTimeAsync(500);
  await Promise.all([track.stop(), started, vi.runAllTimersAsync()]);
  expect(messages.at(-1)).toBe('Objective completed.');
});

it('leaves alone what another window has started when its own start was called off', async () => {
  const { track, verbs } = trackWith([job('running', { id: 'b' })]);
  const started = track.start('mission_start', anyOrder, {});
  await Promise.all([track.stop(), started, vi.runAllTimersAsync()]);
  expect(verbs).toEqual([]);
});

/** The state of a job after each command. */
const STATE_AFTER = {
  start: 'running',
  step: 'finished',
  cancel: 'stopped',
  resume: 'running',
  close: 'idle',
};

it.each<[string, (track: JobTrack<LongJobRecord>) => Promise<unknown>, string, string?]>([
  ['starts', (track) => track.start('mission_start', anyOrder, {}), 'idle', 'running'],
  ['goes on with', (track) => track.advance(), 'running', 'finished'],
  ['stops', (track) => track.stop(), 'running', 'stopped'],
  ['starts and stops', startAndStop, 'idle', 'stopped'],
  ['resumes', async (track) => track.take(await track.send('resume')), 'stopped', 'running'],
  ['closes', async (track) => track.take(await track.send('close')), 'stopped'],
])('%s a job though the game is paused for minutes', async (_, use, held, result) => {
  const end = Date.now() + 120_000;
  const restOfPause = () => Math.max(0, end - Date.now());
  let state = held;
  let asked = 0;
  const record = () => (state === 'idle' ? { ok: true, state } : job(state));
  const call = async <Reply>(action: string) => {
    asked++;
    const carryOut = () => {
      state = STATE_AFTER[action.replace('mission_', '') as keyof typeof STATE_AFTER] ?? state;
    };
    if (restOfPause()) {
      setTimeout(carryOut, restOfPause());
      return { ok: true, queued: true } as Reply;
    }
    carryOut();
    return record() as Reply;
  };
  const track = new JobTrack(
    'mission',
    call,
    () => {},
    () => delay(restOfPause()),
  );
  track.accept(record());
  await Promise.all([use(track), vi.runAllTimersAsync()]);
  expect(track.job?.state).toBe(result);
  expect(asked).toBeLessThan(6);
});

it('finds out by one reading what became of a start', async () => {
  const refused = trackWith([{ ok: false, message: 'Busy.' }, job('running', { message: 'Step 2.' })]);
  expect(await refused.track.start('mission_start', anyOrder, {})).toBe(false);
  expect(refused.messages).toEqual(['Busy. Step 2.']);
  const lost = trackWith([LOST, job('running')]);
  await expect(lost.track.start('mission_start', anyOrder, {})).rejects.toBe(LOST);
  for (const { track, verbs } of [refused, lost])
    expect([track.job?.id, ...verbs]).toEqual(['a', 'start', 'status']);
});
