import { expect, it } from 'vitest';
import { WORDED } from '../../src/i18n/worded';
import { sourceTexts } from './source_texts';

it('the code still writes every text that is listed as worded', () => {
  const texts = sourceTexts();
  expect(Object.keys(WORDED).filter((key) => !texts.has(key))).toEqual([]);
});
