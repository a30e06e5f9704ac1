// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { delay } from '../time';
import { make } from './elements';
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

it('lets the second half of a double click press only what is made to repeat', () => {
  wirePresses();
  const [remove, next] = [make('button'), make('button', { 'data-repeats': true })];
  const pressed: Element[] = [];
  for (const button of [remove, next]) {
    document.body.append(button);
    button.addEventListener('click', () => pressed.push(button));
    for (const detail of [1, 2])
      button.dispatchEvent(new MouseEvent('click', { detail, bubbles: true, cancelable: true }));
  }
  expect(pressed).toEqual([remove, next, next]);
});

it('keeps the focus where the first half of a double click has led', () => {
  wirePresses();
  const [field, heading] = [make('input'), make('h2')];
  document.body.replaceChildren(field, heading);
  field.focus();
  const secondHalf = { detail: 2, bubbles: true, cancelable: true };
  const isTaken = (part: Element) => part.dispatchEvent(new MouseEvent('mousedown', secondHalf));
  expect([field, heading].map(isTaken)).toEqual([true, false]);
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
