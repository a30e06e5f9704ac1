import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import type { SlotCandidate } from '../names/slot_candidates';
import type { CompRules } from '../rules/model';
import type { Finding, FindingKind } from './findings';
import type { PartInCheck } from './validated_part';

/** A line whose parts are all known, while it is being checked. */
export interface Inspection {
  readonly data: GameDataRecord;
  readonly root: RootDefinition;
  readonly parts: readonly PartInCheck[];
  /** Whether a part out of place counts as invalid. */
  readonly enforceCanonicalOrder: boolean;
  readonly findings: Finding[];
  /** The tags that the composition and the valid parts put into play, in lower case. */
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
  enforceCanonicalOrder = false,
): Inspection {
  const empty = {
    findings: [],
    tagPool: new Set<string>(),
    missingRequiredSlots: [],
    extraOptionalSlots: [],
  };
  return { data, root, parts, enforceCanonicalOrder, ...empty };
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
