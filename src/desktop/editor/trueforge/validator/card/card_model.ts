/** What a result card says about an item as a whole. */
import {
  getElementalDamageTypesForValidationPart,
  VALIDATION_ELEMENT_ORDER,
} from '../../names/element_types';
import { getValidationClassFromResult } from '../item_results';
import {
  getSerialValidationClassPresentation,
  NO_ITEM_CODE,
  NOT_CHECKED,
  ORANGE,
  PURPLE,
  RED,
  SERIAL_VALIDATION_CLASS,
} from '../outcome';
import type { SerialValidationResult } from '../result';
import type { ValidatedPart } from '../validated_part';

const { PASS_ALL, FAIL_ORDER } = SERIAL_VALIDATION_CLASS;

interface Verdict {
  readonly accent: string;
  readonly title: string;
  /** The verdict in a word or two, and its colour. */
  readonly value: string;
  readonly color: string;
}

/** How a card is headed. Doubts whether an item ever drops are for one that has no other fault. */
export function verdictOf(result: SerialValidationResult): Verdict {
  const validationClass = getValidationClassFromResult(result);
  const { label, icon, color } = getSerialValidationClassPresentation(validationClass);
  const { genericLegendaryDropNote, lootSourceNote, npcWeaponNote } = result.details ?? {};
  if (validationClass === NOT_CHECKED || validationClass === NO_ITEM_CODE)
    return { accent: color, title: `${icon} ${label}`, value: label, color };
  if (validationClass !== PASS_ALL || !(genericLegendaryDropNote || lootSourceNote || npcWeaponNote))
    return { accent: color, title: [icon, `${label} - Decoded Serial`].join(' '), value: label, color };
  if (genericLegendaryDropNote) {
    const title = '✗ GENERIC Legendary — invalid drop — Decoded Serial';
    return { accent: RED, title, value: 'GENERIC Legendary (invalid drop)', color: RED };
  }
  if (lootSourceNote) {
    const title = '⚠ No known drop source — Decoded Serial';
    return { accent: ORANGE, title, value: 'No known drop source', color: ORANGE };
  }
  return { accent: PURPLE, title: 'NPC Only — Decoded Serial', value: 'NPC Only', color: PURPLE };
}

/** The line in the game's order, for an item that lacks nothing else. */
export const reorderedLineOf = ({ details }: SerialValidationResult): string | null =>
  details?.validationClass === FAIL_ORDER ? details.reorderedSerial : null;

/** Whether the strict builder can take an item. */
export const canBePushed = (result: SerialValidationResult): boolean =>
  result.details?.validationClass === PASS_ALL || reorderedLineOf(result) !== null;

/** "Fire" of `part_body_ele_fire`. */
export function getDisplayNameFromPartKey(partKey: string | null): string {
  const word = (partKey ?? '').trim().split('_').findLast(Boolean) ?? '';
  return word.charAt(0).toUpperCase() + word.slice(1).toLowerCase();
}

const NAMING_SLOTS =
  'inv_comp barrel body body_acc body_ele magazine scope grip foregrip secondary_ele'.split(' ');
const BARE_NUMBER = /^\{\d+(?::\d+)?\}$/;

/** The names of the parts that make an item what it is, the composition's first. */
export function itemNamesOf(parts: readonly ValidatedPart[]): string[] {
  return NAMING_SLOTS.flatMap((slot) => {
    const part = parts.find(({ found, partType }) => found && partType === slot);
    const label = part?.displaySerial?.trim() ?? '';
    return (
      (label && !BARE_NUMBER.test(label) ? label : getDisplayNameFromPartKey(part?.partKey ?? null)) || []
    );
  });
}

/** The elements in which an item deals damage. */
export function itemElementsOf(parts: readonly ValidatedPart[]): string[] {
  const elements = parts.filter(({ found }) => found).flatMap(getElementalDamageTypesForValidationPart);
  return VALIDATION_ELEMENT_ORDER.filter((element) => elements.includes(element));
}
