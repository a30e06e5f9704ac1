import { showMessage } from '../../../../shared/dom/dialogs';
import { all, byId } from '../../../../shared/dom/elements';
import { watchHands } from '../../../../shared/dom/focus';
import { guardPress } from '../../../../shared/dom/press';
import { showNotification } from '../../shell/notifications';
import { switchTab } from '../../shell/tabs';
import { keepShown, mayClear, mayClearCode, mayReplaceCode } from '../handoff/unkept_items';
import { builderEl, builtText, moddedBuilder, strictBuilder, type TrueforgeInstance } from '../instances';
import { neededSerial, serialShownFor } from '../output/serial_field';
import { leadToResult } from '../validator/card/pieces';
import { validatorText } from '../validator/hand_off';
import { validateAndReveal, validateLine } from '../validator/single/single_validator';
import { newItem } from '../work_item';
import { clearAllSelectedParts, clearModdedParserOutputAndSelection } from './clearing';
import { copyFromButton, showError } from './messages';

/** What the buttons around a builder's outputs do, by their `data-builder-action`. */
const ACTIONS: Record<string, (instance: TrueforgeInstance, button: HTMLElement) => unknown> = {
  copyLine: (instance, button) => copyItems(instance, builtText(instance), button),
  copySerial: async (instance, button) => copyItems(instance, await neededSerial(instance), button),
  validate: pushSerialToValidator,
  clearPicks: async (instance) => (await mayClear(instance)) && clearAllSelectedParts(instance),
  clearBuilder: async (instance) =>
    (await mayClear(instance)) && (await mayClearCode(instance)) && clearModdedParserOutputAndSelection(),
};

export function wireOutputActions(instance: TrueforgeInstance): void {
  for (const button of all('[data-builder-action]', byId(instance.tabId))) {
    const action = ACTIONS[button.dataset.builderAction!]!;
    button.addEventListener('click', () => void guardPress(button, () => action(instance, button)));
  }
}

async function copyItems(instance: TrueforgeInstance, text: string, button: HTMLElement): Promise<void> {
  if (await copyFromButton(text, button)) keepShown(instance);
}

/** Checks what was built, or else what stands in the validator. */
async function pushSerialToValidator(instance: TrueforgeInstance): Promise<void> {
  const built = builtText(instance);
  if (built) await validateOne(instance, built);
  else if (validatorText(instance)) await validateAndReveal(instance);
  else showMessage('No serial available. Select parts and build a serial first.');
}

/** For tools outside the page: checks the line of the builder in which the asking element stands. */
export async function pushCurrentBuildHumanSerialToParser(asking?: Element | null): Promise<void> {
  const instance = asking?.closest(`#${moddedBuilder.tabId}`) ? moddedBuilder : strictBuilder;
  const built = builtText(instance);
  if (!built) return showError('No human-readable build yet. Select parts first.');
  switchTab(instance.tabId);
  await validateOne(instance, built);
}

/** Of several items, checks the one that was worked on last. */
async function validateOne(instance: TrueforgeInstance, built: string): Promise<void> {
  const lines = built.split('\n');
  const item = lines.includes(instance.item.line) ? instance.item : newItem();
  const line = item.line || lines[0]!;
  if (!(await mayReplaceCode(instance, line))) return;
  if (lines.length > 1)
    showNotification('Several items are picked. Only the one that you changed last is validated.', 'info');
  const isUntouched = watchHands();
  await validateLine(instance, line, item, serialShownFor(instance, line));
  if (isUntouched()) leadToResult(builderEl(instance, 'serialValidationResult'));
}
