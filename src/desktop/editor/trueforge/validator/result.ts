import type { SlotConstraintDiagnostic } from '../rules/slot_options';
import type { MissingSlot, OpenSlot } from './inspection';
import type { LootNotes } from './loot_notes';
import type { DecodeNote, NOT_CHECKED, ValidationClass } from './outcome';
import type { LineHead } from './read_line';
import type { ValidatedPart } from './validated_part';

/**
 * What came of checking one item-code line. Results are kept and shared, so nobody changes one. Tools outside the page
 * get them too, so a field may have no reader here.
 */
export interface SerialValidationResult {
  /** The number that the caller gave the line, if any. */
  readonly index?: number;
  /** Whether the item could exist; in relaxed mode, whether the game would load it. */
  readonly valid: boolean;
  /** What is wrong, in a few words; null when nothing is, and when only the details can tell. */
  readonly error: string | null;
  /** Null when nothing could be looked at. Even with details there may be no verdict: `isJudged` tells. */
  readonly details: SerialValidationDetails | null;
  /** Whether the details are missing because the text is no item-code line. */
  readonly isNoCode?: true;
}

export interface SerialValidationDetails
  extends Pick<LineHead, 'rootSerial' | 'rootSerialKey' | 'level' | 'seed' | 'seed2'>,
    LootNotes {
  readonly inputSerial: string;
  /** Both empty when the game data lack the item's type; then no part was looked at. */
  readonly rootKey: string;
  readonly rootName: string;
  readonly totalParts: number;
  readonly partsFound: number;
  readonly partsNotFound: number;
  readonly unknownPartsCount: number;
  readonly foreignRootPartsCount: number;
  /** Whether the line was judged as a modded item. */
  readonly moddedRelaxedValidation: boolean;
  /** In relaxed mode, what to tell about unknown and borrowed parts. */
  readonly moddedDecodeNote: readonly DecodeNote[] | null;
  readonly missingParts: readonly MissingPart[];
  /** In relaxed mode, the parts of other item types. */
  readonly foreignRootParts?: readonly Pick<ValidatedPart, 'index' | 'serial' | 'rootSerial' | 'partKey'>[];
  /** Whether the class means that the game itself never makes such an item. */
  readonly isModded: boolean;
  /** Not checked when the game data lack the item's type, or files that may speak for it. */
  readonly validationClass: ValidationClass | typeof NOT_CHECKED;
  readonly classificationReasons: readonly string[];
  readonly orderFail: boolean;
  readonly tagDepFail: boolean;
  readonly exclusionFail: boolean;
  readonly prereqFail: boolean;
  readonly hardFailReasons: readonly string[];
  /** The same item with its parts in the game's order, when that is what it lacks. */
  readonly reorderedSerial: string | null;
  readonly tagErrors: readonly string[];
  readonly exclusionErrors: readonly string[];
  readonly validationIssues: readonly string[];
  readonly slotConstraintDiagnostics: readonly SlotConstraintDiagnostic[];
  /** Whether the line is so broken that no parts are offered for its slots. */
  readonly suppressSlotRepairPickers: boolean;
  readonly missingRequiredSlots: readonly MissingSlot[];
  readonly extraOptionalSlots: readonly OpenSlot[];
  /** All parts, unknown ones last; only when asked for. */
  readonly validatedParts?: readonly ValidatedPart[];
}

type MissingPart = Pick<ValidatedPart, 'index' | 'serial' | 'rootSerial'> & {
  readonly reason: 'Root serial mismatch' | 'Part not found';
};
