import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { isLocale, LOCALES, type Locale } from '../src/i18n/locales';
import { phrasesOver } from './untranslated/covered';
import { pageTexts } from './untranslated/page_texts';
import { sourceTexts } from './untranslated/source_texts';

/** A text and where it was found. */
type Found = [text: string, place: string];

const TRANSLATED: Locale[] = LOCALES.filter((code) => code !== 'en');

/**
 * Lists the interface texts that a language lacks and its entries that nothing uses; for all languages, or those
 * named. `--sources` leaves out the walk through the pages, which needs a browser.
 */
export async function main(args: string[]): Promise<void> {
  const named = args.filter((arg) => arg !== '--sources');
  if (!named.every((code) => isLocale(code) && code !== 'en')) {
    throw new Error(`There are only the languages ${TRANSLATED.join(', ')}.`);
  }
  const written = sourceTexts();
  const inSources = phrasesOver(written.keys());
  const shown = args.includes('--sources') ? [] : [...(await pageTexts())];
  for (const language of named.length ? named : TRANSLATED) {
    const file = resolve(import.meta.dirname, `../src/i18n/languages/${language}.json`);
    const texts = new Map<string, string>(Object.entries(JSON.parse(readFileSync(file, 'utf8'))));
    const phrases = phrasesOver([...written.keys(), ...texts.keys()]);
    const used = new Set(shown.map(([text]) => phrases.keyOf(text)));
    // An entry may also spell out one case of a text that the code puts together.
    const unused = [...texts.keys()]
      .filter((key) => !used.has(key) && inSources.translate(key) === key)
      .map((key): Found => [key, language]);
    // A variety of English holds only what differs.
    if (!language.startsWith('en-')) {
      const missing = [...written].filter(([key]) => !texts.has(key));
      const unknown = shown.filter(([text]) => phrases.translate(text) === text);
      list(`${language}: texts without a translation (of ${written.size})`, missing);
      list(
        `${language}: texts that only a page shows (put together there, or data without its mark)`,
        unknown,
      );
    }
    list(`${language}: entries that nothing uses`, unused);
  }
}

function list(heading: string, found: Found[]): void {
  console.log(`\n${heading}: ${found.length}`);
  for (const [text, place] of found) console.log(`  ${place}\t${text}`);
}
