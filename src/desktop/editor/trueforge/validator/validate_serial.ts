import { errorText } from '../../../../shared/text';
import { lacksTable } from '../../gamedata/load/file_set';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { rootNameOf } from '../names/root_names';
import { computeValidatorPartDisplaySerial } from '../names/validated_part_name';
import { sortArrayBlockRunsByDependency, sortPartsByCanonicalAndDependencyOrder } from '../rules/part_order';
import { buildSlotConstraintDiagnostics } from '../rules/slot_options';
import { buildReorderedSerialWithArrayBlocks } from '../text/rebuilt_line';
import {
  classifyHardFailReasons,
  isFlagged,
  listFindings,
  partitionValidatedPartsForModdedDecode,
  serialHasStructuralSlotPickerBlockers,
} from './findings';
import type { CheckOptions } from './inspection';
import { lootNotesOf } from './loot_notes';
import {
  buildModdedDecodeSummaryNote,
  NOT_CHECKED,
  resolveSerialValidationOutcome,
  SERIAL_VALIDATION_CLASS,
} from './outcome';
import { type ReadLine, readLine, rootOfLine } from './read_line';
import { ownPart, resolveParts } from './resolve_parts';
import type { SerialValidationDetails, SerialValidationResult } from './result';
import { runChecks } from './run_checks';
import type { PartInCheck } from './validated_part';

interface ValidationOptions extends CheckOptions {
  /** A number of the caller's own for the line; it comes back in the result. */
  readonly index?: number;
  /** Judges a modded item: parts of other item types are expected, order and tags only commented on. */
  readonly moddedRelaxedValidation?: boolean;
  /** Adds the list of parts with their names. */
  readonly includePartDetails?: boolean;
  /** Does not look whether the parts would pass in another order. */
  readonly skipReorderTry?: boolean;
}

/** Checks whether an item could exist in the game: reads its item-code line and holds it against the game data. */
export function validateSerialCore(
  data: GameDataRecord | null,
  line: string,
  options: ValidationOptions = {},
): SerialValidationResult {
  const { index = 1 } = options;
  try {
    return { index, ...(data ? judgeLine(data, line, options) : failure('No data loaded')) };
  } catch (error) {
    return { index, ...failure(errorText(error)) };
  }
}

const failure = (error: string): SerialValidationResult => ({ valid: false, error, details: null });

/** Stands in for an item type that the game data lack. */
const NO_ROOT: RootDefinition = {
  key: '',
  serialIndex: null,
  inv: null,
  itembasename: null,
  basetype: null,
  manufacturer: null,
  depEntries: [],
  sourceFile: '',
  sourceFiles: [],
};

function judgeLine(data: GameDataRecord, line: string, options: ValidationOptions): SerialValidationResult {
  const read = readLine(line);
  if (typeof read === 'string') return { ...failure(read), isNoCode: true };
  const root = rootOfLine(data, read.head);
  const isPartial = lacksTable(data, 'inv');
  if (root) {
    const result = checkLine(data, root, line, read, options);
    return result.valid || !isPartial || options.moddedRelaxedValidation ? result : unjudged(result, PARTIAL);
  }
  const { rootSerial, rootSerialKey } = read.head;
  const error =
    rootSerial === null ? `Root key "${rootSerialKey}" not found` : `Root serial ${rootSerial} not found`;
  const result = checkLine(data, NO_ROOT, line, { ...read, partList: '' }, options);
  return unjudged(result, isPartial ? PARTIAL : error);
}

const PARTIAL = 'Some game data have not loaded';

/** What seems wrong with an item may only be missing in the game data: it has no verdict then. */
const unjudged = ({ details }: SerialValidationResult, error: string): SerialValidationResult => ({
  valid: false,
  error,
  details: details && {
    ...details,
    validationClass: NOT_CHECKED,
    hardFailReasons: [error],
    classificationReasons: [error],
    reorderedSerial: null,
    moddedDecodeNote: null,
    missingParts: [],
    validationIssues: [],
    tagErrors: [],
    exclusionErrors: [],
    missingRequiredSlots: [],
    extraOptionalSlots: [],
  },
});

function checkLine(
  data: GameDataRecord,
  root: RootDefinition,
  line: string,
  read: ReadLine,
  options: ValidationOptions,
): SerialValidationResult {
  const isRelaxed = options.moddedRelaxedValidation === true;
  const parts = resolveParts(data, read.partList, (number) => ownPart(data, root, number));
  const { findings, rules, missingRequiredSlots, extraOptionalSlots } = runChecks(data, root, parts, options);

  const { unknownParts, foreignRootParts, missingParts } = partitionValidatedPartsForModdedDecode(
    parts,
    isRelaxed,
  );
  const hardFailReasons = classifyHardFailReasons(parts, findings, isRelaxed);
  const exclusionFail = isFlagged(findings, 'exclusionFail');
  const prereqFail = isFlagged(findings, 'prereqFail');
  let orderFail = isFlagged(findings, 'orderFail');
  let tagDepFail = exclusionFail || prereqFail;

  const reordered =
    !hardFailReasons.length && (orderFail || tagDepFail) ? reorderedLine(root, read, parts) : null;
  const isCured = reordered !== null && !options.skipReorderTry && passes(data, reordered, options);
  // The other two flags stay: they tell which checks the line fails as it is written.
  if (isCured) [orderFail, tagDepFail] = [true, false];

  const [unknownPartsCount, foreignRootPartsCount] = [unknownParts.length, foreignRootParts.length];
  const outcome = resolveSerialValidationOutcome({
    hardFailReasons,
    orderFail,
    tagDepFail,
    moddedRelaxedValidation: isRelaxed,
    unknownPartsCount,
    foreignRootPartsCount,
  });
  const { validationClass, classificationReasons } = outcome;
  const suppressSlotRepairPickers = serialHasStructuralSlotPickerBlockers(missingParts, findings);
  const details: SerialValidationDetails = {
    inputSerial: line,
    rootSerial: read.head.rootSerial,
    rootSerialKey: read.head.rootSerialKey,
    rootKey: root.key,
    rootName: rootNameOf(root),
    level: read.head.level,
    seed: read.head.seed,
    seed2: read.head.seed2,
    totalParts: parts.length,
    partsFound: parts.filter(({ found, isValid }) => (isRelaxed ? found : isValid)).length,
    partsNotFound: missingParts.length,
    unknownPartsCount,
    foreignRootPartsCount,
    moddedRelaxedValidation: isRelaxed,
    moddedDecodeNote: isRelaxed
      ? buildModdedDecodeSummaryNote(unknownPartsCount, foreignRootPartsCount, root.key)
      : null,
    missingParts: missingParts.map(({ index, serial, rootSerial, found }) => ({
      index,
      serial,
      rootSerial,
      reason: found ? 'Root serial mismatch' : 'Part not found',
    })),
    isModded: !outcome.valid,
    validationClass,
    classificationReasons,
    orderFail,
    tagDepFail,
    exclusionFail,
    prereqFail,
    hardFailReasons,
    reorderedSerial: isCured || validationClass === SERIAL_VALIDATION_CLASS.FAIL_ORDER ? reordered : null,
    ...listFindings(findings),
    slotConstraintDiagnostics: rules ? buildSlotConstraintDiagnostics(root, rules) : [],
    suppressSlotRepairPickers,
    missingRequiredSlots: suppressSlotRepairPickers ? [] : missingRequiredSlots,
    extraOptionalSlots: suppressSlotRepairPickers ? [] : extraOptionalSlots,
    ...lootNotesOf(data, root, parts),
    ...(isRelaxed && { foreignRootParts }),
    ...(options.includePartDetails && { validatedParts: namedParts(data, parts) }),
  };
  return {
    valid: isRelaxed ? !unknownPartsCount && !hardFailReasons.length : outcome.valid,
    error: errorOf(details),
    details,
  };
}

/** The line with its parts in the game's order. */
function reorderedLine(root: RootDefinition, read: ReadLine, parts: readonly PartInCheck[]): string {
  const ordered = sortArrayBlockRunsByDependency(sortPartsByCanonicalAndDependencyOrder(parts, root));
  return buildReorderedSerialWithArrayBlocks(read.head.text, ordered) + read.skin;
}

/** Whether nothing at all is wrong with a line, parts of other item types aside where they are expected. */
function passes(data: GameDataRecord, line: string, { moddedRelaxedValidation }: ValidationOptions): boolean {
  const { valid, details } = validateSerialCore(data, line, {
    moddedRelaxedValidation,
    skipReorderTry: true,
    skipSlotOffers: true,
  });
  return valid && !details?.orderFail && !details?.tagDepFail;
}

function namedParts(data: GameDataRecord, parts: readonly PartInCheck[]): readonly PartInCheck[] {
  for (const part of parts) {
    if (part.found) part.displaySerial = computeValidatorPartDisplaySerial(data, part);
  }
  return parts;
}

function errorOf(details: SerialValidationDetails): string | null {
  const { moddedRelaxedValidation: isRelaxed, unknownPartsCount, partsNotFound, validationClass } = details;
  const isModdedBuild = isRelaxed && validationClass === SERIAL_VALIDATION_CLASS.MODDED_BUILD;
  const isCommentedOn = isModdedBuild && details.isModded && !details.hardFailReasons.length;
  const errors = [
    isRelaxed && unknownPartsCount > 0 && `${unknownPartsCount} token(s) not in loaded Ravor data`,
    !isRelaxed && partsNotFound > 0 && `${partsNotFound} part(s) not found`,
    details.isModded && !isModdedBuild && validationClass,
    isCommentedOn && details.orderFail && 'Part order differs from vuzed canonical order',
    isCommentedOn && details.tagDepFail && 'Vuzed tag / slot rules not met (informational on modded tab)',
  ];
  return errors.filter(Boolean).join('; ') || null;
}
