import type { DepEntry } from '../../gamedata/record';

/** One part of an item-code line, as far as the game data know it. */
export interface LinePart {
  readonly found: boolean;
  /** The part's entry in the game data. */
  readonly foundPart: DepEntry | null;
  readonly partKey: string | null;
  /** Slot key; "unknown" for parts that are not found. */
  readonly partType: string;
  /** False once a check has failed the part. */
  readonly isValid?: boolean;
  /** The part number; the token as written for a quoted key or an unreadable number. */
  readonly serial: number | string;
  /** The item type that the token names. */
  readonly rootSerial: number | null;
  /** Whether the part shares a bracket list with others. */
  readonly isArrayBlock: boolean;
  /** Tells the bracket lists of a line apart. */
  readonly arrayBlockKey: string | null;
  /** The token as written. */
  readonly rawPatternText: string;
}
