import type { ClassicPartRecord } from '../../../host_catalogue/catalogue';
import { BASE_BODIES, SHARED_TYPE, SKILLCRAFT } from '../../../host_catalogue/type_ids';
import {
  byWords,
  has,
  isFiledAsFirmware,
  lastNumberOf,
  numberUnder,
  textsOf,
  type WordTest,
} from '../../record_words';
import { addAnyOf, safeAddPart } from '../adding';
import {
  candidatesOf,
  type Generation,
  isAnyWeapon,
  mayBeOwnRarity,
  ownParts,
  partOf,
  partsFromType,
  recordsOfType,
} from '../generation';
import { getRandomItem } from '../random';
import { ensureBaseBody } from './base_body';
import { addFirstRarity, holds, isInAnyRaritySection } from './common_rules';

const SHARED = SHARED_TYPE.enhancement;

const saysStats: WordTest = ({ path, type }) => has(/stats/, path) || has(/stat/, type);

/** Gives an enhancement what it lacks of rarity, base body, stat and firmware. */
export function applyEnhancementRules(item: Generation): void {
  for (const complete of [ensureRarity, ensureBaseBody, ensureStat, ensureFirmware]) complete(item);
}

function ensureRarity(item: Generation): void {
  const isRarity = (record: ClassicPartRecord) =>
    mayBeOwnRarity(item, record) && isInAnyRaritySection(textsOf(record));
  if (!ownParts(item).some(({ record }) => isRarity(record))) addFirstRarity(item, isRarity, item.typeId);
}

function ensureStat(item: Generation): void {
  const held = partsFromType(item, SHARED).filter(({ part }) => !BASE_BODIES.includes(part.value));
  if (holds(held, (texts) => saysStats(texts) && !isFiledAsFirmware(texts))) return;
  const others = recordsOfType(item, SHARED).filter(
    (record) => !BASE_BODIES.includes(numberUnder(SHARED, record)) && !isFiledAsFirmware(textsOf(record)),
  );
  const stats = others.filter(byWords((texts) => saysStats(texts) || !has(/main body/, texts.path)));
  const part = partOf(item, getRandomItem(stats, item.random) ?? others[0], SHARED);
  if (part && !BASE_BODIES.includes(part.value)) safeAddPart(item, part);
}

function ensureFirmware(item: Generation): void {
  if (isAnyWeapon(item) || holds(partsFromType(item, SHARED), isFiledAsFirmware)) return;
  const sorted = candidatesOf(item, 'firmware247');
  addAnyOf(item, sorted.length ? sorted : recordsOfType(item, SHARED).filter(mayBeFirmware), SHARED);
}

/** The firmware "Skillcraft" does not always say that it is one. */
function mayBeFirmware(record: ClassicPartRecord): boolean {
  const texts = textsOf(record);
  const hasItsNumber =
    lastNumberOf(record.fullId || record.id) === SKILLCRAFT[SHARED] && (record.typeId || SHARED) === SHARED;
  return isFiledAsFirmware(texts) || has(/skillcraft/, texts.code, texts.name) || hasItsNumber;
}
