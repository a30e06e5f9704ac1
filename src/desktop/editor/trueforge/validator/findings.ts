import type { ValidatedPart } from './validated_part';

/** Something that a check found wrong with a line. */
export interface Finding {
  readonly kind: FindingKind;
  readonly text: string;
}

export type FindingKind =
  | 'no composition'
  | 'several compositions'
  | 'duplicate'
  | 'several firmware'
  | 'foreign part'
  | 'no rules'
  | 'slot order'
  | 'tier order'
  | 'exclusion'
  | 'prerequisite'
  | 'tag cap'
  | 'missing in slot'
  | 'too many in slot'
  | 'missing accessory'
  | 'too many accessories'
  | 'failed check';

interface Weight {
  /** Which of a result's flags it raises. */
  readonly flag?: 'orderFail' | 'exclusionFail' | 'prereqFail';
  /** Where a result lists it; among its issues unless told otherwise. */
  readonly listedAs?: 'tags' | 'tags and issues' | 'exclusions';
  /** Whether no item of the game can have it. Parts of other types are normal in modded items. */
  readonly isHard?: true | 'unless relaxed';
  /** Whether filling or emptying slots would not mend the line. */
  readonly isStructural?: true;
}

const WEIGHTS: Readonly<Record<FindingKind, Weight>> = {
  'no composition': { isHard: true },
  'several compositions': { isHard: true, isStructural: true },
  duplicate: { isHard: true, isStructural: true },
  'several firmware': { isHard: true, isStructural: true },
  'foreign part': { isHard: 'unless relaxed', isStructural: true },
  'no rules': { flag: 'prereqFail', isHard: true },
  'slot order': { flag: 'orderFail' },
  'tier order': { flag: 'prereqFail' },
  exclusion: { flag: 'exclusionFail', listedAs: 'exclusions' },
  prerequisite: { flag: 'prereqFail', listedAs: 'tags' },
  'tag cap': { flag: 'prereqFail', listedAs: 'tags and issues' },
  'missing in slot': { flag: 'prereqFail', isHard: true },
  'too many in slot': { flag: 'prereqFail', isHard: true, isStructural: true },
  'missing accessory': { isHard: true },
  'too many accessories': { isHard: true, isStructural: true },
  'failed check': { flag: 'prereqFail', isHard: true },
};

/** The findings as a result lists them. */
export function listFindings(findings: readonly Finding[]) {
  const textsOf = (...lists: readonly Weight['listedAs'][]) =>
    findings.filter(({ kind }) => lists.includes(WEIGHTS[kind].listedAs)).map(({ text }) => text);
  return {
    validationIssues: textsOf(undefined, 'tags and issues'),
    tagErrors: textsOf('tags', 'tags and issues'),
    exclusionErrors: textsOf('exclusions'),
  };
}

/** Whether any finding raises a flag. */
export const isFlagged = (findings: readonly Finding[], flag: NonNullable<Weight['flag']>) =>
  findings.some(({ kind }) => WEIGHTS[kind].flag === flag);

/** The parts of a line by how far the game data know them; in the Modded builder only unknown ones are missing. */
export function partitionValidatedPartsForModdedDecode<P extends ValidatedPart>(
  parts: readonly P[],
  isRelaxed: boolean,
) {
  const unknownParts = parts.filter(({ found }) => !found);
  return {
    unknownParts,
    foreignRootParts: parts.filter(({ found, rootMatches }) => found && !rootMatches),
    missingParts: isRelaxed ? unknownParts : parts.filter(({ rootMatches }) => !rootMatches),
  };
}

const isDuplicate = ({ validationIssue }: ValidatedPart) => /duplicate part/i.test(validationIssue ?? '');

/** Why no item of the game can be like this line; empty when one can. */
export function classifyHardFailReasons(
  parts: readonly ValidatedPart[],
  findings: readonly Finding[],
  isRelaxed: boolean,
): string[] {
  const { missingParts } = partitionValidatedPartsForModdedDecode(parts, isRelaxed);
  const missing = missingParts.length;
  const exclusions = findings.filter(({ kind }) => kind === 'exclusion').length;
  const isHard = ({ kind }: Finding) =>
    WEIGHTS[kind].isHard === true || (WEIGHTS[kind].isHard === 'unless relaxed' && !isRelaxed);
  const broken = parts.filter((part) => missingParts.includes(part) || isDuplicate(part)).length;
  const reasons = [
    missing && `${isRelaxed ? 'Unknown tokens' : 'Missing or root-mismatched parts'} (${missing})`,
    ...findings.filter(isHard).map(({ text }) => text),
    exclusions && `Exclusion conflicts detected (${exclusions})`,
    broken && `Structural part validation failures (${broken})`,
    !parts.length && 'No parts found in serial',
  ];
  return [...new Set(reasons.filter((reason) => typeof reason === 'string'))];
}

/** Whether a line is so broken that offering parts for its slots would lead the user astray. */
export function serialHasStructuralSlotPickerBlockers(
  missingParts: readonly ValidatedPart[],
  findings: readonly Finding[],
): boolean {
  return missingParts.length > 0 || findings.some(({ kind }) => WEIGHTS[kind].isStructural);
}
