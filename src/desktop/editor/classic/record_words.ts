/** An export names no slots or rarities in a fixed way, so generator and guidelines go by the words in a record. */
import type { ClassicPartRecord } from '../host_catalogue/catalogue';
import { numberIn } from '../host_catalogue/records';

/** A record's texts in lower case: part type, path, name, spawn code and `string`. */
export interface RecordTexts {
  type: string;
  path: string;
  name: string;
  code: string;
  text: string;
}

/** A question about the words of a record. */
export type WordTest = (texts: RecordTexts) => boolean;

/** The texts that a `WordTest` reads. */
export function textsOf({ partType, path = '', name, spawnCode, string }: ClassicPartRecord): RecordTexts {
  return {
    type: partType.toLowerCase(),
    path: path.toLowerCase(),
    name: name.toLowerCase(),
    code: spawnCode.toLowerCase(),
    text: string.toLowerCase(),
  };
}

/** Whether any of the texts holds the words. */
export const has = (words: RegExp, ...texts: string[]) => texts.some((text) => words.test(text));

/** A word test as a test of records. */
export const byWords = (test: WordTest) => (record: ClassicPartRecord) => test(textsOf(record));

/** The words by which a part's name gives it away as a rarity. */
export const RARITY_NAME = /rarity|common|rare|epic|legendary/;

/** A rarity by its part type or name; the steps differ in which words of the path count as well. */
export function rarityTest(pathWords?: RegExp): WordTest {
  return ({ type, name, path }) =>
    has(/rarity|^comp$/, type) || has(RARITY_NAME, name) || Boolean(pathWords?.test(path));
}

/** A rarity whatever its path says. */
export const isNamedRarity = rarityTest();

/** The widest test, of which an item keeps only one part. */
export const isRarityLike = rarityTest(/rarity|comp/);

/** Firmware by its spawn code or path. */
export const isFiledAsFirmware: WordTest = ({ code, path }) => has(/firmware/, code, path);

/** Firmware by its part type too. */
export const isFirmware: WordTest = (texts) => isFiledAsFirmware(texts) || has(/firmware/, texts.type);

/** The part type is the word, or the path holds it. */
export const isFiledAs =
  (word: string): WordTest =>
  ({ type, path }) =>
    type === word || path.includes(word);

/** An augment by part type, path or spawn code. */
export const isAugment: WordTest = (texts) => isFiledAs('augment')(texts) || has(/augment/, texts.code);

/** A body itself: no accessory of one, and no base. */
export const isPlainBody: WordTest = ({ type }) => has(/body/, type) && !has(/accessory|base/, type);

/** The part in a weapon's slot, and not its accessory. */
export const isMainPart =
  (slot: RegExp): WordTest =>
  ({ type }) =>
    has(slot, type) && !has(/accessory/, type);

/** The accessory of a weapon's slot. */
export const isAccessory =
  (slot: RegExp): WordTest =>
  ({ type }) =>
    has(slot, type) && has(/accessory/, type);

/** A grip, and no foregrip. */
export const isGrip: WordTest = ({ type }) => has(/grip/, type) && !has(/foregrip/, type);

/** A weapon's stat modifier. */
export const isStatModifier: WordTest = ({ type }) => has(/stat/, type) && has(/modifier/, type);

/** A class mod's second perk. */
export const isSecondPerk: WordTest = ({ code }) => has(/stat2_|classmod\.stat2/, code);

/** A class mod's special perk. */
export const isSpecialPerk: WordTest = ({ code }) => has(/statspecial_|classmod\.statspecial/, code);

/** Any of an enhancement's stats. */
export const isEnhancementStat: WordTest = ({ type, path, code }) =>
  has(/stats/, path) || has(/stat/, type, code);

/** An enhancement's first stat, once the other two are ruled out. */
export const isFirstStat: WordTest = ({ code, path, type }) => has(/stat_/, code) || has(/stat/, path, type);

/** An enhancement's second stat. */
export const isSecondStat: WordTest = ({ code, path }) => has(/stat2_/, code) || has(/stats?2/, path);

/** An enhancement's third stat. */
export const isThirdStat: WordTest = ({ code, path }) => has(/stat3_/, code) || has(/stats?3/, path);

/** Among a shield's own parts: its body, which is its legendary part too. */
export const isShieldBody: WordTest = (texts) => isFiledAs('shield')(texts) || has(/part_body/, texts.code);

/** A shield's primary perk. */
export const isPrimary: WordTest = ({ code, path, name }) =>
  has(/_primary/, code) || has(/primary/, path, name);

/** A shield's secondary perk. */
export const isSecondary: WordTest = ({ code, path, name }) =>
  has(/_secondary/, code) || has(/secondary/, path, name);

/** Whether a number lies in a range, its ends included. */
export const isBetween = (number: number, first: number, last: number) => number >= first && number <= last;

/** The number behind the last colon of an id; NaN without one. */
export const lastNumberOf = (id: string) => numberIn(id.split(':').at(-1));

/** A record's number, unless its id puts it under another type; then NaN. */
export function numberUnder(typeId: number, { id, fullId }: ClassicPartRecord): number {
  const pieces = (id || fullId).split(':');
  const isOfType = pieces.length === 1 || (pieces.length === 2 && pieces[0] === String(typeId));
  return isOfType ? numberIn(pieces.at(-1)) : Number.NaN;
}
