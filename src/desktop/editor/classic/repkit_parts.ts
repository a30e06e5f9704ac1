/** A repkit's shared part is known by its section, by a word in its spawn code, or by its number. */

import type { ClassicPartRecord } from '../host_catalogue/catalogue';
import { isBetween, lastNumberOf, type RecordTexts } from './record_words';

/** The kinds of a repkit's shared parts, in the order in which they are tried. */
export const REPKIT_SLOTS = [
  'elementalResistances243',
  'elementalImmunities243',
  'elementalSplats243',
  'elementalNovas243',
  'size243',
  'elemental243',
] as const;

type RepkitSlot = (typeof REPKIT_SLOTS)[number];

const SIGNS: Readonly<Record<RepkitSlot, [section: string, word: string, numbers?: [number, number]]>> = {
  elementalResistances243: ['Resistance', 'resist'],
  elementalImmunities243: ['Immunity', 'immunity'],
  elementalSplats243: ['Splat', 'splat', [32, 36]],
  elementalNovas243: ['Nova', 'nova', [37, 41]],
  size243: ['Size', 'payload', [103, 106]],
  elemental243: ['Elemental', 'part_element', [98, 102]],
};

type Part = RecordTexts & { record: ClassicPartRecord };

/** Whether a part has a sign of a slot. */
export function hasRepkitSign(slot: RepkitSlot, { record, code }: Part): boolean {
  const [section, word, numbers] = SIGNS[slot];
  const hasNumber = numbers && isBetween(lastNumberOf(record.id || record.fullId), ...numbers);
  return record.partType === section || code.includes(word) || Boolean(hasNumber);
}

/** The test for the parts of a slot. A size may also give itself away by its `string`. */
export const fillsRepkitSlot = (slot: RepkitSlot) => (part: Part) =>
  hasRepkitSign(slot, part) || (slot === 'size243' && part.text.includes('payload'));
