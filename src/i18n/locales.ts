/** The interface languages by their own names. "en" is what the pages are written in; each other has a file in `languages`. */
export const LANGUAGE_NAMES = {
  en: 'English',
  es: 'Español',
  fr: 'Français',
  'pt-BR': 'Português',
  de: 'Deutsch',
  nl: 'Nederlands',
  'en-AU': 'Australian slang (explicit)',
} as const;

export type Locale = keyof typeof LANGUAGE_NAMES;

export const LOCALES = Object.keys(LANGUAGE_NAMES) as Locale[];

export function isLocale(value: unknown): value is Locale {
  return (LOCALES as unknown[]).includes(value);
}
