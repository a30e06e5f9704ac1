import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import type { SlotCandidate } from '../names/slot_candidates';
import type { CompRules } from '../rules/model';
import type { Finding, FindingKind } from './findings';
import type { PartInCheck } from './validated_part';

export interface CheckOptions {
  /** Lets parts out of place count as invalid. */
  readonly enforceCanonicalOrder?: boolean;
  /** Does not list the parts that slots could take, which is most of the work and no part of the verdict. */
  readonly skipSlotOffers?: boolean;
  /** Hears of each part of a slot that holds too many, with words for it. */
  readonly onExcess?: (part: PartInCheck, issue: string) => void;
}

/** A line whose parts are all known, while it is being checked. */
export interface Inspection extends CheckOptions {
  readonly data: GameDataRecord;
  readonly root: RootDefinition;
  readonly parts: readonly PartInCheck[];
  readonly findings: Finding[];
  /** The tags in play, in lower case: see `checkTags` for whose they are. */
  readonly tagPool: Set<string>;
  readonly missingRequiredSlots: MissingSlot[];
  readonly extraOptionalSlots: OpenSlot[];
}

/** The same with the rules of its composition. */
export type RuledInspection = Inspection & { readonly rules: CompRules };

export interface SlotToFill {
  /** As the rules write it. */
  readonly slotName: string;
  readonly normalizedSlot: string;
  readonly current: number;
  /** Whether the slot takes accessories. */
  readonly compatibility: boolean;
  readonly candidates: readonly SlotCandidate[];
  /** Whether the validator fails the item once it has one of the candidates. */
  readonly makesModded: boolean;
}

/** A slot that needs more parts. */
export interface MissingSlot extends SlotToFill {
  readonly required: number;
  readonly missing: number;
}

/** A slot that may take more parts. */
export interface OpenSlot extends SlotToFill {
  readonly max: number;
}

/** A line of which nothing is checked yet. */
export function inspectionOf(
  data: GameDataRecord,
  root: RootDefinition,
  parts: readonly PartInCheck[],
  options: CheckOptions = {},
): Inspection {
  const empty = {
    findings: [],
    tagPool: new Set<string>(),
    missingRequiredSlots: [],
    extraOptionalSlots: [],
  };
  return { ...options, data, root, parts, ...empty };
}

export function report({ findings }: Inspection, kind: FindingKind, text: string): void {
  findings.push({ kind, text });
}

/** Fails a part for the given reason, which takes the place of earlier ones. */
export function fail(part: PartInCheck, reason: string): void {
  part.isValid = false;
  part.validationIssue = reason;
}

/** Adds to what is wrong with a part. */
export function note(part: PartInCheck, issue: string): void {
  part.validationIssue = part.validationIssue ? `${part.validationIssue}; ${issue}` : issue;
}
