// @vitest-environment happy-dom
import { beforeAll, beforeEach, describe, expect, it } from 'vitest';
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

describe('a second press', () => {
  const [remove, next] = [make('button'), make('button')];
  let pressed: Element[];
  /** Presses as a browser does, by default as one that counts nothing. */
  const press = (part: Element, clientX: number, detail = 1) => {
    const place = { detail, clientX, clientY: 20, bubbles: true, cancelable: true };
    part.dispatchEvent(new MouseEvent('pointerdown', place));
    const keepsFocus = !part.dispatchEvent(new MouseEvent('mousedown', place));
    part.dispatchEvent(new MouseEvent('click', place));
    return keepsFocus;
  };

  beforeAll(() => {
    wirePresses();
    remove.getBoundingClientRect = () => new DOMRect(0, 0, 100, 40);
    next.getBoundingClientRect = () => new DOMRect(100, 0, 100, 40);
    for (const button of [remove, next]) button.addEventListener('click', () => pressed.push(button));
  });
  beforeEach(async () => {
    pressed = [];
    document.body.replaceChildren(remove, next);
    await delay(510);
  });

  it('presses nothing that has come under the hand, and takes no focus there, also while Ctrl is held', () => {
    press(remove, 95);
    dispatchEvent(new KeyboardEvent('keydown', { key: 'Control', repeat: true }));
    expect(press(next, 98)).toBe(true);
    expect(pressed).toEqual([remove]);
  });

  it('counts beside the pressed control, however near', () => {
    press(remove, 95);
    press(next, 105);
    expect(pressed).toEqual([remove, next]);
  });

  it('counts on a control that the first has missed, and not on a card, which is none', () => {
    const card = make('section', { tabindex: -1 }, remove);
    card.getBoundingClientRect = () => new DOMRect(0, 0, 200, 40);
    card.addEventListener('click', ({ target }) => target === card && pressed.push(card));
    document.body.append(card);
    press(card, 110);
    press(card, 112);
    press(remove, 95);
    expect(pressed).toEqual([card, remove]);
  });

  it('presses nothing when the first has hit the frame that lay there', async () => {
    await delay(500);
    press(remove, 50, 2);
    expect(pressed).toEqual([]);
  });

  it('counts on what is made for quick presses', () => {
    next.dataset.repeats = '';
    for (let count = 0; count < 3; count++) press(next, 150);
    expect(pressed).toEqual([next, next, next]);
  });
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
