/** The validator for one item, which both builders have: the strict one judges the item, the Modded one takes it apart. */

import { showMessage } from '../../../../../shared/dom/dialogs';
import { make } from '../../../../../shared/dom/elements';
import { focusOn, isTyping } from '../../../../../shared/dom/focus';
import { errorText } from '../../../../../shared/text';
import { gameData, onGameData } from '../../../gamedata/game_data';
import { neededGameData } from '../../../gamedata/load/needed_data';
import { ensurePack4RavorLoaded, textMightReferencePack4ClassMod } from '../../../gamedata/load/pack4';
import type { GameDataRecord } from '../../../gamedata/record';
import { normalizeDeserializedSerialInterPartSpacing } from '../../../serial/line_segments';
import { pastedItem } from '../../../serial/pasted_items';
import { decodeOneSerial, holdsSeveralItems, isBase85Format } from '../../../serial/serial_calls';
import { suppressScrollToTopOnce, switchTab } from '../../../shell/tabs';
import { hideError, SEVERAL_ITEMS, showError } from '../../builder/messages';
import { isSameLine, mayClearCode } from '../../handoff/unkept_items';
import {
  builderEl,
  holdsItem,
  strictBuilder,
  type TrueforgeInstance,
  tfSerialInputEl,
  trueforgeInstances,
} from '../../instances';
import { normalizeConsecutiveRootPairTokensInModdedHumanLine } from '../../text/pair_tokens';
import { newItem, type WorkItem } from '../../work_item';
import { detailCard, type LineChange } from '../card/detail_card';
import { closeValidationDetailsModal, openValidationRulesHelp } from '../card/modal';
import { callout, leadToResult, revealResult } from '../card/pieces';
import { fallbackCard } from '../fallback/fallback_card';
import {
  itemInValidator,
  lastValidated,
  recordValidated,
  renewValidated,
  setItemInValidator,
  validatorHandOffs,
  validatorText,
} from '../hand_off';
import { getOrValidateSerialResult } from '../item_results';
import { ORANGE, RED } from '../outcome';
import type { SerialValidationResult } from '../result';

const LONGEST_STRAY_TEXT = 10;
const CODE_CHANGED = 'The code above has changed. Check it again to see its parts.';

const resultArea = (instance: TrueforgeInstance) => builderEl(instance, 'serialValidationResult');

/** Writes the code in a validator in another form. It stays the same item, and as changed as it was. */
function rewriteInput(instance: TrueforgeInstance, text: string): void {
  const item = itemInValidator(instance);
  if (item.stored?.line === validatorText(instance)) item.stored = { ...item.stored, line: text };
  tfSerialInputEl(instance).value = text;
}

function show(instance: TrueforgeInstance, content: Node | null): void {
  const area = resultArea(instance);
  area.replaceChildren(content ?? '');
  area.hidden = !content;
}

/** Shows why the result takes a moment. Answers the text: once it is gone, something newer was asked for. */
function showWait(instance: TrueforgeInstance, text: string): HTMLElement {
  const wait = make('p', { class: 'muted', role: 'status', text });
  show(instance, wait);
  return wait;
}

/** The Modded builder keeps its result area folded away, so there a notice says it too. */
function showFailure(instance: TrueforgeInstance, color: string, message: string): void {
  show(instance, callout(color, null, make('p', { role: 'alert', text: message })));
  if (instance.relaxedPicker) showError(message);
}

/**
 * Checks what a validator's input holds. For an item-code line, whose serial may be known, all is done before the
 * first wait.
 */
export async function decodeAndValidateSerial(instance: TrueforgeInstance, known?: string): Promise<void> {
  const text = pastedItem(validatorText(instance));
  if (holdsSeveralItems(text)) return showFailure(instance, ORANGE, SEVERAL_ITEMS);
  if (!isBase85Format(text)) return validate(instance, text, known ?? null);
  const wait = showWait(instance, 'Deserializing Base85...');
  const decoded = await decodeOneSerial(text);
  if (pastedItem(validatorText(instance)) !== text) {
    if (wait.isConnected) show(instance, null);
  } else if (decoded.ok) {
    rewriteInput(instance, decoded.line);
    await validate(instance, decoded.line, text);
  } else if (wait.isConnected) showFailure(instance, RED, `Error deserializing: ${decoded.message}`);
}

/** Puts the code of an item into a validator and checks it. Its serial may be known. */
export function validateLine(
  instance: TrueforgeInstance,
  text: string,
  item: WorkItem,
  serial?: string,
): Promise<void> {
  setItemInValidator(instance, item);
  tfSerialInputEl(instance).value = text.trim();
  return decodeAndValidateSerial(instance, serial);
}

async function validate(instance: TrueforgeInstance, text: string, base85: string | null): Promise<void> {
  const data = gameData();
  if (text.startsWith('@') && text.length > LONGEST_STRAY_TEXT) {
    showFailure(
      instance,
      ORANGE,
      'Base85 detected but not deserialized. Check that the code is complete and try again.',
    );
    return;
  }
  if (!text) {
    showError('Please paste a serial string');
    show(instance, null);
    recordValidated(instance, null);
    return;
  }
  hideError();
  if (!data) {
    if (await gameDataFor(instance, text)) await validate(instance, text, base85);
    return;
  }
  if (textMightReferencePack4ClassMod(text)) void ensurePack4RavorLoaded();
  const spaced = normalizeDeserializedSerialInterPartSpacing(text);
  const line = instance.relaxedPicker ? normalizeConsecutiveRootPairTokensInModdedHumanLine(spaced) : spaced;
  if (line !== validatorText(instance)) rewriteInput(instance, line);
  const result = showVerdict(instance, data, line);
  if (instance.relaxedPicker && !result.details?.rootKey && result.error) showError(result.error);
  try {
    recordValidated(instance, { line, base85, result, item: itemInValidator(instance) });
  } catch (error) {
    // The builder could not take the item over, and its card alone would look as if it had.
    fallBack(instance, data, line, error);
    showError(errorText(error));
  }
}

/** Waits for the game data. Answers whether the text is still the one to check. */
async function gameDataFor(instance: TrueforgeInstance, text: string): Promise<boolean> {
  const wait = showWait(instance, 'Waiting for the game data...');
  await neededGameData();
  if (!wait.isConnected) return false;
  show(instance, null);
  return pastedItem(validatorText(instance)) === text;
}

function fallBack(instance: TrueforgeInstance, data: GameDataRecord, line: string, cause: unknown): void {
  console.warn('Shared validator path failed, falling back to legacy decode path:', cause);
  show(instance, fallbackCard(data, line));
}

/** Judges a line and draws its card. Where dropped-in game data break the drawing, a plainer card steps in. */
function showVerdict(
  instance: TrueforgeInstance,
  data: GameDataRecord,
  line: string,
): SerialValidationResult {
  let result: SerialValidationResult | undefined;
  try {
    result = getOrValidateSerialResult(data, line, { moddedRelaxedValidation: instance.relaxedPicker });
    show(instance, cardOf(instance, data, result));
    return result;
  } catch (error) {
    fallBack(instance, data, line, error);
    return result ?? { valid: false, error: errorText(error), details: null };
  }
}

/** The item as a validator shows it. Where the builder has gone on with it or let it go, this one goes its own way. */
function shownItem(instance: TrueforgeInstance): WorkItem {
  const item = itemInValidator(instance);
  const isInBuilder = holdsItem(instance, item) && isSameLine(item.line, validatorText(instance));
  return isInBuilder ? item : { ...item, line: '' };
}

function cardOf(
  instance: TrueforgeInstance,
  data: GameDataRecord,
  result: SerialValidationResult,
): HTMLElement {
  return detailCard(result, {
    data,
    translationOnly: instance.relaxedPicker,
    changeLine: (line, change) => showChangedLine(instance, line, change, shownItem(instance)),
    ...(!instance.relaxedPicker && {
      push: (line) => validatorHandOffs.pushToBuilder?.(instance, line, result, itemInValidator(instance)),
    }),
  });
}

/** Takes over a line that a card has made, and brings its verdict into view. */
export async function showChangedLine(
  instance: TrueforgeInstance,
  line: string,
  change: LineChange,
  item: WorkItem,
): Promise<void> {
  closeValidationDetailsModal();
  await validateLine(instance, line, item);
  const validated = lastValidated(instance);
  if (validated) validatorHandOffs.followRepair?.(validated, change);
  leadToResult(resultArea(instance));
}

/** Goes to the strict builder's validator and checks a line there. */
export async function openDecodedSerialInVuzedValidator(
  line: string,
  item: WorkItem,
  serial: string,
): Promise<void> {
  if (!line.trim()) return showMessage('No decoded serial available. Decode inventory first.');
  suppressScrollToTopOnce();
  switchTab(strictBuilder.tabId);
  await validateLine(strictBuilder, line, item, serial);
  const card = tfSerialInputEl(strictBuilder).closest('.card')!;
  if (!isTyping()) card.scrollIntoView({ behavior: 'smooth', block: 'start' });
  focusOn(card.querySelector('h2')!);
}

/** Empties a validator and forgets what it checked. */
export function clearSerialDecoderValidator(instance: TrueforgeInstance): void {
  setItemInValidator(instance, newItem());
  tfSerialInputEl(instance).value = '';
  show(instance, null);
  closeValidationDetailsModal();
  recordValidated(instance, null);
}

/** A verdict on the screen always rests on the game data that are loaded. */
function renewVerdicts(data: GameDataRecord): void {
  for (const instance of trueforgeInstances) {
    const validated = lastValidated(instance);
    if (!validated || !resultArea(instance).querySelector('.result-card')) continue;
    renewValidated(instance, { ...validated, result: showVerdict(instance, data, validated.line) });
  }
}

/**
 * Follows the user's edits of a code. What takes the place of the whole text, as by pasting, is another item, which lies
 * where it is from. It can go into the slot of the former one, until the field is emptied; an item that was in a builder
 * keeps its slot to itself. The card on the screen would work from the former code.
 */
function followEdit(instance: TrueforgeInstance, isWhole: boolean): void {
  const former = itemInValidator(instance);
  const line = validatorText(instance);
  const slot = line && !former.line ? former.slot : null;
  const item = isWhole || !line ? { ...newItem({ line }), slot } : { ...former, line: '' };
  setItemInValidator(instance, item);
  if (resultArea(instance).querySelector('.result-card')) showWait(instance, CODE_CHANGED);
  validatorHandOffs.refreshButtons?.();
}

/** Checks what stands in a validator, and brings the verdict into view. */
export function validateAndReveal(instance: TrueforgeInstance): Promise<void> {
  // The Modded builder takes what it parses.
  if (instance.relaxedPicker) setItemInValidator(instance, shownItem(instance));
  return revealResult(resultArea(instance), '.facts', decodeAndValidateSerial(instance));
}

/** Binds the single validators of both builders. */
export function wireSingleValidators(): void {
  for (const instance of trueforgeInstances) {
    const onClick = (id: string, work: (instance: TrueforgeInstance) => unknown) =>
      builderEl(instance, id).addEventListener('click', () => work(instance));
    const field = tfSerialInputEl(instance);
    let isWhole = false;
    field.addEventListener('beforeinput', () => {
      isWhole = field.selectionStart === 0 && field.selectionEnd === field.value.length;
    });
    field.addEventListener('input', () => followEdit(instance, isWhole));
    onClick(instance.relaxedPicker ? 'parseSerialBtn' : 'validateSerialBtn', validateAndReveal);
    onClick('validationHelpBtn', openValidationRulesHelp);
    if (!instance.relaxedPicker)
      onClick(
        'clearSerialBtn',
        async () => (await mayClearCode(instance)) && clearSerialDecoderValidator(instance),
      );
  }
  onGameData(renewVerdicts);
}
