import { callHost, hostOffers } from '../../../../bridges/desktop_contract';
import { byId, make } from '../../../../shared/dom/elements';
import { bareBase64, fromBase64 } from '../../../../shared/platform/bytes';
import { errorText, pretty, textOf } from '../../../../shared/text';
import { fillBl4ItemCard } from '../../../cards/card_fill';
import { catalogImage } from '../../../cards/card_pictures';
import {
  applyRyxSubmitCardFields,
  attachCapture,
  readValues,
  say,
  screenshotSource,
  showResultText,
  writeCodes,
} from './submission_fields';

type Card = Record<string, unknown>;

export const CAPTURE_NAME = 'qelt-item-card.png';

/** Raised whenever the code may be another one; work that began before then leaves the form alone. */
let ryxSubmitRevision = 0;
let ryxSubmitCard: Card | undefined;

/** Answers a test for whether the code is still what it is now. */
export function watchCode(): () => boolean {
  const revision = ryxSubmitRevision;
  return () => revision === ryxSubmitRevision;
}

/** The code in whichever form it was given. */
export function givenCode(): string {
  const { base85, deserialized } = readValues();
  return base85 || deserialized;
}

/** Ends all work on the present code, and takes away its card and that card's picture. */
export function dropCard(message: string): void {
  ryxSubmitRevision++;
  if (screenshotSource() === 'card') attachCapture(undefined);
  clearRyxSubmitCardPreview(message);
}

function clearRyxSubmitCardPreview(message: string): void {
  const preview = byId('ryxSubmitCardPreview');
  ryxSubmitCard = undefined;
  preview.className = '';
  delete preview.dataset.rarity;
  preview.replaceChildren(make('p', { text: message }));
}

/** Says why something ended, and answers that it failed. */
function fail(...line: Parameters<typeof say>): false {
  say(...line);
  return false;
}

/** Fills both code fields from the one that was given, and answers whether that worked. */
export async function normalizeRyxSubmitSerial(): Promise<boolean> {
  const unchanged = watchCode();
  if (!givenCode()) return fail('Paste a @U Base85 code or decoded serial first.');
  if (!hostOffers('serialToolsConvert'))
    return fail('Local serial converter is not available in this build.', 'bad');
  say('Decoding / normalizing serial locally...');
  const reply = await callHost('serialToolsConvert', givenCode());
  if (!unchanged()) return false;
  if (!reply.ok) {
    showResultText(`Serial normalize failed:\n${pretty(reply)}`);
    return fail(reply.message || 'Serial normalize failed.', 'bad');
  }
  const before = readValues();
  const codes = {
    base85: textOf(reply.serialized) || before.base85,
    deserialized: textOf(reply.deserialized) || before.deserialized,
  };
  writeCodes(codes);
  const message = reply.message || 'Converted successfully.';
  showResultText(`Serial normalized locally:\n${pretty({ ...codes, message })}`);
  say('Deserialized filled. Review metadata and attach an image before submitting.', 'ok');
  return true;
}

/** An item's card: from the catalogue or the game where the host can ask the game, else made from the item's data. */
async function findCard(serial: string): Promise<{ card?: Card; message?: string }> {
  if (!hostOffers('nativeItemPreview')) {
    const { ok, message, cards } = await callHost('serialCardResolve', { serials: [serial] });
    const [found] = cards ?? [];
    if (!ok) return { message };
    return found?.ok && found.card?.meta_ok
      ? { card: { serial, ...found.card } }
      : { message: found?.message };
  }
  const bare = { serial, meta_ok: true };
  const listed = await catalogImage(serial);
  if (listed) return { card: { ...bare, display_name: listed.itemCard?.name } };
  const { ok, widget } = await callHost('nativeItemPreview', serial, false);
  if (!ok || !widget) return { card: bare };
  const {
    Name: display_name,
    WhiteHeader: item_type,
    RarityLoc: rarity,
    ManufacturerName: manufacturer,
  } = widget;
  return { card: { ...bare, display_name, item_type, rarity, manufacturer, native_widget: widget } };
}

/** Converts the code, shows its card, fills the fields from that and takes it as the screenshot. */
export async function generateRyxSubmitItemCard({ overwrite }: { overwrite: boolean }): Promise<void> {
  dropCard('No item card for this serial yet. Fill deserialized first.');
  const unchanged = watchCode();
  if (!(await normalizeRyxSubmitSerial())) return;
  if (!hostOffers('serialCardResolve'))
    return say('Item-card resolver is not available in this build.', 'bad');
  say('Generating item card from serial...');
  try {
    const { card, message } = await findCard(givenCode());
    if (!unchanged()) return;
    if (card) return await showCard(card, overwrite);
    clearRyxSubmitCardPreview(message || 'No item card for this serial.');
    say(message || 'Could not generate an item card from this serial.');
  } catch (error) {
    if (!unchanged()) return;
    clearRyxSubmitCardPreview('Item card failed.');
    say(`Item card failed: ${errorText(error)}`, 'bad');
  }
}

async function showCard(card: Card, overwrite: boolean): Promise<void> {
  ryxSubmitCard = card;
  fillBl4ItemCard(byId('ryxSubmitCardPreview'), card);
  const filled = applyRyxSubmitCardFields(card, overwrite).join(', ');
  if (screenshotSource() !== 'upload' && !(await captureRyxSubmitCardAsScreenshot({ asked: false }))) return;
  say(
    filled
      ? `Item card generated. Auto-filled ${filled}. Screenshot uses the item card unless you upload a different image.`
      : 'Item card generated. Fill remaining RYX fields manually.',
    'ok',
  );
}

function pictureFile(base64: string): File | undefined {
  try {
    const bytes = fromBase64(bareBase64(base64));
    return new File([bytes], CAPTURE_NAME, { type: 'image/png' });
  } catch {
    return undefined;
  }
}

/** Attaches a picture of the card. It takes the place of the user's own only when the user asked for it. */
export async function captureRyxSubmitCardAsScreenshot({ asked }: { asked: boolean }): Promise<boolean> {
  const card = ryxSubmitCard;
  if (!card) return fail('Generate an item card first, then use it as the screenshot.');
  const { ok, base64 } = await callHost('captureNativeCard', card);
  if (card !== ryxSubmitCard || (!asked && screenshotSource() === 'upload')) return false;
  const picture = ok && base64 ? pictureFile(base64) : undefined;
  if (!picture) return fail('Could not capture the item card as a screenshot.', 'bad');
  attachCapture(picture);
  say(
    'Item card captured as the RYX screenshot. Upload a different image if you want a photo instead.',
    'ok',
  );
  return true;
}
