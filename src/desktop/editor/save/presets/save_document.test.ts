// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { byId } from '../../../../shared/dom/elements';
import { setAt } from '../../yaml/yaml_paths';
import { getYamlTextareaValue, setYamlTextareaValue } from '../file/save_buffer';
import { setSaveFollowers } from '../file/save_events';
import { changeSave, getYamlDataFromTextarea, type SaveEdit } from './save_document';

const SAVE = 'state: !tags\n  seed: 007\n  cash: 1\n  eridium: 2\n';
const UNREADABLE = '❌ No save.';

const set =
  (name: string, value: unknown): SaveEdit =>
  (save) => {
    setAt(save, ['state', name], value);
    return { ok: true, searchText: `${name}:`, message: `Setting ${name}`, successMessage: `Set ${name}` };
  };
const status = () => byId('save-preset-status').textContent;

document.body.innerHTML = '<div id="save-yaml-textarea"></div><p id="save-preset-status"></p>';

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  setSaveFollowers([]);
  setYamlTextareaValue(SAVE);
});
afterEach(() => void vi.useRealTimers());

it('keeps both of two quick changes, and shows the later one', async () => {
  changeSave(set('cash', 5), UNREADABLE);
  changeSave(set('eridium', 6), UNREADABLE);
  expect(getYamlTextareaValue()).toBe('state: !tags\n  seed: 007\n  cash: 5\n  eridium: 6\n');
  await vi.advanceTimersByTimeAsync(549);
  expect(status()).toBe('⏳ Setting eridium');
  await vi.advanceTimersByTimeAsync(1);
  expect(status()).toBe('Set eridium');
});

it('lets a change that was held back land first', () => {
  const field = { flush: () => void changeSave(set('cash', 5), UNREADABLE) };
  setSaveFollowers([
    ['other', {}],
    ['field', field],
  ]);
  changeSave(set('cash', 9), UNREADABLE);
  expect(getYamlTextareaValue()).toContain('cash: 9');
  changeSave(set('eridium', 6), UNREADABLE);
  expect(getYamlTextareaValue()).toContain('cash: 5\n  eridium: 6');
});

it.each<[string, SaveEdit, string]>([
  ['refuses halfway', (save) => ({ ...set('cash', 5)(save), ok: false, message: '❌ No.' }), '❌ No.'],
  [
    'miscalculates',
    set('cash', Number.NaN),
    '❌ Error applying preset: The value of "cash" cannot be written: NaN',
  ],
])('an edit that %s changes nothing, and no earlier success hides that', async (_, edit, message) => {
  changeSave(set('eridium', 2), UNREADABLE);
  expect(changeSave(edit, UNREADABLE)).toBe(false);
  await vi.advanceTimersByTimeAsync(1000);
  expect(status()).toBe(message);
  expect(document.querySelector('.notification')?.textContent).toBe(message);
  expect(getYamlTextareaValue()).toBe(SAVE);
  expect(getYamlDataFromTextarea()).toEqual({ state: { seed: 7, cash: 1, eridium: 2 } });
});

it.each(['', 'a: [', '- a list'])('applies nothing to the text %j', (text) => {
  setYamlTextareaValue(text);
  expect(changeSave(set('cash', 5), UNREADABLE)).toBe(false);
  expect([status(), getYamlTextareaValue()]).toEqual([UNREADABLE, text]);
});
