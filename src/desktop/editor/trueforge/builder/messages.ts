import { copyToClipboard } from '../../../../shared/dom/clipboard';
import { flashButton } from '../../../../shared/dom/flash';
import { hideError as hideErrorBoxes, showError as showInErrorBoxes } from '../../gamedata/load/messages';
import { removeNotification, showNotification } from '../../shell/notifications';

/** Notices of this id replace each other. */
export const VUZED_BACKPACK_TOAST_ID = 'vuzed-backpack-toast';

/** Read as one item, the parts of all lines would run together. */
export const SEVERAL_ITEMS = 'This takes one item at a time. Remove the other lines first.';

/** How long a button says whether its text was copied. */
const FLASH_TIME = 1600;

const FAILURE_TIME = 5000;
const SUCCESS_TIME = 3500;

/** Tells why a press did nothing. The builders' error boxes are hidden in simple mode, so a notice says it too. */
export function showError(message: string): void {
  showInErrorBoxes(message);
  showNotification(message, 'error', { durationMs: FAILURE_TIME, replaceId: VUZED_BACKPACK_TOAST_ID });
}

/** Takes back what the last press was told: over the outcome of the present one it would mislead. */
export function hideError(): void {
  hideErrorBoxes();
  removeNotification(VUZED_BACKPACK_TOAST_ID, 'error');
}

/** Confirms what a builder has done. */
export function showSuccess(message: string): void {
  showNotification(message, 'success', { durationMs: SUCCESS_TIME, replaceId: VUZED_BACKPACK_TOAST_ID });
}

/** Copies a text and answers whether it worked; the button that asked tells it too. An empty text fails. */
export async function copyFromButton(text: string, button: HTMLElement): Promise<boolean> {
  const isCopied = text !== '' && (await copyToClipboard(text));
  flashButton(button, isCopied ? 'Copied!' : 'Failed', isCopied, FLASH_TIME);
  return isCopied;
}
