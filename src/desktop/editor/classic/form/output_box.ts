/** The boxes with the item's line and serial: copying from them, and typing into the first. */
import { copyToClipboard } from '../../../../shared/dom/clipboard';
import { maybeById } from '../../../../shared/dom/elements';
import { showNotification } from '../../shell/notifications';
import { showStatus } from '../form_status';
import { boxText, getOutputCode, NO_SERIAL_YET, outputLine } from './fields';
import { classicForm } from './form_state';
import { parseItemCode } from './read_line';
import { SERIALIZE_FAILED } from './serialize_queue';

const READ_AFTER_TYPING = 500;
const READ_AFTER_PASTE = 100;
/** Up to this length a text is taken for the beginning of a line. */
const UNFINISHED_LENGTH = 10;
const COPIED_TIME = 2000;

let outputCodeUpdateTimeout: ReturnType<typeof setTimeout> | undefined;

/** Lets the form follow what the user types or pastes into the output box. */
export function setupOutputCodeAutoUpdate(): void {
  const box = maybeById('outputCode');
  if (!(box instanceof HTMLTextAreaElement)) return;
  const holdsLine = () => outputLine().length > UNFINISHED_LENGTH;
  const read = () => {
    classicForm.isUpdatingFromCode = holdsLine();
    if (holdsLine()) void parseItemCode('outputCode');
  };
  box.addEventListener('input', () => {
    clearTimeout(outputCodeUpdateTimeout);
    classicForm.isUpdatingFromCode = true;
    outputCodeUpdateTimeout = setTimeout(read, READ_AFTER_TYPING);
  });
  box.addEventListener('paste', () => {
    clearTimeout(outputCodeUpdateTimeout);
    setTimeout(() => holdsLine() && read(), READ_AFTER_PASTE);
  });
}

async function copy(text: string): Promise<boolean> {
  const copied = await copyToClipboard(text);
  if (!copied) showStatus('outputStatus', '❌ Failed to copy to clipboard', 'error');
  return copied;
}

/** Copies the item's line. */
export async function copyOutputCode(): Promise<void> {
  if (!maybeById('outputCode')) return;
  if (!/[|,]/.test(outputLine())) {
    showNotification('Please generate or paste an item code in the Item Editor first.', 'error');
  } else if (await copy(getOutputCode())) {
    showNotification('Copied to clipboard!');
    showStatus('outputStatus', '✓ Copied to clipboard!', 'success', COPIED_TIME);
  }
}

/** Copies the item's serial. */
export async function copySerializedToClipboard(): Promise<void> {
  const serial = boxText('serializedOutput');
  if (['', NO_SERIAL_YET, SERIALIZE_FAILED].includes(serial)) {
    showStatus('outputStatus', '⚠️ No serialized code to copy', 'error');
  } else if (await copy(serial)) showStatus('outputStatus', '✅ Serial copied to clipboard!', 'success');
}
