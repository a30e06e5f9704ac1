// @vitest-environment happy-dom
import { beforeAll, describe, expect, it } from 'vitest';
import { delay } from '../time';
import { make } from './elements';
import { NUMBER_FIELD, numberIn, wireNumberFields } from './number_fields';
import { pageOf } from './pager';
import { onPress, wirePresses } from './press';
import { drawInSlices } from './slices';

it.each([
  [[1, 2, 3], 2, { pageItems: [3], page: 2, totalPages: 2 }],
  [[1, 2], 2, { pageItems: [1, 2], page: 1, totalPages: 1 }],
  [[], Number.NaN, { pageItems: [], page: 1, totalPages: 1 }],
])('finds in %j the page nearest to %d', (items, wanted, page) => {
  expect(pageOf(items, wanted, 2)).toMatchObject(page);
});

it('ignores presses until the request has ended', async () => {
  const button = make('button');
  let requests = 0;
  onPress(button, () => delay(++requests));
  button.click();
  button.click();
  expect(requests).toBe(1);
  await delay(20);
  button.click();
  expect(requests).toBe(2);
});

beforeAll(wireNumberFields);

describe('of several presses', () => {
  /** The parts of the page, and where they begin from the left. Most lie, or come, in the same place. */
  const boxes = { card: 0, give: 0, beside: 100, question: 0, more: 0, moreOfNext: 0 };
  const parts = Object.fromEntries(Object.keys(boxes).map((name) => [name, make('button')]));
  let acted: string[];
  let start = 0;

  beforeAll(() => {
    wirePresses();
    parts.card = make('section', {}, parts.give) as HTMLButtonElement;
    for (const [name, left] of Object.entries(boxes)) {
      const part = parts[name]!;
      part.getBoundingClientRect = () => new DOMRect(left, 0, 100, 40);
      part.addEventListener('click', ({ target }) => target === part && acted.push(name));
      if (name.startsWith('more')) part.dataset.repeats = '';
    }
    document.body.replaceChildren(...Object.values(parts));
  });

  it.each([
    ['mouse', 'double-clicks', 'give 0, give 160', 'give'],
    ['finger', 'taps twice out of habit', 'give 0, give 160', 'give'],
    ['mouse', 'presses on quickly', 'give 0, give 160, give 320, give 480', 'give give give'],
    ['mouse', 'presses four times', 'give 0, give 400, give 800, give 1200', 'give give give give'],
    ['finger', 'taps four times', 'give 0, give 400, give 800, give 1200', 'give give give give'],
    ['moving mouse', 'presses twice', 'give 0, give 160', 'give give'],
    ['finger', 'turns pages', 'more 0, more 160, more 320', 'more more more'],
    [
      'finger',
      'goes on as the next entry comes',
      'more 0, more 200, moreOfNext 400, moreOfNext 600, moreOfNext 800, moreOfNext 1200',
      'more more moreOfNext',
    ],
    ['mouse', 'finds a question, and answers it', 'give 0, question 160, question 600', 'give question'],
    ['mouse', 'has opened this frame', 'elsewhere 0, give 160, give 480', 'give'],
    ['finger', 'taps on neighbours', 'give 0, beside 100', 'give beside'],
    ['finger', 'has missed the button', 'card 0, give 160', 'card give'],
  ])('a %s that %s is understood', (who, _, presses, acts) => {
    acted = [];
    start += 10_000;
    for (const [at, press] of presses.split(', ').entries()) {
      const [name = '', time] = press.split(' ');
      // Systems count the clicks of a mouse that lies still, and some browsers count no taps.
      const detail = who === 'mouse' ? at + 1 : 1;
      const pointerType = who === 'finger' ? 'touch' : 'mouse';
      const place = { clientX: name === 'beside' ? 105 : 95, clientY: 20 };
      for (const type of ['pointerdown', 'mousedown', 'click']) {
        const event = new PointerEvent(type, {
          ...place,
          detail,
          pointerType,
          bubbles: true,
          cancelable: true,
        });
        Object.defineProperty(event, 'timeStamp', { value: start + Number(time) });
        parts[name]?.dispatchEvent(event);
      }
    }
    expect(acted.join(' ')).toBe(acts);
  });
});

it.each([
  ['a speed', { step: 50, max: 10_000 }, '1.200', 1200],
  ['a scale', { step: 0.05, max: 25 }, '1.200', 1.2],
  ['the damage', { step: 0.05, max: 1_000_000 }, '1.200', 1200],
  ['a place in the world', {}, '96.045', 96.045],
  ['a place in the world', {}, '12,500', 12_500],
])('reads %s %o typed as "%s"', (_, limits, typed, number) => {
  const field = make('input', { ...NUMBER_FIELD, inputmode: 'decimal', ...limits });
  document.body.replaceChildren(field);
  field.value = typed;
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  expect(numberIn(field)).toBe(number);
});

it.each([
  ['itself', false, 'Start'],
  ['a button beside it, when it stays locked', true, 'Stop'],
])('gives the focus that a control lost by being locked back to %s', async (_, staysLocked, heir) => {
  const [start, stop] = [make('button', { text: 'Start' }), make('button', { text: 'Stop' })];
  document.body.replaceChildren(make('div', {}, start, stop));
  start.focus();
  onPress(start, async () => {
    start.disabled = true;
    start.blur();
    await delay(1);
    start.disabled = staysLocked;
  });
  start.click();
  await delay(20);
  expect(document.activeElement?.textContent).toBe(heir);
});

it('lets a newer drawing end a slow one', async () => {
  const list = make('div');
  const slow = drawInSlices(list, ['a', 'b', 'c'], (text) => {
    for (const end = performance.now() + 15; performance.now() < end; );
    return make('p', { text });
  });
  expect(await drawInSlices(list, ['new'], (text) => make('p', { text }))).toBe(true);
  expect(await slow).toBe(false);
  expect(list.textContent).toBe('new');
});
