// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { make } from '../../shared/dom/elements';
import { boolFromSelect, getFloat, getInt } from './form';
import { clampOpacityPercent } from './opacity';

const field = (value: string) => make('input', { value });

it('reads numbers within their bounds', () => {
  const whole = ['', '-5', '999', '3.9', '12abc'].map((text) => getInt(field(text), 1, 50, 100));
  expect(whole).toEqual([100, 1, 50, 3, 12]);
  const decimal = ['0.049', '2.5x', '1.5e1', 'x'].map((text) => getFloat(field(text), 0.05, 50, 1));
  expect(decimal).toEqual([0.05, 2.5, 15, 1]);
  expect([' TRUE ', 'yes', '1'].map((text) => boolFromSelect(field(text)))).toEqual([true, false, false]);
  expect(getInt('missing', 1, 5, 3)).toBe(3);
});

it('never makes the window unreadable', () => {
  expect(['abc', undefined, 20, '', 99.5].map(clampOpacityPercent)).toEqual([100, 100, 35, 35, 100]);
});
