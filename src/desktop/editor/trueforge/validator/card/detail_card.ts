/** The card that tells what came of checking one item, wherever one is checked. Its buttons act on its own result. */

import { datum, make, type Piece } from '../../../../../shared/dom/elements';
import { errorText } from '../../../../../shared/text';
import type { GameDataRecord } from '../../../gamedata/record';
import { copyFromButton, showError, showSuccess } from '../../builder/messages';
import { fact } from '../../facts';
import { ORANGE, PURPLE, RED } from '../outcome';
import type { SerialValidationDetails, SerialValidationResult } from '../result';
import type { ValidatedPart } from '../validated_part';
import { canBePushed, itemElementsOf, reorderedLineOf, verdictOf } from './card_model';
import { constraintsFold } from './constraints';
import { lineWithoutPart, lineWithPart } from './line_edits';
import { translationRow, validationRow } from './part_row';
import {
  bullets,
  button,
  callout,
  checkRows,
  elementsFact,
  findingsIn,
  joined,
  marked,
  scrollBox,
  toned,
} from './pieces';
import { slotPickers } from './slot_pickers';
import { headFacts, lootCallouts, nameFact } from './summary';

/** Which of a card's buttons made a new line. */
export type LineChange = 'removal' | 'pick' | 'reorder';

/**
 * What the page around a card supplies. Without data the card has neither part rows nor slot
 * pickers. The presence of bulk changes the wording and place of several buttons, and push is used
 * only by the view that judges an item.
 */
interface CardOptions {
  readonly data: GameDataRecord | null;
  /** Tells the parts of a modded item without judging them. */
  readonly translationOnly?: boolean;
  /**
   * Puts a changed line in the place of the shown one; false when the user would rather not. What it throws or rejects
   * with is shown to him.
   */
  changeLine(line: string, change: LineChange): unknown;
  /** Loads the line into the builder; without it the card has no such button. */
  push?(line: string): unknown;
  /** What only the card of a bulk validator's row offers. */
  readonly bulk?: {
    readonly lineNumber: number;
    sendToSingle(line: string): unknown;
    addToBackpack(): unknown;
  };
}

/** The card for a result that was asked for with its parts. */
export function detailCard(result: SerialValidationResult, options: CardOptions): HTMLElement {
  // The translation view never asks for a verdict, so a modded item gets a neutral heading instead
  // of being headed as failed.
  const { accent, title } = options.translationOnly
    ? { accent: PURPLE, title: 'Modded decode / translation' }
    : verdictOf(result);
  const card = make(
    'div',
    {
      class: 'result-card',
      'data-vuzed-validation-card': true,
      'data-render-context': options.bulk ? 'bulk' : 'single',
      'data-line-number': options.bulk?.lineNumber ?? '',
    },
    make('h3', { class: 'marked', text: title }),
    ...(options.translationOnly ? translationView : validationView)(result, options),
  );
  return toned(card, accent);
}

/**
 * Lists the pieces of a judged card from top to bottom. When details is null, the facts, loot
 * callouts, pickers, part rows and constraints drop out, while the check rows and the error text
 * are still built. The pieces that yield null or false stand in the list as empty places.
 */
function validationView(result: SerialValidationResult, options: CardOptions): Piece[] {
  const { details, error } = result;
  const { data, bulk } = options;
  const { value, color } = verdictOf(result);
  const parts = details?.validatedParts ?? [];
  const reasons = details?.classificationReasons ?? [];
  // Built before the push button, because that button reads the line out of this block's text box.
  const reorder = reorderBlock(result, options);
  // Passed as a function so that the box is read at the press and the user's edits count. If he
  // has emptied the box, `||` falls back to the computed order. Without a reorder block the result
  // is null, and the button then takes the line as it was entered.
  const push = pushButton(result, options, () => reorder?.line() || reorderedLineOf(result));
  // The one push button goes either into its own row above the parts or, on a bulk card, into the
  // bar at the foot. The two conditions on bulk exclude each other, which matters because an
  // element can stand in only one place in the page.
  return [
    details &&
      summary(
        details,
        [],
        fact('Result:', marked(color, value)),
        nameFact(parts),
        elementsFact('Elements:', itemElementsOf(parts)),
      ),
    checkRows(details),
    ...(details ? lootCallouts(details) : []),
    reasons.length > 0 && fact('Outcome Reasons:', ...joined(reasons, ' | ')),
    reorder?.block,
    ...(details && data ? repairs(data, details, options) : []),
    !bulk && push && make('div', { class: 'actions' }, push),
    ...partList('Part Validation:', details, options),
    details && constraintsFold(details.slotConstraintDiagnostics),
    error && marked(ORANGE, ...findingsIn(error)),
    bullets(details?.validationIssues ?? []),
    bulk &&
      make(
        'div',
        { class: 'actions bulk-bar' },
        button('Add to Backpack', bulk.addToBackpack, { id: 'vuzedBulkInspectBackpackBtn' }),
        push,
      ),
  ];
}

/**
 * Tells a modded item without verdict, check rows, pickers, reorder block or push button. Foreign
 * and unknown parts appear only as counts behind the total, such as ` (2 cross-root)`, and a count
 * of zero is left out. Missing details count as zero for both.
 */
function translationView({ details, error }: SerialValidationResult, options: CardOptions): Piece[] {
  const {
    foreignRootPartsCount: foreign = 0,
    unknownPartsCount: unknown = 0,
    moddedDecodeNote,
  } = details ?? {};
  const counts = [
    foreign > 0 && marked(ORANGE, ` (${foreign} cross-root)`),
    unknown > 0 && marked(RED, ` (${unknown} unknown)`),
  ];
  return [
    summary(details, counts, nameFact(details?.validatedParts ?? [])),
    moddedDecodeNote &&
      callout(PURPLE, null, ...moddedDecodeNote.map(({ color, text }) => marked(color, text))),
    ...partList('Parts', details, options),
    error && fact('Notes:', marked(RED, ...findingsIn(error))),
  ];
}

/**
 * Shared by both views, which append their own facts through more. With null details the decoded
 * line is omitted and the number of parts reads 0.
 */
const summary = (details: SerialValidationDetails | null, counts: readonly Piece[], ...more: Piece[]) =>
  make(
    'div',
    { class: 'facts' },
    details && fact('Decoded Serial:', make('code', { text: details.inputSerial })),
    ...headFacts(details ?? {}),
    fact('Parts:', datum(details?.totalParts ?? 0), ...counts),
    ...more,
  );

/** Does a button's work, and tells why when it fails. */
async function attempt(work: () => unknown): Promise<void> {
  try {
    // The work is called inside the try and awaited there, so a plain throw and a rejected promise
    // both end in the same message. Callers need no handling of their own.
    await work();
  } catch (error) {
    showError(errorText(error));
  }
}

function partList(heading: string, details: SerialValidationDetails | null, options: CardOptions): Piece[] {
  const { data, translationOnly, changeLine } = options;
  // Leaves out the heading as well, so no empty scroll box appears when there is no data or no
  // part.
  if (!data || !details?.validatedParts?.length) return [];
  // The new line is computed inside the callback, so an error from lineWithoutPart is also shown
  // by attempt. The part is taken out of the line of these details, not out of text edited in the
  // reorder box.
  const remove = (part: ValidatedPart) =>
    attempt(() => changeLine(lineWithoutPart(details, part), 'removal'));
  // Both row functions take the same arguments, so the mode only selects which one tells the part.
  const rows = details.validatedParts.map((part) =>
    (translationOnly ? translationRow : validationRow)(data, part, {
      action: button('Remove', () => remove(part), { title: 'Remove this token from the serial' }),
    }),
  );
  return [make('h4', { text: heading }), scrollBox(heading, ...rows)];
}

function repairs(
  data: GameDataRecord,
  details: SerialValidationDetails,
  { changeLine }: CardOptions,
): Piece[] {
  return slotPickers(details, (entry) =>
    attempt(async () => {
      const isDone = await changeLine(lineWithPart(data, details, entry), 'pick');
      // Only an exact false means that the user declined; a changeLine that returns nothing still
      // counts as done and brings the message.
      if (isDone !== false) showSuccess('Updated serial with selected part');
    }),
  );
}

/** The line in the game's order, which the user may still edit before using it. */
function reorderBlock(result: SerialValidationResult, { changeLine, bulk }: CardOptions) {
  const reordered = reorderedLineOf(result);
  // Null for a result that fails for anything other than its order, which also makes the push
  // button fall back to the entered line.
  if (!reordered) return null;
  const title = 'Reorder to Make Vuzed';
  const box = make('textarea', {
    text: reordered,
    rows: 2,
    spellcheck: 'false',
    'aria-label': title,
    'data-reordered-serial-text': true,
    'data-i18n-skip': true,
  });
  const line = () => box.value.trim();
  // Each button reads the box afresh when pressed. A box that holds only blanks trims to an empty
  // string, and the press then does nothing.
  const action = (text: string, use: (line: string) => unknown, attributes = {}) =>
    button(text, () => line() && attempt(() => use(line())), attributes);
  const useLine = (text: string) => changeLine(text, 'reorder');
  // The callback refers to the button that is still being made. That works because it runs only on
  // a press, when the constant has been set; the written type is needed since it cannot be
  // inferred from an initializer that mentions itself.
  const copy: HTMLElement = action('Copy', (text) => copyFromButton(text, copy));
  const actions = make(
    'div',
    { class: 'actions' },
    bulk && action('Send to Single Validator', bulk.sendToSingle),
    action(bulk ? 'Update Bulk Validator' : 'Use Reordered Serial', useLine, { class: 'primary' }),
    copy,
  );
  const block = callout(ORANGE, title, make('div', { class: 'code-field' }, box), actions);
  block.setAttribute('data-reordered-serial-container', '');
  return { block, line };
}

function pushButton(
  result: SerialValidationResult,
  { push, bulk }: CardOptions,
  reordered: () => string | null,
) {
  if (!push) return null;
  // Judged once from the checked result, not from what is later typed into the reorder box, so
  // editing there neither enables nor disables the button.
  const isPossible = canBePushed(result);
  const refusal = bulk
    ? 'Only pass or order-only results can be pushed'
    : 'Only pass or order-only results can be pushed (reorder flow when needed)';
  return button(
    'Push to builder',
    () => attempt(() => push(reordered() ?? result.details?.inputSerial ?? '')),
    {
      disabled: !isPossible,
      title: isPossible ? 'Clear builder and apply these parts' : refusal,
    },
  );
}
