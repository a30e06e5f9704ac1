/** The verdict on a line, and how it is shown. */

/** What a line may turn out to be. */
export const SERIAL_VALIDATION_CLASS = {
  PASS_ALL: 'Pass All Validation Checks',
  FAIL_ORDER: 'Fail Order check pass tag dep checks',
  FAIL_TAG_DEPS: 'Fail Tag Dep Checks',
  HARD_FAIL: 'Balance Fail - Modded',
  MODDED_BUILD: 'Modded build',
} as const;

export type ValidationClass = (typeof SERIAL_VALIDATION_CLASS)[keyof typeof SERIAL_VALIDATION_CLASS];

/** Stand for the class of what nobody has judged. */
export const NOT_CHECKED = 'Not checked';
export const NO_ITEM_CODE = 'No item code';
export type Unjudged = typeof NOT_CHECKED | typeof NO_ITEM_CODE;

interface OutcomeFlags {
  readonly hardFailReasons: readonly string[];
  readonly orderFail: boolean;
  readonly tagDepFail: boolean;
  readonly moddedRelaxedValidation: boolean;
  readonly unknownPartsCount: number;
  readonly foreignRootPartsCount: number;
}

interface Outcome {
  readonly validationClass: ValidationClass;
  /** Whether the class by itself means a good item; for modded items a result's own verdict is milder. */
  readonly valid: boolean;
  readonly classificationReasons: readonly string[];
}

const { PASS_ALL, FAIL_ORDER, FAIL_TAG_DEPS, HARD_FAIL, MODDED_BUILD } = SERIAL_VALIDATION_CLASS;

/** Decides the class of a line from what was found. */
export function resolveSerialValidationOutcome(flags: OutcomeFlags): Outcome {
  const { hardFailReasons, orderFail, tagDepFail, unknownPartsCount: unknown } = flags;
  const { moddedRelaxedValidation: isRelaxed, foreignRootPartsCount: foreign } = flags;
  const outcome = (validationClass: ValidationClass, valid: boolean, ...reasons: (string | false)[]) => ({
    validationClass,
    valid,
    classificationReasons: reasons.filter((reason) => reason !== false),
  });
  if (hardFailReasons.length) {
    if (!isRelaxed || unknown || !foreign) return outcome(HARD_FAIL, false, ...hardFailReasons);
    const expected = `${foreign} cross-root part(s) (expected for modded; listed under other issues)`;
    return outcome(MODDED_BUILD, false, expected, ...hardFailReasons);
  }
  if (isRelaxed && (foreign || unknown || tagDepFail || orderFail)) {
    return outcome(
      MODDED_BUILD,
      !unknown && !tagDepFail && !orderFail,
      foreign > 0 && `${foreign} cross-root part(s) (OK for modded)`,
      unknown > 0 && `${unknown} token(s) not in Ravor data`,
    );
  }
  if (tagDepFail) return outcome(FAIL_TAG_DEPS, false, 'Part prerequisite checks failed');
  if (orderFail) return outcome(FAIL_ORDER, false, 'Canonical part order mismatch');
  return outcome(PASS_ALL, true);
}

interface ClassPresentation {
  readonly label: string;
  readonly color: string;
  readonly icon: string;
}

/** The colours of verdicts, as the theme has them. */
export const [GREEN, ORANGE, RED, PURPLE] = ['var(--ok)', 'var(--warning)', 'var(--bad)', 'var(--modded)'];

const PRESENTATIONS: Readonly<Record<ValidationClass | Unjudged, ClassPresentation>> = {
  [PASS_ALL]: { label: 'Pass', color: GREEN, icon: '✓' },
  [MODDED_BUILD]: { label: 'Modded build', color: PURPLE, icon: '◆' },
  [FAIL_ORDER]: { label: 'Order Issue', color: ORANGE, icon: '⚠' },
  [FAIL_TAG_DEPS]: { label: 'Prerequisite Fail', color: RED, icon: '✗' },
  [HARD_FAIL]: { label: 'Balance Fail (Modded)', color: RED, icon: '✗' },
  [NOT_CHECKED]: { label: 'Not checked', color: ORANGE, icon: '?' },
  [NO_ITEM_CODE]: { label: 'No item code', color: ORANGE, icon: '?' },
};

/** How a class is shown. */
export const getSerialValidationClassPresentation = (
  validationClass: ValidationClass | Unjudged,
): ClassPresentation => PRESENTATIONS[validationClass];

interface ValidationCheck {
  readonly label: string;
  readonly hasFailed: boolean;
  readonly color: string;
}

interface CheckFlags {
  readonly orderFail: boolean;
  readonly exclusionFail: boolean;
  readonly prereqFail: boolean;
  readonly tagDepFail: boolean;
  readonly hardFailReasons: readonly string[];
}

/** The four checks that a result card sums up, in its order; none for what was not judged. */
export function getValidationChecks(details: CheckFlags | null): ValidationCheck[] {
  if (!details) return [];
  const { orderFail, exclusionFail, prereqFail, tagDepFail, hardFailReasons } = details;
  const check = (label: string, hasFailed: boolean, color = RED): ValidationCheck => ({
    label,
    hasFailed,
    color: hasFailed ? color : GREEN,
  });
  return [
    check('Part Order:', orderFail, ORANGE),
    check('Tag Exclusion:', exclusionFail),
    check('Part Prerequisites:', prereqFail),
    check('Critical Rules:', tagDepFail || hardFailReasons.length > 0),
  ];
}

export interface DecodeNote {
  readonly text: string;
  readonly color: string;
}

/** What the Modded builder says about the parts of a decoded item, line by line. */
export function buildModdedDecodeSummaryNote(
  unknown: number,
  foreign: number,
  rootKey: string,
): DecodeNote[] {
  const notes: DecodeNote[] = [];
  if (foreign) {
    const text = `${foreign} cross-root part(s) — normal for modded / cross-manufacturer picks (would fail vuzed balance on ${rootKey})`;
    notes.push({ text, color: ORANGE });
  }
  if (unknown) {
    const text = `${unknown} token(s) not found in loaded Ravor data for the resolved root — check serial format or load inv0/inv4`;
    notes.push({ text, color: RED });
  }
  if (notes.length) return notes;
  return [
    {
      text: 'All tokens resolved in Ravor. Vuzed slot/tag rules still apply on the Vuzed tab.',
      color: PURPLE,
    },
  ];
}
