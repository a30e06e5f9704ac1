// @vitest-environment happy-dom

import { beforeEach, expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../../../tests/desktop_page';
import { byId } from '../../../shared/dom/elements';
import { getValue } from '../../shell/form';
import { importBookmarkFromSerialTools } from '../saved/saved_form';
import { wireSerialConverter } from './converter';
import { wireSerialValidator } from './validator';

/** The host's open calls; a test answers them in the order it likes. */
let calls: ((answer: unknown) => void)[];

/**
 * Setting the value alone raises no event, so the one that the converter listens to is sent by
 * hand.
 */
function type(text: string): void {
  const input = byId<HTMLTextAreaElement>('serialToolsInput');
  input.value = text;
  input.dispatchEvent(new Event('input'));
}

beforeEach(() => {
  vi.useFakeTimers();
  showDesktopPage();
  calls = [];
  // Each call stays open until the test calls its entry in `calls`, where entries stand in the
  // order of the calls.
  const wait = () => new Promise((resolve) => calls.push(resolve));
  window.qelt = { serialToolsConvert: wait, validatorBasic: wait };
  wireSerialConverter();
  wireSerialValidator();
});

it('converts after a pause in typing, and shows only the last answer', async () => {
  // Each input restarts the pause, so three inputs lead to one call.
  for (const text of ['@', '@U', '@Ua']) type(text);
  await vi.advanceTimersByTimeAsync(450);
  type('@Uab');
  byId('serialToolsConvertBtn').click();
  await vi.advanceTimersByTimeAsync(450);
  expect(calls).toHaveLength(2);
  // The later call is answered first. The older answer then carries an outdated run number and is
  // dropped, so "new" stays. This answer also has its breakdown under the other field name,
  // `parts_breakdown`.
  calls[1]!({ ok: 'TRUE', parts_breakdown: 'new' });
  calls[0]!({ ok: true, breakdown: 'old' });
  // Moves no time on, but lets the waiting promises finish.
  await vi.advanceTimersByTimeAsync(0);
  expect(getValue('serialToolsBreakdown')).toBe('new');
  expect(byId('serialToolsStatus').textContent).toBe('Converted successfully.');
});

it('hands on no output of the text before', async () => {
  type('@Ufirst');
  await vi.advanceTimersByTimeAsync(450);
  // Typing alone makes the open first call outdated, even before the second one is sent.
  type('@Usecond');
  calls[0]!({ ok: true, serialized: '@Ufirst' });
  await vi.advanceTimersByTimeAsync(450);
  calls[1]!({ ok: true, serialized: '@Usecond' });
  await vi.advanceTimersByTimeAsync(0);
  type('@Uthird');
  await importBookmarkFromSerialTools();
  expect(getValue('bookmarkSerial')).toBe('@Uthird');
});

// The first text loses its key and quotes; the second is sent with its line break untouched.
it.each([
  ["serial: '@Ugb-qCfC)wpA_O='", '@Ugb-qCfC)wpA_O='],
  ['@Ugb-qCfC)wp\nA_O=', '@Ugb-qCfC)wp\nA_O='],
])('converts %j, pasted from a save or broken over lines', (pasted, asked) => {
  // Never answers, because only what is asked matters here.
  const convert = vi.fn(() => new Promise(() => {}));
  window.qelt = { serialToolsConvert: convert };
  type(pasted);
  byId('serialToolsConvertBtn').click();
  expect(convert).toHaveBeenCalledExactlyOnceWith(asked);
});

// A success, a refusal with a reason, and no usable answer. The refusal counts as a verdict, so
// its message also fills the output, while the last case leaves the output empty.
it.each<[answer: unknown, status: string, kind: string, result: string]>([
  [{ ok: true, output: 'Fine.' }, 'Basic validation complete.', 'ok', 'Fine.'],
  [{ ok: false, message: 'Empty.' }, 'Empty.', 'warning', 'Empty.'],
  [undefined, 'Validation failed.', 'bad', ''],
])('tells the verdict %j', async (answer, status, kind, result) => {
  byId('validatorBasicBtn').click();
  calls[0]!(answer);
  await vi.advanceTimersByTimeAsync(0);
  expect(byId('validatorStatus')).toMatchObject({ textContent: status, className: `status-line ${kind}` });
  expect(getValue('validatorOutput')).toBe(result);
});
