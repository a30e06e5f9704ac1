import { showMessage } from '../../../../shared/dom/dialogs';
import { all, byId } from '../../../../shared/dom/elements';
import { guardPress } from '../../../../shared/dom/press';
import { showNotification } from '../../shell/notifications';
import { switchTab } from '../../shell/tabs';
import { followBuildInValidator } from '../handoff/checked_build';
import { keepItem, mayReplaceRepair } from '../handoff/unkept_items';
import {
  builderEl,
  builtText,
  moddedBuilder,
  strictBuilder,
  type TrueforgeInstance,
  tfSerialInputEl,
} from '../instances';
import { neededSerial, serialShownFor } from '../output/serial_field';
import { leadToResult } from '../validator/card/pieces';
import { validateLine } from '../validator/single/single_validator';
import { clearAllSelectedParts, clearModdedParserOutputAndSelection } from './clearing';
import { copyFromButton, showError } from './messages';

/** What the buttons around a builder's outputs do, by their `data-builder-action`. */
const ACTIONS: Record<string, (instance: TrueforgeInstance, button: HTMLElement) => unknown> = {
  copyLine: (instance, button) => copyItem(builtText(instance), button),
  copySerial: async (instance, button) => copyItem(await neededSerial(instance), button),
  validate: pushSerialToValidator,
  clearPicks: clearAllSelectedParts,
  clearBuilder: clearModdedParserOutputAndSelection,
};

export function wireOutputActions(instance: TrueforgeInstance): void {
  for (const button of all('[data-builder-action]', byId(instance.tabId))) {
    const action = ACTIONS[button.dataset.builderAction!]!;
    button.addEventListener('click', () => void guardPress(button, () => action(instance, button)));
  }
}

async function copyItem(text: string, button: HTMLElement): Promise<void> {
  if (await copyFromButton(text, button)) keepItem(text);
}

/** Checks what was built. */
async function pushSerialToValidator(instance: TrueforgeInstance): Promise<void> {
  const code = builtText(instance) || tfSerialInputEl(instance).value.trim();
  if (!code) return showMessage('No serial available. Select parts and build a serial first.');
  await validateFirst(instance, code);
}

/** For tools outside the page: checks the line of the builder in which the asking element stands. */
export async function pushCurrentBuildHumanSerialToParser(asking?: Element | null): Promise<void> {
  const instance = asking?.closest(`#${moddedBuilder.tabId}`) ? moddedBuilder : strictBuilder;
  const built = builtText(instance);
  if (!built) return showError('No human-readable build yet. Select parts first.');
  switchTab(instance.tabId);
  await validateFirst(instance, built);
}

async function validateFirst(instance: TrueforgeInstance, codes: string): Promise<void> {
  const [first = '', ...others] = codes.split('\n');
  if (instance === strictBuilder && !(await mayReplaceRepair(first))) return;
  if (others.length) showNotification('Several items are picked. Only the first is validated.', 'info');
  const checked = validateLine(instance, first, serialShownFor(instance, first));
  if (instance === strictBuilder && builtText(instance)) followBuildInValidator();
  await checked;
  leadToResult(builderEl(instance, 'serialValidationResult'));
}
