import { showMessage } from '../../../../shared/dom/dialogs';
import { gameData } from '../../gamedata/game_data';
import { ensurePack4RavorLoaded, textMightReferencePack4ClassMod } from '../../gamedata/load/pack4';
import { decodeOneSerial, holdsSeveralItems, isBase85Format } from '../../serial/serial_calls';
import { switchTab } from '../../shell/tabs';
import { clearBuilderTab } from '../builder/clearing';
import { SEVERAL_ITEMS, showError } from '../builder/messages';
import { dropPicks, moddedBuilder, picksChanged, shownSerial, tfGeneratedHumanEl } from '../instances';
import { clearMiSimpleBuilderToPlaceholder } from '../modded/simple/simple_builder';
import { adoptSkinOfLine, showOutput } from '../output/final_output';
import { readItemFields, showHeadOfLine, showSkin, signParsedItem } from '../output/item_fields';
import { mergeModdedDecodedViewUiIntoHumanSerialText } from '../text/built_line';
import { skinOfLine, withSkin } from '../text/skin_tail';
import { lastValidated } from '../validator/hand_off';
import { getOrValidateSerialResult } from '../validator/item_results';
import type { SerialValidationResult } from '../validator/result';
import { validateLine } from '../validator/single/single_validator';
import { pushValidationToTrueforge, scrollToRoot } from './push_to_builder';

/** Makes a line that the Modded builder has parsed its item. The line itself is the output until something changes. */
export function applyModdedParseValidationToBuilder(line: string, result: SerialValidationResult): void {
  // A text that is no item code at all must not cost the user the item in the builder.
  if (!line.includes('|')) return;
  if (!pushValidationToTrueforge(result, { moddedRelaxed: true, inventoryPushSilent: true })) {
    showHeadOfLine(moddedBuilder, line);
    showSkin(moddedBuilder, skinOfLine(line));
    dropPicks(moddedBuilder);
    clearMiSimpleBuilderToPlaceholder();
    picksChanged(moddedBuilder);
  }
  const shown = signParsedItem(moddedBuilder)
    ? mergeModdedDecodedViewUiIntoHumanSerialText(line, readItemFields(moddedBuilder))
    : withSkin(line, skinOfLine(line));
  showOutput(moddedBuilder, shown);
}

/** Opens an item of a save or profile in an emptied Modded builder. */
export async function openLineInModdedBuilder(line: string): Promise<void> {
  switchTab(moddedBuilder.tabId);
  clearBuilderTab(moddedBuilder);
  await validateLine(moddedBuilder, line.trim());
  const rootKey = lastValidated(moddedBuilder)?.result.details?.rootKey;
  if (rootKey) scrollToRoot(moddedBuilder, rootKey);
}

/** Takes what stands in the Modded builder's output apart into its slots again, after it was edited or pasted there. */
export async function pushModdedSerialToBuilderFromPanel(): Promise<void> {
  const output = tfGeneratedHumanEl(moddedBuilder);
  const pushed = output.value;
  let line = pushed.trim() || shownSerial(moddedBuilder);
  if (!line)
    return showMessage('No serial available. Paste a serial, parse it, or build one from parts first.');
  if (line.includes('\n') || holdsSeveralItems(line)) return showError(SEVERAL_ITEMS);
  if (!gameData()) return showError('No data loaded. Please load JSON files first.');
  if (isBase85Format(line)) {
    const decoded = await decodeOneSerial(line);
    if (!decoded.ok) return showError(`Could not deserialize Base85: ${decoded.message}`);
    line = decoded.line;
  }
  if (textMightReferencePack4ClassMod(line)) await ensurePack4RavorLoaded();
  // The builder was cleared, or took another item, during the wait.
  if (output.value !== pushed) return;
  adoptSkinOfLine(line);
  const skinned = withSkin(line, readItemFields(moddedBuilder).skin);
  const result = getOrValidateSerialResult(gameData(), skinned, { moddedRelaxedValidation: true });
  if (!result.details?.rootKey && result.error) showError(result.error);
  else pushValidationToTrueforge(result, { moddedRelaxed: true });
}
