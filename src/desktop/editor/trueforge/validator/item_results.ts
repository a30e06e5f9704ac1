/**
 * What lists of items ask again and again of every item that they show. Each item is checked once for the
 * loaded game data; new data forget all answers.
 */
import type { GameDataRecord } from '../../gamedata/record';
import { recent, remembered } from '../../gamedata/remembered';
import {
  NO_ITEM_CODE,
  NOT_CHECKED,
  SERIAL_VALIDATION_CLASS,
  type Unjudged,
  type ValidationClass,
} from './outcome';
import type { SerialValidationResult } from './result';
import { validateSerialCore } from './validate_serial';

type Results = Map<string, SerialValidationResult>;

const known = new WeakMap<GameDataRecord, Record<'game' | 'modded', Results>>();

/** More than most saves hold; beyond that the oldest answers go. */
const REMEMBERED_RESULTS = 8000;

/** The result of checking a line, with its parts; worked out at the first question. */
export function getOrValidateSerialResult(
  data: GameDataRecord | null,
  line: string,
  { moddedRelaxedValidation = false } = {},
): SerialValidationResult {
  const key = line.trim();
  if (!key) return { valid: false, error: 'Empty serial', details: null };
  if (!data) return validateSerialCore(data, key);
  const results = remembered(known, data, () => ({ game: new Map(), modded: new Map() }));
  return recent(results[moddedRelaxedValidation ? 'modded' : 'game'], key, REMEMBERED_RESULTS, () =>
    validateSerialCore(data, key, { moddedRelaxedValidation, includePartDetails: true }),
  );
}

/** The class of a result, or why it has none. */
export const getValidationClassFromResult = ({
  details,
  isNoCode,
}: SerialValidationResult): ValidationClass | Unjudged =>
  details?.validationClass ?? (isNoCode ? NO_ITEM_CODE : NOT_CHECKED);

/** Whether a result holds a verdict, good or bad. */
export const isJudged = ({ details }: Pick<SerialValidationResult, 'details'>) =>
  details !== null && details.validationClass !== NOT_CHECKED;

export type ItemStatus = 'Valid' | 'Reorder to make vuzed' | 'Invalid';

/** How a checked item is marked in lists. */
export function getValidatorStatusLabelFromResult({ valid, details }: SerialValidationResult): ItemStatus {
  if (valid) return 'Valid';
  const isOutOfOrder = details?.validationClass === SERIAL_VALIDATION_CLASS.FAIL_ORDER;
  return isOutOfOrder ? 'Reorder to make vuzed' : 'Invalid';
}

/** How an item is marked in lists, judged as an item of the game. */
export const getValidatorValidStatus = (data: GameDataRecord | null, line: string): ItemStatus =>
  getValidatorStatusLabelFromResult(getOrValidateSerialResult(data, line));

/** The line of an item that only lacks the right order, put in order; null for all others. */
export const getReorderedSerialForFailOrder = (data: GameDataRecord | null, line: string): string | null =>
  getOrValidateSerialResult(data, line).details?.reorderedSerial ?? null;
