/** How candidates are offered: their order, labels and colours. */
import { lowerText } from '../../../../shared/text';
import { getReleaseNewPartSets } from '../../gamedata/lookup/new_parts';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import type { ClassicItem } from '../../host_catalogue/lookup';
import { numberIn } from '../../host_catalogue/records';
import { SHARED_TYPE } from '../../host_catalogue/type_ids';
import type { Candidate } from '../candidates/lookup';
import type { SkillGroupInfo } from '../skills/skill_groups';
import { MAX_POINTS } from '../skills/skill_records';

/** What an option stands for. */
export type OptionValue =
  | { id: string; typeId: number; fullId: string; name: string }
  | (Omit<SkillGroupInfo, 'name'> & { skillName: string; isSkillGroup: true });

export interface Offer {
  data: OptionValue;
  /** `data` as JSON, by which two offers are compared. */
  value: string;
  label: string;
  rarityColor: string;
  isNew: boolean;
}

const UNKNOWN = 'Unknown';
const PLAIN_COLOR = '#b0d4fa';
const PEARL_COLOR = '#00E5FF';
const PEARL_IDS = /^(1:(5[1-9]|60)|11:82|25:82|6:78)$/;
const PEARL_CODES =
  /pearl_(damage|reload|firerate|handling|normal|shock|radiation|corrosive|cryo|fire)|comp_05_legendary_(eigenburst|conflux|handcannon)/i;

/** In the order in which the words are looked for. */
const RARITY_COLORS = Object.entries({
  legendary: '#FFD700',
  epic: '#DDA0DD',
  rare: '#87CEEB',
  uncommon: '#90EE90',
  common: '#E0E0E0',
});

const SHIELD_FAMILIES: Readonly<Record<number, string>> = {
  [SHARED_TYPE.energyShield]: 'Energy Shield',
  [SHARED_TYPE.armorShield]: 'Armor Shield',
  [SHARED_TYPE.shield]: 'Shield Perks',
};

/** The colour of a part's rarity, which without one its name may tell. */
export function getRarityColor({ fullId, id, spawnCode, rarity, name }: ClassicPartRecord): string {
  if (PEARL_IDS.test(fullId || id) || PEARL_CODES.test(spawnCode)) return PEARL_COLOR;
  const text = lowerText(rarity || name);
  return RARITY_COLORS.find(([word]) => text.includes(word))?.[1] ?? PLAIN_COLOR;
}

/** Whether the latest release brought a part. */
export function isNewPart(fullId: string, record?: ClassicPartRecord): boolean {
  const { serialIds, partKeys } = getReleaseNewPartSets();
  return serialIds.has(fullId) || partKeys.has(lowerText(record?.spawnCode.split('.').at(-1)));
}

function numberText({ fullId, id }: ClassicPartRecord): string {
  const last = (text: string) => text.slice(text.lastIndexOf(':') + 1);
  return (fullId.includes(':') ? last(fullId) : id || fullId) || last(id);
}

/** One line about a part: how the item would write it, what it is, and whose. */
export function formatPartForDropdown(item: ClassicItem, record: ClassicPartRecord): string {
  const typeId = record.typeId || item.typeId;
  const text = numberText(record);
  const number = Number.isNaN(numberIn(text)) ? text : numberIn(text);
  const [main, detail, family] = describe(item, record, typeId);
  const reference = typeId === item.typeId ? number : `${typeId}:${number}`;
  return `${reference} - ${main || record.name || UNKNOWN}${detail ? ` - ${detail}` : ''}${family ? ` [${family}]` : ''}`;
}

type Description = [main?: string, detail?: string, family?: string];

function describe({ catalogue }: ClassicItem, record: ClassicPartRecord, typeId: number): Description {
  const { name, stats, description } = record;
  const type = catalogue.typeIdMap.get(typeId);
  const typeName = type?.name || type?.category;
  if (SHIELD_FAMILIES[typeId]) return [record.modelName, stats, SHIELD_FAMILIES[typeId]];
  if (typeId === SHARED_TYPE.enhancement) return [description || stats, '', 'Universal enhancements'];
  if (typeId === SHARED_TYPE.grenade) {
    const isForAll = /^(payload|augment|stats?)$/i.test(record.partType);
    return [name, stats || description, (!isForAll && typeName) || 'Grenade/Ordnance'];
  }
  return [name, '', [record.manufacturer, type && (record.weaponType || typeName)].filter(Boolean).join(' ')];
}

function sortKey(candidate: Candidate): string {
  const { modelName, description } = 'tiers' in candidate ? ({} as Partial<ClassicPartRecord>) : candidate;
  const isEnhancement = candidate.typeId === SHARED_TYPE.enhancement;
  const own = SHIELD_FAMILIES[candidate.typeId] ? modelName : isEnhancement && description;
  return lowerText(own || candidate.name || UNKNOWN);
}

function skillOffer({ name, tiers, typeId, limiter: most }: SkillGroupInfo): Offer {
  const limiter = most || MAX_POINTS;
  const data = { skillName: name, tiers, typeId, limiter, isSkillGroup: true as const };
  const label = `${name} (Max ${limiter})`;
  return { data, value: JSON.stringify(data), label, rarityColor: PLAIN_COLOR, isNew: false };
}

function partOffer(item: ClassicItem, record: ClassicPartRecord): Offer {
  const [id, typeId] = [numberText(record), record.typeId || item.typeId];
  const data = { id, typeId, fullId: record.fullId || `${typeId}:${id}`, name: record.name || UNKNOWN };
  return {
    data,
    value: JSON.stringify(data),
    label: formatPartForDropdown(item, record),
    rarityColor: getRarityColor(record),
    isNew: isNewPart(data.fullId, record),
  };
}

/** The candidates as options, in the order of their names. */
export function offersOf(item: ClassicItem, candidates: readonly Candidate[]): Offer[] {
  const { compare } = new Intl.Collator();
  return candidates
    .map((candidate) => ({ candidate, key: sortKey(candidate) }))
    .sort((a, b) => compare(a.key, b.key))
    .map(({ candidate }) => ('tiers' in candidate ? skillOffer(candidate) : partOffer(item, candidate)));
}

/** An offer where there is only room for plain text. */
export const displayText = ({ isNew, label }: Offer) => (isNew ? `NEW! ${label}` : label);
