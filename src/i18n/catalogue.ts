import texts from './catalogue.json';
import type { Locale } from './locales';

/** One English text in the other languages. */
export type Entry = Record<Exclude<Locale, 'en'>, string>;

/** By the English text as the pages show it, white space collapsed, in the order of its code units. */
export type Catalogue = Readonly<Record<string, Entry>>;

/** Entries whose wording players reviewed in the game; the built-in rows take their texts from these. */
export const REVIEWED_KEYS: readonly string[] = [
  'Max Eridium',
  'Max SDUs · 3,225',
  'Max cash',
  'Max level',
  'Max specialization rank',
  'Walkthroughs',
];

/**
 * Every translated text. The file keeps a row per key: Spanish, French, Portuguese, German, Dutch, and
 * Australian slang where that differs from the English.
 */
export function loadCatalogue(): Catalogue {
  return Object.fromEntries(
    Object.entries(texts as Record<string, string[]>).map(([key, [es, fr, pt, de, nl, slang]]) => [
      key,
      { es: es!, fr: fr!, 'pt-BR': pt!, de: de!, nl: nl!, 'en-AU': slang ?? key },
    ]),
  );
}
