import { SHARED_TYPE } from '../../../host_catalogue/type_ids';
import { byWords, has, isFiledAsFirmware, isFirmware, isSecondPerk, type WordTest } from '../../record_words';
import { addAnyOf, addFromCandidates, addPartFromCategory, addRecord } from '../adding';
import {
  candidatesOf,
  type Generation,
  isAnyWeapon,
  ownParts,
  partsFromType,
  recordsOfType,
} from '../generation';
import { drawDistinct, type Range, randomIn } from '../random';
import { addFirstRarity, holds, isInRaritySection, isSkillPart } from './common_rules';

const SHARED = SHARED_TYPE.classMod;
const SKILL_COUNT: Range = [1, 3];

const isBody: WordTest = ({ type, path }) =>
  has(/body/, type, path) && !has(/accessory|legendary|special/, type);
const saysPerk: WordTest = ({ type, path, code }) => has(/perk/, type, path) || has(/stat/, code);

/** Gives a class mod what it lacks of rarity, body, perks, firmware and skills. */
export function applyClassModRules(item: Generation): void {
  for (const complete of [ensureRarity, ensureBody, ensurePerks, ensureFirmware, ensureSkills])
    complete(item);
}

function ensureRarity(item: Generation): void {
  if (holds(ownParts(item), (texts) => isInRaritySection(texts) && !isSkillPart(texts))) return;
  addFirstRarity(item, byWords(isInRaritySection), item.typeId);
}

function ensureBody(item: Generation): void {
  const own = ownParts(item).filter(({ record }) => record.typeId === item.typeId);
  if (holds(own, isBody)) return;
  if (candidatesOf(item, 'body').length) addPartFromCategory(item, 'body', { required: true });
  else addRecord(item, recordsOfType(item).find(byWords(isBody)), item.typeId);
}

/** A second perk counts as a first one too. */
function ensurePerks(item: Generation): void {
  const held = partsFromType(item, SHARED);
  const hasFirst = holds(held, (texts) => !isFiledAsFirmware(texts) && saysPerk(texts));
  const hasSecond = holds(held, (texts) => isSecondPerk(texts) && !has(/firmware/, texts.code));
  if (!hasFirst) addFromCandidates(item, 'stat234');
  if (!hasSecond) addFromCandidates(item, 'stat2_234');
  if (hasFirst || hasSecond) return;
  const slot = (['stat234', 'stat2_234'] as const).find((category) => candidatesOf(item, category).length);
  if (slot) addPartFromCategory(item, slot);
  else addAnyShared(item, (texts) => !isFirmware(texts) && (saysPerk(texts) || has(/perk/, texts.name)));
}

function ensureFirmware(item: Generation): void {
  if (isAnyWeapon(item) || holds(partsFromType(item, SHARED), isFirmware)) return;
  if (candidatesOf(item, 'firmware234').length) addPartFromCategory(item, 'firmware234');
  else addAnyShared(item, (texts) => isFirmware(texts) || has(/firmware/, texts.name));
}

function addAnyShared(item: Generation, test: WordTest): void {
  addAnyOf(item, recordsOfType(item, SHARED).filter(byWords(test)), SHARED);
}

function ensureSkills(item: Generation): void {
  if (holds(ownParts(item), isSkillPart)) return;
  if (candidatesOf(item, 'skills').length) addPartFromCategory(item, 'skills', { required: true });
  else addListedSkills(item);
}

function addListedSkills(item: Generation): void {
  const skills = recordsOfType(item).filter(
    byWords((texts) => isSkillPart(texts) || has(/tier/, texts.name)),
  );
  for (const skill of drawDistinct(skills, randomIn(SKILL_COUNT, item.random), item.random)) {
    addRecord(item, skill, item.typeId);
  }
}
