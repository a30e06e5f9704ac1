/** An enhancement's base body: one of five shared parts, each of which stands for a rarity. */

import { BASE_BODIES, SHARED_TYPE } from '../../../host_catalogue/type_ids';
import { has, isNamedRarity, RARITY_NAME, textsOf } from '../../record_words';
import { addPartFromCategory, safeAddPart } from '../adding';
import {
  candidatesOf,
  type Generation,
  type HeldPart,
  listedRecord,
  mayBeOwnRarity,
  ownParts,
  partOf,
  type RandomPart,
} from '../generation';

const SHARED = SHARED_TYPE.enhancement;
const DEFAULT_BODY = 78;

/** `rarity` is the number of the item's own rarity part; the words and marks serve where it has another. */
const TIERS = [
  { body: 80, rarity: 5, word: /^(?!.*uncommon).*common/, marks: /(comp|body)_01/ },
  { body: 79, rarity: 6, word: /uncommon/, marks: /(comp|body)_02/ },
  { body: 78, rarity: 7, word: /rare/, marks: /(comp|body)_03/ },
  { body: 77, rarity: 8, word: /epic/, marks: /(comp|body)_04/ },
  { body: 76, rarity: 9, word: /legendary/, marks: /(comp|body)_05/ },
];

const isBaseBody = (part: RandomPart | undefined) =>
  part?.type === 'typed' && part.typeId === SHARED && BASE_BODIES.includes(part.value);

const hasBaseBody = (item: Generation) => item.randomParts.some(isBaseBody);

function matchingBody(rarity: HeldPart | undefined): number | undefined {
  if (!rarity) return undefined;
  const { name, code } = textsOf(rarity.record);
  const tier =
    TIERS.find((tier) => tier.rarity === rarity.part.value) ??
    TIERS.find(({ word, marks }) => has(word, name, code) || has(marks, code));
  return tier?.body;
}

/** The bodies that the catalogue lists, the preferred ones first. */
function listedBodies(item: Generation, ...preferred: (number | undefined)[]): RandomPart[] {
  return [...new Set([...preferred, ...BASE_BODIES])].flatMap((value) =>
    value && listedRecord(item, SHARED, value) ? [{ type: 'typed', typeId: SHARED, value }] : [],
  );
}

const ownRarityCandidates = (item: Generation) =>
  ownParts(item).filter(({ record }) => mayBeOwnRarity(item, record));

/** Any candidate of the slot; else the body of the item's rarity; else one that the rules for adding refuse. */
export function ensureBaseBody(item: Generation): void {
  if (hasBaseBody(item)) return;
  const rarity = ownRarityCandidates(item).find(({ record }) => {
    const { type, name } = textsOf(record);
    return candidatesOf(item, 'rarity').includes(record) || has(/rarity/, type) || has(RARITY_NAME, name);
  });
  const target = matchingBody(rarity);
  // Its answer proves nothing: the slot takes any part with "base" in its path for a body.
  addPartFromCategory(item, 'baseBody247', { required: true });
  if (hasBaseBody(item) || listedBodies(item, target).some((body) => safeAddPart(item, body))) return;
  const candidate = partOf(item, candidatesOf(item, 'baseBody247')[0]);
  const forced = isBaseBody(candidate) ? candidate : listedBodies(item, target, DEFAULT_BODY)[0];
  if (forced) item.randomParts.push(forced);
}

/** A base body is named after its rarity and so falls to the rule of one rarity. This puts the matching one back. */
export function restoreBaseBody(item: Generation): void {
  if (hasBaseBody(item)) return;
  const rarity = ownRarityCandidates(item).find(
    ({ part, record }) => part.type === 'simple' && isNamedRarity(textsOf(record)),
  );
  const [body] = listedBodies(item, matchingBody(rarity));
  if (body) item.randomParts.push(body);
  else console.warn(`[QELT] random item: the catalogue has no base body for type ${item.typeId}`);
}
