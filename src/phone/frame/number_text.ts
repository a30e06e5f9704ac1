import { currentLanguage } from '../../i18n/runtime';

/** A number as the chosen language writes it, which may not be the phone's own. */
export const numberText = (number: number) => number.toLocaleString(currentLanguage());
