import { Phrases } from '../../src/i18n/phrases';

/** Phrases that change every text which these keys reach, as a whole or in a piece of it. */
export function phrasesOver(keys: Iterable<string>): Phrases {
  return new Phrases(new Map([...keys].map((key) => [key, `¶${key}`])));
}
