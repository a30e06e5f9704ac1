/*
 * Turns the serial in the Saved Items form into an item card, or into a status line that tells why
 * there is none. The card that is drawn is also kept in a variable, and the screenshot is taken
 * from that variable rather than from the field. Drawing, remembering and enabling the screenshot
 * button happen in one step, so the three agree.
 */
import { callHost } from '../../../bridges/desktop_contract';
import { byId, fieldText } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { isUnknown, unknownText } from '../../../shared/outcome';
import { isSerial, LONGEST_SERIAL } from '../../../shared/serial_text';
import { fillBl4ItemCard } from '../../cards/card_fill';

/** The item whose card stands in the form. */
let bookmarkPreviewCard: { serial: string } | undefined;

const say = (text: string) => setText(byId('bookmarkCardStatus'), text);

/**
 * With `undefined` the remembered card goes, the button is disabled and the card filler gets no
 * item.
 */
function show(card: typeof bookmarkPreviewCard): void {
  bookmarkPreviewCard = card;
  fillBl4ItemCard(byId('bookmarkCardPreview'), card);
  byId<HTMLButtonElement>('bookmarkScreenshotBtn').disabled = !card;
}

/** Takes the card out of the form. */
export function clearBookmarkPreview(): void {
  show(undefined);
  say(
    'Select a bookmark to view its inventory-style item card. Pasted lists are saved as separate items first.',
  );
}

/** Shows the card of the form's serial. */
export function previewBookmarkCard(): void {
  const serial = fieldText('bookmarkSerial');
  const problem = previewProblem(serial);
  // A problem takes the former card away too, so that no card stands beside a serial it doesn't
  // belong to.
  show(problem ? undefined : { serial });
  say(problem || 'Inventory item-card preview. The original item code remains in the box above.');
}

/**
 * Answers with the text to show, or an empty string when the serial can have a card.
 */
function previewProblem(serial: string): string {
  // Length is tested first, so that an overlong code gets its own explanation and not the request
  // to select one item.
  if (serial.length > LONGEST_SERIAL)
    return 'This full code is saved, but exceeds the 8,192-character direct-delivery limit. Card preview is unavailable.';
  return isSerial(serial) ? '' : 'Select one saved item to preview its card.';
}

/** Has the host save a picture of the card that is shown. */
export async function saveBookmarkScreenshot(): Promise<void> {
  // Without a card there is nothing to send, and the status line stays as it is.
  if (!bookmarkPreviewCard) return;
  const reply = await callHost('saveNativeCardScreenshot', bookmarkPreviewCard);
  // An unknown outcome is told apart from a failure, since the picture may exist all the same.
  if (isUnknown(reply)) return say(unknownText('The screenshot may have been saved.', reply));
  const { ok, cancelled, path, message } = reply;
  // After a cancelled save the former status line stays.
  if (!cancelled) say(ok ? `Screenshot saved: ${path}` : message || 'Screenshot could not be saved.');
}
