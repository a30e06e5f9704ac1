import { delay } from '../shared/time';
import type { Locale } from './locales';

/** The texts of one language, by the English text as the pages show it, white space collapsed. */
export type Texts = ReadonlyMap<string, string>;

/** Entries whose wording players reviewed in the game. */
export const REVIEWED_KEYS: readonly string[] = [
  'Max Eridium',
  'Max SDUs · 3,225',
  'Max cash',
  'Max level',
  'Max specialization rank',
  'Walkthroughs',
];

const NO_TEXTS: Texts = new Map();
const loaded = new Map<Locale, Texts>();

/** The texts of a language; none for English, and none before they are loaded. */
export function textsOf(language: Locale): Texts {
  return loaded.get(language) ?? NO_TEXTS;
}

/** Whether a language can be shown without loading it first. */
export function isLoaded(language: Locale): boolean {
  return language === 'en' || loaded.has(language);
}

/** Takes in the content of a language's file. */
export function addTexts(language: Locale, texts: Record<string, string>): void {
  loaded.set(language, new Map(Object.entries(texts)));
}

/** Loads the script of a language (see `vite_languages.ts`). After a failure its texts stay English. */
export function loadTexts(language: Locale, siteRoot: string): Promise<void> {
  return new Promise((resolve) => {
    const script: HTMLScriptElement & { texts?: Record<string, string> } = document.createElement('script');
    script.src = `${siteRoot}languages/${language}.js`;
    script.onload = script.onerror = async () => {
      // Running the script took this turn.
      await delay(0);
      if (script.texts) addTexts(language, script.texts);
      else console.warn('[QELT] The language could not be loaded:', language);
      script.remove();
      resolve();
    };
    document.head.append(script);
  });
}

/** Every English text with its translations, in the languages that have been loaded. */
export function catalogue(): Record<string, Partial<Record<Locale, string>>> {
  const languages = [...loaded];
  const keys = new Set(languages.flatMap(([, texts]) => [...texts.keys()]));
  const entry = (key: string) =>
    Object.fromEntries(languages.map(([language, texts]) => [language, texts.get(key) ?? key]));
  return Object.fromEntries([...keys].sort().map((key) => [key, entry(key)]));
}
