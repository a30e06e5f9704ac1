import { currentLanguage } from './runtime';

/** A number as the chosen language writes it, which may not be the browser's own. */
export const numberText = (number: number | bigint) => number.toLocaleString(currentLanguage());
