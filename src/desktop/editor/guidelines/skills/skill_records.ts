/** A skill has up to five tiers, each a part of its own that is named like "Focus (Tier 2)". */
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';

export const MAX_POINTS = 5;

/** The class mods whose typed parts all count as skills. */
export const TYPED_SKILL_TYPES: readonly number[] = [254, 255];

/** Whether every typed part of a type counts as a skill. */
export const hasTypedSkills = (typeId: number) => TYPED_SKILL_TYPES.includes(typeId);

/** A name without the tier at its end. */
export const withoutTier = (name: string) => name.replace(/\s*\(tier\s+\d+\)\s*$/i, '').trim();

/** The skill to which a record belongs. */
export const skillNameOf = ({ skillName, name }: ClassicPartRecord) => withoutTier(skillName || name);

/** The tier that a record's name states. */
export function tierOf({ name }: ClassicPartRecord): number | undefined {
  const [, digits] = /\(tier\s+(\d+)\)/i.exec(name) ?? [];
  return digits ? Number(digits) : undefined;
}
