import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { isLocale, LOCALES, type Locale } from '../src/i18n/locales';
import { phrasesOver } from './untranslated/covered';
import { hasWords } from './untranslated/keys';
import { pageTexts } from './untranslated/page_texts';
import { sourceTexts } from './untranslated/source_texts';
import { spokenTexts } from './untranslated/spoken';
import { twinsIn } from './untranslated/twins';

/** A text and where it was found. */
type Found = [text: string, place: string];

const TRANSLATED: Locale[] = LOCALES.filter((code) => code !== 'en');

/**
 * Lists the interface texts that a language lacks, its entries that nothing uses, and the labels that it doesn't tell
 * apart; for all languages, or those named. With `--journeys` the browser journeys run too (all, or the files named),
 * for what only pages in use show.
 */
export async function main(args: string[]): Promise<void> {
  const journeys = args.filter((arg) => arg.endsWith('.e2e.ts'));
  const named = args.filter((arg) => !arg.startsWith('--') && !journeys.includes(arg));
  if (!named.every((code) => isLocale(code) && code !== 'en')) {
    throw new Error(`There are only the languages ${TRANSLATED.join(', ')}.`);
  }
  const written = sourceTexts();
  const isSpoken = spokenTexts();
  const shown = args.includes('--journeys') ? [...pageTexts(journeys)] : undefined;
  for (const language of named.length ? named : TRANSLATED) compare(language, written, isSpoken, shown);
}

function compare(
  language: string,
  written: Map<string, string[]>,
  isSpoken: (key: string) => boolean,
  shown?: Found[],
): void {
  const file = resolve(import.meta.dirname, `../src/i18n/languages/${language}.json`);
  const translations: Record<string, string> = JSON.parse(readFileSync(file, 'utf8'));
  const entries = new Set(Object.keys(translations));
  const phrases = phrasesOver([...written.keys(), ...entries]);
  const readings = (shown ?? []).map(([text, place]) => ({ ...phrases.read(text, true), place }));

  // A variety of English holds only what differs.
  if (!language.startsWith('en-')) {
    const missing = [...written]
      .filter(([key]) => !entries.has(key))
      .map(([key, files]): Found => [key, files[0]!]);
    list(`${language}: texts without a translation (of ${written.size})`, missing);
    const gaps = readings.flatMap(({ gaps, place }) =>
      gaps.filter(hasWords).map((gap): Found => [gap, place]),
    );
    if (shown)
      list(`${language}: only on a page (put together there, or data without its mark)`, [...new Map(gaps)]);
  }

  const used = new Set(readings.flatMap(({ keys }) => keys));
  const inSources = phrasesOver(written.keys());
  // An entry may spell out one case of a text that the code puts together. A stale template would garble others.
  const isOneCase = (key: string) => !key.includes('{0}') && inSources.translate(key) !== key;
  const unused = [...entries].filter(
    (key) => !written.has(key) && !used.has(key) && !isOneCase(key) && !isSpoken(key),
  );
  list(
    `${language}: entries that ${shown ? 'nothing uses' : 'the sources do not have'}`,
    unused.map((key) => [key, language]),
  );
  list(`${language}: labels of one panel that read alike`, twinsIn(written, translations));
}

function list(heading: string, found: Found[]): void {
  console.log(`\n${heading}: ${found.length}`);
  for (const [text, place] of found) console.log(`  ${place}\t${text}`);
}
