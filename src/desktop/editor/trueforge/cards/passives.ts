/** The passives of class mods add points to the skills of one character. */

import { partNumber } from '../../gamedata/index';
import { getSkillImageUrl } from '../../gamedata/lookup/icons';
import { getPassiveUiresourcesIconUrl } from '../../gamedata/lookup/skills';
import type { DepEntry, GameDataRecord, RootDefinition } from '../../gamedata/record';
import { ownerNumberOf } from '../rules/part_lookup';
import { type Skill, skillOf } from '../stats/ui_stats';

/** The number of a class mod's root → what skill trees call its character. */
const CHARACTERS: ReadonlyMap<number | null, readonly string[]> = new Map([
  [254, ['siren', 'vex']],
  [255, ['paladin']],
  [256, ['rafa']],
  [259, ['harlowe']],
  [402, ['loveless']],
  [404, ['robodealer']],
]);

const isClassMod = ({ key }: RootDefinition) => /classmod/i.test(key);

/** Whether a passive is of no use to a class mod: by its skill's character, else by the root that lists it. */
export function isOfOtherCharacter(data: GameDataRecord, root: RootDefinition, part: DepEntry): boolean {
  const names = isClassMod(root) && CHARACTERS.get(root.serialIndex);
  if (!names || partNumber(part) === null) return false;
  const character = skillOf(part, data)?.character;
  if (character) return !names.includes(character.toLowerCase());
  return (ownerNumberOf(data, part) ?? root.serialIndex) !== root.serialIndex;
}

export interface PassiveInfo {
  readonly skill: Skill | null;
  readonly iconUrl: string | undefined;
  /** The numbers by which a passive without a skill can be looked up. */
  readonly rootNumber: number | null;
  readonly number: number | null;
}

/** What is known about a passive on the card of a root. */
export function passiveInfo(data: GameDataRecord, root: RootDefinition, part: DepEntry): PassiveInfo {
  const skill = skillOf(part, data);
  const picture = skill?.character ? getSkillImageUrl(skill.name, skill.character) : undefined;
  return {
    skill,
    iconUrl: getPassiveUiresourcesIconUrl(part, data) ?? picture,
    rootNumber: ownerNumberOf(data, part) ?? (isClassMod(root) ? root.serialIndex : null),
    number: partNumber(part),
  };
}
