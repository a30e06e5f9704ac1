/** Makes a batch of random items and adds them to the open save. The classic form stays as it is. */
import { showMessage } from '../../../../../shared/dom/dialogs';
import { errorText } from '../../../../../shared/text';
import { breather } from '../../../../../shared/time';
import { classicCatalogue } from '../../../host_catalogue/catalogue';
import { saveEditorState } from '../../../save/file/save_state';
import { addFromBulkBox } from '../../../save/inventory/adding/adders';
import { itemCount } from '../../../save/inventory/cards/paging';
import { switchTab } from '../../../shell/tabs';
import { classicLine } from '../../form/classic_line';
import { field } from '../../form/fields';
import { showStatus } from '../../form_status';
import { type GeneratorSettings, generateItem } from '../generate';
import { getRandomItem } from '../random';
import { encodeBatch } from './encode_batch';
import {
  chosenQuantity,
  chosenSettings,
  chosenTypes,
  isBatchRunning,
  resetProgress,
  setBatchStage,
  showProgress,
  showProgressText,
  tidyUpAfter,
  typeChoice,
} from './modal';
import { ANY_TYPE, hasParts, NO_TYPE_SELECTED } from './modal_model';

const MOST_ITEMS = 100;
const SUCCESS_TIME = 2000;
const FAILURE_TIME = 3000;
/** Making the items fills this much of the bar, encoding them the rest. */
const MAKING_SHARE = 0.5;

type Outcome = { ok: true; added: number } | { ok: false; message: string };

/** Runs the batch that the dialog asks for, and reports what has really reached the backpack. */
export async function generateRandomItemAndAddToBackpack(): Promise<void> {
  if (isBatchRunning()) return;
  const [quantity, choice] = [chosenQuantity(), chosenTypes()];
  if (!typeChoice()) return showMessage(NO_TYPE_SELECTED);
  if (quantity < 1 || quantity > MOST_ITEMS) return showMessage('Quantity must be between 1 and 100.');
  if (!saveEditorState.opened) {
    showMessage('Please load a save file first in the Save Editor tab!');
    return switchTab('save-editor-tab');
  }
  if (!choice.ok) return showMessage(choice.message);
  resetProgress(quantity);
  const outcome = await runBatch(choice.typeIds, quantity).catch(
    (error): Outcome => ({ ok: false, message: `❌ Error: ${errorText(error)}` }),
  );
  setBatchStage(null);
  report(outcome, quantity);
}

async function runBatch(typeIds: readonly number[], quantity: number): Promise<Outcome> {
  const save = saveEditorState.opened;
  setBatchStage('generating');
  const lines = await makeLines(typeIds, quantity);
  setBatchStage('delivering');
  const serials = lines.length ? await encodeLines(lines, quantity) : [];
  if (serials.length === 0) return { ok: false, message: '❌ Failed to generate any items.' };
  if (saveEditorState.opened !== save) {
    return { ok: false, message: '❌ The save was closed before the items could be added.' };
  }
  return addToBackpack(serials);
}

async function makeLines(typeIds: readonly number[], quantity: number): Promise<string[]> {
  const [settings, namesType] = [chosenSettings(), typeChoice() === ANY_TYPE];
  const breathe = breather();
  const lines: string[] = [];
  for (let position = 1; position <= quantity; position++) {
    const typeId = getRandomItem(typeIds, Math.random)!;
    const name = classicCatalogue.typeIdMap.get(typeId)?.name || `Type ${typeId}`;
    showProgressText(`Generating item ${position} of ${quantity}${namesType ? ` (${name})` : ''}...`);
    showProgress(position, quantity, (position / quantity) * MAKING_SHARE);
    try {
      lines.push(randomLine(typeId, settings));
    } catch (error) {
      console.warn(`[QELT] random item ${position} was not made:`, error);
    }
    await breathe();
  }
  return lines;
}

function randomLine(typeId: number, settings: GeneratorSettings): string {
  const catalogue = classicCatalogue;
  const item = hasParts(catalogue, typeId) ? generateItem(catalogue, typeId, settings, Math.random) : null;
  if (!item?.parts.length) throw new Error(`Type ${typeId} has no parts.`);
  return classicLine({ catalogue, typeId, parts: item.parts }, { level: item.level, seed: item.seed });
}

async function encodeLines(lines: readonly string[], quantity: number): Promise<string[]> {
  showProgressText(`Serializing ${itemCount(lines.length)}...`);
  const serials = await encodeBatch(lines, (count) =>
    showProgress(count, lines.length, MAKING_SHARE + (count / lines.length) * (1 - MAKING_SHARE)),
  );
  showProgress(quantity, quantity, 1);
  return serials;
}

async function addToBackpack(serials: readonly string[]): Promise<Outcome> {
  showProgressText(`✅ Adding ${itemCount(serials.length)} to backpack...`);
  const box = field('save-bulk-items-input');
  if (!box) return { ok: false, message: '❌ Bulk items input not found.' };
  box.value = serials.join('\n');
  // First the tab: the adder scrolls to the new cards, and a switch scrolls to the top.
  switchTab('save-editor-tab');
  const { added, message } = await addFromBulkBox();
  return added ? { ok: true, added } : { ok: false, message };
}

function report(outcome: Outcome, quantity: number): void {
  if (outcome.ok) {
    const failed = quantity - outcome.added;
    const result = `${itemCount(outcome.added)} to backpack!${failed ? ` (${failed} failed)` : ''}`;
    showProgressText(`✅ Successfully added ${result}`, 'ok');
    showStatus('outputStatus', `✅ Generated and added ${result}`, 'success');
  } else {
    showProgressText(outcome.message, 'bad');
    showStatus('outputStatus', outcome.message, 'error');
  }
  tidyUpAfter(outcome.ok ? SUCCESS_TIME : FAILURE_TIME, { close: outcome.ok });
}
