import type { LinePart } from '../rules/line_part';

/** One part of a checked line and what the checks said about it. */
export interface ValidatedPart extends LinePart {
  /** Its place among all parts of the line, from 1. */
  readonly index: number;
  /** Whether the token names the item type to which the part belongs. */
  readonly isBaseComp: boolean;
  /** The key of the root that has the part. */
  readonly foundInRoot: string | null;
  /** The place of its token among the tokens of the part list without skin, from 0. */
  readonly patternTokenIndex: number;
  /** Its place among the numbers of a bracket list. */
  readonly withinArrayIndex: number | null;
  readonly isQuotedKeyPart: boolean;
  /** False for unknown parts and for those of a type whose parts the item can't have. */
  readonly rootMatches: boolean;
  readonly isValid: boolean;
  /** What the checks found wrong with it. */
  readonly validationIssue: string | null;
  /** Whether it stands where a part of another slot should. */
  readonly orderIssue: boolean;
  /** How it is called; only on parts that were found, and only when details were asked for. */
  readonly displaySerial?: string;
}

/** The same while its line is being checked. Each check reads what those before it noted. */
export type PartInCheck = ValidatedPart & {
  rootMatches: boolean;
  isValid: boolean;
  validationIssue: string | null;
  orderIssue: boolean;
  displaySerial?: string;
};
