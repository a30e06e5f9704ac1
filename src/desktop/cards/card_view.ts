import { callHost, type HostReply, wasSilent } from '../../bridges/desktop_contract';
import { all, make } from '../../shared/dom/elements';
import { nameWith } from '../../shared/dom/focus';
import { readUntilThere } from '../../shared/read_until_there';
import { LONGEST_SERIAL } from '../../shared/serial_text';
import { errorText, textOf } from '../../shared/text';
import type { ItemCardEntry } from './card_entry';
import { acceptedScreenshot, catalogImage, clearCatalog, loadPicture } from './card_pictures';
import { cardButton, QELTCardPreview } from './card_popout';
import { drawCard, drawWithFacts, standIn } from './drawn_card';

/** A card's element. `cardRequest` settles, and never rejects, once a picture or its stand-in is shown. */
export type CardElement = HTMLElement & { cardRequest?: Promise<void> };

/** What a card tells its element with the event "qelt-card-name". */
export interface CardName {
  serial: string;
  name: string;
  source: string;
}

/** One showing of an item in an element. */
interface Card {
  element: CardElement;
  entry: ItemCardEntry;
  serial: string;
  /** What is known of the item without a picture, drawn in its place. */
  face: HTMLElement;
  caption: HTMLElement;
  /** False once the element has left the page or shows something else; nothing may touch it then. */
  live: () => boolean;
}

type GameCard = HostReply<'nativeItemPreview'>;

export const LOADING = 'Loading item card…';
const MOST_JOBS = 8;
const EXPANDED = ' · expanded layout';
/** A picture that takes longer than this many milliseconds is worth asking the host what it knows of the item. */
const USUAL_WAIT = 1000;

/** The cards that found no picture, by their stand-ins. */
const withoutPicture = new WeakMap<Element, Card>();
const waiting: (() => void)[] = [];
let running = 0;

/** Runs a job once fewer than eight others run, first come first served. */
async function inTurn(job: () => Promise<void>): Promise<void> {
  // Never at once: the caller has yet to put a new element into the page.
  await new Promise<void>((start) => {
    if (running === MOST_JOBS) return void waiting.push(start);
    running++;
    start();
  });
  try {
    await job();
  } finally {
    const next = waiting.shift();
    if (next) next();
    else running--;
  }
}

/**
 * Fills an element with what is known of an item, and then with the best picture of it: its screenshot, the
 * catalogue's, or one by the game.
 */
function show(element: CardElement, entry: ItemCardEntry): CardElement {
  const face = standIn();
  const caption = make('div', { class: 'item-card-caption', 'data-i18n-ui': true, text: LOADING });
  element.replaceChildren(face, caption);
  element.classList.add('bl4-item-card');
  element.dataset.i18nSkip = '';
  element.classList.remove('hidden', 'native-game-card');
  drawCard(element, face, entry);
  const live = () => element.isConnected && element.contains(caption);
  const card = { element, entry, serial: textOf(entry.serial), face, caption, live };
  requestPicture(card);
  // A card that found no picture has asked already.
  const isWaiting = () => live() && face.isConnected && !withoutPicture.has(face);
  setTimeout(() => isWaiting() && drawFace(card), USUAL_WAIT);
  return element;
}

const drawFace = ({ element, face, entry, serial }: Card) =>
  drawWithFacts(element, face, serial.length > LONGEST_SERIAL ? { ...entry, serial: '' } : entry);

function requestPicture(card: Card): void {
  const search = inTurn(() => findPicture(card));
  card.element.cardRequest = search.catch((error) => {
    if (error instanceof HostSilent) askAgain(card);
    return showFailure(card, errorText(error));
  });
}

/** The line to the host was gone, as a phone's often is for a moment. */
class HostSilent extends Error {}

/** The cards whose question the host has not answered. One loop asks for all of them, after longer and longer pauses. */
const unanswered = new Set<Card>();
let isAsking = false;

function askAgain(card: Card): void {
  unanswered.add(card);
  if (isAsking) return;
  isAsking = true;
  void readUntilThere(async () => {
    const cards = [...unanswered].filter(({ live }) => live());
    unanswered.clear();
    cards.forEach(requestPicture);
    await Promise.all(cards.map(({ element }) => element.cardRequest));
    isAsking = unanswered.size > 0;
    return !isAsking;
  });
}

/** Looks again for the pictures that could not be had. Lists keep their tiles, so nothing else would. */
export function retryMissingPictures(): void {
  for (const face of all('.bl4-card-stand-in')) {
    const card = withoutPicture.get(face);
    withoutPicture.delete(face);
    if (card) requestPicture(card);
  }
}

async function findPicture(card: Card): Promise<void> {
  const { entry, serial, live } = card;
  if (!serial.startsWith('@U') || serial.length > LONGEST_SERIAL)
    throw new Error('Card unavailable for this code · original preserved');
  const screenshot = await acceptedScreenshot(entry);
  if (!live() || (await tryPicture(card, screenshot, entry.image_source || 'Community screenshot'))) return;
  const listed = await catalogImage(serial);
  if (!live() || (await tryPicture(card, listed?.image, 'RYX item card', listed?.itemCard?.name))) return;
  if (live()) await showGameCard(card, Boolean(listed) || /ryx/i.test(entry.image_source ?? ''));
}

/** Shows a picture that the card can do without; answers whether it loaded. */
async function tryPicture(card: Card, address: string | undefined, source: string, name = '') {
  if (!address) return false;
  try {
    await putPicture(card, address, name);
  } catch {
    return false;
  }
  if (card.live()) card.caption.textContent = source;
  return true;
}

async function putPicture({ element, entry, caption, live }: Card, address: string, name: string) {
  const picture = await loadPicture(address, name || entry.name || 'Item card');
  if (!live()) return;
  for (const replaced of all('.bl4-card-stand-in, .item-card-serial-fallback, img', element))
    replaced.remove();
  caption.before(picture);
  QELTCardPreview.attach(element, picture, live);
}

/** The address of the game's picture. Throws the game's refusal, or these words when it gave none. */
function gamePicture(reply: GameCard, unsaid: string): string {
  if (!reply.ok || !reply.image?.base64) throw new Error(reply.message || unsaid);
  return `data:image/png;base64,${reply.image.base64}`;
}

function gameCaption({ offline, image }: GameCard): string {
  if (offline) return 'Cached game card · previous session';
  return image?.warnings?.length ? 'Game card · some artwork unavailable' : 'Game card · standalone stats';
}

/** An item of the catalogue keeps the title it has there; the game names the others. */
async function showGameCard(card: Card, catalogued: boolean): Promise<void> {
  const { element, serial, caption, live } = card;
  const reply = await callHost('nativeItemPreview', serial);
  if (!live()) return;
  if (wasSilent(reply)) throw new HostSilent(reply.message);
  const address = gamePicture(reply, 'Open a supported BL4 game session to generate this card.');
  const name = textOf(reply.widget?.Name);
  await putPicture(card, address, name);
  if (!live()) return;
  if (name && !catalogued) {
    const detail: CardName = { serial, name, source: 'Game card' };
    element.dispatchEvent(new CustomEvent('qelt-card-name', { detail }));
  }
  const expanded = reply.image?.layout === 'expanded';
  caption.textContent = gameCaption(reply) + (expanded ? EXPANDED : '');
  caption.title =
    'Uses the game’s card builder. Equipped firmware counts and comparison context are not included.';
  if (expanded) caption.after(layoutSwitch(card, reply, address));
  element.dispatchEvent(new CustomEvent('qelt-card-ready', { detail: reply }));
}

async function compactPicture(serial: string, first: GameCard): Promise<string> {
  const reply = await callHost('nativeItemPreview', serial, true, 'compact');
  const address = gamePicture(reply, 'Compact layout unavailable');
  if (reply.serial !== first.serial || reply.session !== first.session)
    throw new Error('Card session changed. Reopen the card to switch layouts.');
  return address;
}

/** The button that changes between the game's two layouts of a card. */
function layoutSwitch(card: Card, first: GameCard, expandedAddress: string): HTMLButtonElement {
  const { caption, live } = card;
  let expanded = true;
  let compactAddress = '';
  const button = cardButton('item-card-layout-toggle', 'Compact layout', async () => {
    if (!live()) return;
    try {
      compactAddress ||= await compactPicture(card.serial, first);
      await putPicture(card, expanded ? compactAddress : expandedAddress, textOf(first.widget?.Name));
      if (!live()) return;
      expanded = !expanded;
      button.textContent = expanded ? 'Compact layout' : 'Expanded layout';
      caption.textContent = gameCaption(first) + (expanded ? EXPANDED : '');
    } catch (error) {
      if (live()) caption.textContent = errorText(error);
    }
  });
  button.title =
    'Switch layout without changing the item. Compact text may overflow for heavily modded items.';
  nameWith(button, card.element.querySelector('img')!);
  return button;
}

/** Says why there is no picture, under what is known of the item without one. */
async function showFailure(card: Card, reason: string): Promise<void> {
  const { element, serial, face, caption, live } = card;
  if (!live()) return;
  withoutPicture.set(face, card);
  element.replaceChildren(face, caption);
  caption.textContent = reason;
  if (reason.includes('Game cards are not supported by this game build')) {
    caption.textContent =
      'Game card preview is unavailable for this BL4 build. Original item code shown below; stats have not been generated.';
    caption.after(make('code', { class: 'item-card-serial-fallback', text: serial }));
  } else if (reason.includes('New game cards require a solo session'))
    caption.textContent =
      'Update the game mod and restart BL4 to generate new cards with guests. Existing cached cards remain available.';
  await drawFace(card);
}

/** Pictures of item cards. */
export const QELTItemCards = { show, catalogImage, clearCatalog };
