/** The interface languages in the order of their columns; "en" is what the pages are written in. */
export const LOCALES = ['en', 'es', 'fr', 'pt-BR', 'de', 'nl', 'en-AU'] as const;

export type Locale = (typeof LOCALES)[number];

export function isLocale(value: unknown): value is Locale {
  return (LOCALES as readonly unknown[]).includes(value);
}
