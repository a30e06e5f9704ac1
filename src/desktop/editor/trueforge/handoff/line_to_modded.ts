import { showMessage } from '../../../../shared/dom/dialogs';
import { leadingInt } from '../../../../shared/text';
import { gameData } from '../../gamedata/game_data';
import { neededGameData } from '../../gamedata/load/needed_data';
import { ensurePack4RavorLoaded, textMightReferencePack4ClassMod } from '../../gamedata/load/pack4';
import { pastedItem } from '../../serial/pasted_items';
import { decodeOneSerial, holdsSeveralItems, isBase85Format } from '../../serial/serial_calls';
import { switchTab } from '../../shell/tabs';
import { clearAllSelectedParts } from '../builder/clearing';
import { SEVERAL_ITEMS, showError } from '../builder/messages';
import {
  holdsItem,
  moddedBuilder,
  picksChanged,
  setPartLines,
  shownSerial,
  tfGeneratedHumanEl,
} from '../instances';
import { chosenRoot, clearMiSimpleBuilderToPlaceholder } from '../modded/simple/simple_builder';
import { isLine, picksOf, updateFinalOutput } from '../output/final_output';
import { endItems, readItemFields, showItemFields, signParsedItem } from '../output/item_fields';
import type { GivenItem } from '../text/given_item';
import { lastValidated, type Validated } from '../validator/hand_off';
import { getOrValidateSerialResult } from '../validator/item_results';
import { clearSerialDecoderValidator, validateLine } from '../validator/single/single_validator';
import type { WorkItem } from '../work_item';
import { pushValidationToTrueforge, scrollToRoot } from './push_to_builder';
import { holdsUnkeptItem, isChanged, keepItem, mayReplaceItem } from './unkept_items';

/**
 * Has the Modded builder take a line that it has parsed, unless the user would rather keep the item in it. Without a
 * question it is done at once, for its validator tells of a failure.
 */
export function takeParsedLine(validated: Validated): unknown {
  // A text that is no item code at all must not cost the user the item in the builder.
  if (!isLine(validated.line)) return;
  const isOwn = holdsItem(moddedBuilder, validated.item);
  if (isOwn || !holdsUnkeptItem(moddedBuilder)) return applyModdedParseValidationToBuilder(validated);
  return mayReplaceItem(moddedBuilder, validated.line).then(
    (mayReplace) => mayReplace && applyModdedParseValidationToBuilder(validated),
  );
}

/** Makes a parsed line the Modded builder's item. The line itself is the output until something changes. */
function applyModdedParseValidationToBuilder({ line, base85, result, item }: Validated): void {
  const { stored } = item;
  const isKept = !isChanged(item, line);
  const options = { moddedRelaxed: true, inventoryPushSilent: true, serial: base85, item };
  if (!pushValidationToTrueforge(result, options)) {
    endItems(moddedBuilder);
    clearMiSimpleBuilderToPlaceholder();
    picksChanged(moddedBuilder);
    showItemFields(moddedBuilder, line);
    item.fields = readItemFields(moddedBuilder);
    item.given = { line, serial: base85, fields: item.fields };
    moddedBuilder.item = item;
  }
  signParsedItem(moddedBuilder);
  updateFinalOutput(moddedBuilder);
  // The signature is no work of the user's.
  if (isKept) keepItem(item, item.line, stored?.slot);
}

/** Has the slots take over the parts that the user has written into the item code. The text stays as it is. */
export function takeOverWrittenLine(): void {
  const { item } = moddedBuilder;
  const { given } = item;
  const data = gameData();
  if (!data || !given || given.picks || !isLine(given.line)) return;
  if (holdsSeveralItems(given.line)) {
    showError('The builder shows one item. These item codes stay as they are until you pick a part.');
    return;
  }
  const result = getOrValidateSerialResult(data, given.line, { moddedRelaxedValidation: true });
  const options = { moddedRelaxed: true, inventoryPushSilent: true, item };
  if (!emptySlotsFor(given) && !pushValidationToTrueforge(result, options))
    showError('The builder cannot read this item code. It stays as it is until you pick a part.');
}

/** Follows a line from which the last part was deleted. The rest of it waits for the next part. */
function emptySlotsFor(given: GivenItem): boolean {
  const root = chosenRoot();
  if (!root || given.line.includes('{') || leadingInt(given.line, -1) !== root.serialIndex) return false;
  const { item, items } = moddedBuilder;
  setPartLines(root.key, []);
  items.set(root.key, item);
  item.given = { ...given, picks: picksOf(moddedBuilder, root) };
  picksChanged(moddedBuilder, root.key);
  return true;
}

/** Opens an item of a save or profile in an emptied Modded builder. */
export async function openLineInModdedBuilder(line: string, item: WorkItem, serial: string): Promise<void> {
  switchTab(moddedBuilder.tabId);
  clearSerialDecoderValidator(moddedBuilder);
  clearAllSelectedParts(moddedBuilder);
  await validateLine(moddedBuilder, line, item, serial);
  const rootKey = lastValidated(moddedBuilder)?.result.details?.rootKey;
  if (rootKey) scrollToRoot(moddedBuilder, rootKey);
}

/** Takes what stands in the Modded builder's output apart into its slots again, after it was edited or pasted there. */
export async function pushModdedSerialToBuilderFromPanel(): Promise<void> {
  const output = tfGeneratedHumanEl(moddedBuilder);
  const { item } = moddedBuilder;
  const isKept = !isChanged(item, item.line);
  const pushed = output.value;
  let line = pastedItem(pushed.trim()) || shownSerial(moddedBuilder);
  let serial: string | undefined;
  if (!line)
    return showMessage('No serial available. Paste a serial, parse it, or build one from parts first.');
  if (line.includes('\n') || holdsSeveralItems(line)) return showError(SEVERAL_ITEMS);
  await neededGameData();
  if (isBase85Format(line)) {
    const decoded = await decodeOneSerial(line);
    if (!decoded.ok) return showError(`Could not deserialize Base85: ${decoded.message}`);
    serial = line;
    line = decoded.line;
  }
  if (textMightReferencePack4ClassMod(line)) await ensurePack4RavorLoaded();
  // The builder was cleared, or took another item, during the wait.
  if (output.value !== pushed) return;
  const result = getOrValidateSerialResult(gameData(), line, { moddedRelaxedValidation: true });
  if (!result.details?.rootKey && result.error) showError(result.error);
  else if (pushValidationToTrueforge(result, { moddedRelaxed: true, serial, item }) && isKept)
    keepItem(item, item.line, item.stored?.slot);
}
