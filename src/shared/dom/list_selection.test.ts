/*
 * Runs clicks through the flags and the gesture together, and writes each result as the selected
 * keys, an @ and the anchor, so that one string checks both.
 */
import { expect, it } from 'vitest';
import { applySelectionGesture, selectionGestureFlags } from './list_selection';

const click = (selected: string, anchor: string, key: string | number, keys = {}) => {
  const selection = applySelectionGesture({
    selected: selected.split(''),
    orderedKeys: ['a', 'b', 'c', 'd', 7],
    key,
    anchor,
    ...selectionGestureFlags(keys),
  });
  // A Set keeps the order of insertion, so a key that Ctrl adds comes last: "acb", not "abc".
  return `${[...selection.selected].join('')}@${selection.anchor}`;
};

it('selects in lists as users know it', () => {
  const shift = { shiftKey: true };
  const ctrl = { ctrlKey: true };
  expect([click('ac', 'a', 'b'), click('ac', 'a', 'b', ctrl), click('ac', 'a', 'c', ctrl)]).toEqual([
    'b@b',
    'acb@b',
    'a@c',
  ]);
  // Further Shift clicks span from the same entry.
  expect([click('a', 'a', 'c', shift), click('abc', 'a', 'b', shift)]).toEqual(['abc@a', 'ab@a']);
  expect(click('d', 'a', 'b', { ...shift, ...ctrl })).toBe('dab@a');
  expect(click('ab', 'a', 'a', { multiSelect: true })).toBe('b@a');
  // Entries that a filter hides.
  expect([click('a', 'a', 'x'), click('a', 'x', 'c', shift)]).toEqual(['a@a', 'c@c']);
  // The list holds the number 7, which matches "7" once both are strings. The anchor moves even to
  // an entry that was just deselected.
  expect(click('7', '', '7', ctrl)).toBe('@7');
});
