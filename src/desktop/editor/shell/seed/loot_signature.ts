import { readStoredText, writeStoredText } from '../../../../shared/platform/storage';
import { clamp, leadingInt, readWhole } from '../../../../shared/text';

/** A loot signature is a seed that the user has pinned, so that the items they build can be recognised. */
const SIGNATURE_KEY = 'permanentSeed';
const REPLACE_KEY = 'replaceSeedOnLoad';
const LOOT_SIGNATURE_SEED_MIN = 1;
const LOOT_SIGNATURE_SEED_MAX = 4096;

/** The seed that a user typed; none when it is no number in the range. */
export function typedSeed(text: string): number | undefined {
  const seed = readWhole(text.trim()) ?? 0;
  return seed >= LOOT_SIGNATURE_SEED_MIN && seed <= LOOT_SIGNATURE_SEED_MAX ? seed : undefined;
}

/** Any seed of the range, each as likely as the others. */
export const randomSeed = () => Math.floor(Math.random() * LOOT_SIGNATURE_SEED_MAX) + LOOT_SIGNATURE_SEED_MIN;

/** The pinned signature, pulled into the range; none when nothing or nonsense is stored. */
export function pinnedSignature(): number | undefined {
  const seed = leadingInt(readStoredText(SIGNATURE_KEY), Number.NaN);
  return Number.isNaN(seed) ? undefined : clamp(seed, LOOT_SIGNATURE_SEED_MIN, LOOT_SIGNATURE_SEED_MAX);
}

/** The signature as it is stored; none when that is no seed. */
export const validSignature = () => typedSeed(readStoredText(SIGNATURE_KEY) ?? '');

/** Pins a signature; none drops it. */
export function storeSignature(seed: number | undefined): void {
  writeStoredText(SIGNATURE_KEY, seed === undefined ? null : String(seed));
}

/** Whether the signature also takes the place of a parsed item's seed. */
export const replacesParsedSeeds = () => readStoredText(REPLACE_KEY) === 'true';

/** The seed of an item that was read: the signature where it replaces seeds and lies in the range, else its own. */
export function seedOfParsedItem(own = LOOT_SIGNATURE_SEED_MIN): number {
  const signature = replacesParsedSeeds() ? validSignature() : undefined;
  return signature ?? clamp(own, LOOT_SIGNATURE_SEED_MIN, LOOT_SIGNATURE_SEED_MAX);
}

/** Stores whether the signature replaces the seeds of parsed items. */
export function setReplacesParsedSeeds(replace: boolean): void {
  writeStoredText(REPLACE_KEY, String(replace));
}
