import { MOST_REPORTED } from '../../../bridges/editor_card';
import { byId } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { fillSelect } from '../../../shared/dom/select';
import { setText } from '../../../shared/dom/status_text';
import { fieldsOf } from '../../../shared/loose_data';
import { isSerial, LONGEST_SERIAL, SHORTEST_SERIAL } from '../../../shared/serial_text';
import { QELTItemCards } from '../../cards/card_view';
import { onEditorLoad, onEditorMessage, postToEditor } from './editor_frame';

const SETTLE_MS = 650;
const SHOWN_SIGNS = 18;
const UPDATING = 'Updating card…';
const CURRENT = 'Current editor item';

let codes: string[] = [];
let timer: ReturnType<typeof setTimeout> | undefined;
/** A card is wanted; one is being built. The game builds one at a time. */
let pending = false;
let busy = false;
/** Counts the cards that were taken down, so that a late one says nothing. */
let revision = 0;

const chooser = () => byId<HTMLSelectElement>('editorCardChoice');
const selected = () => chooser().value;
const followsEdits = () => byId<HTMLInputElement>('editorCardAuto').checked;
const isVisible = () => !document.hidden && byId('tab-dorv-editor').classList.contains('active');
const say = (text: string) => setText(byId('editorLiveCardStatus'), text);

/** Keeps the card of the item that the editor's builder makes beside the editor. */
export function wireLiveCard(): void {
  onEditorMessage(({ qeltEditorCard }) => {
    const { serials } = fieldsOf(qeltEditorCard);
    if (!Array.isArray(serials) || serials.length > MOST_REPORTED) return;
    const reported = [...new Set(serials.filter(isCardSerial))];
    if (reported.join() !== codes.join()) takeCodes(reported);
  });
  onEditorLoad(() => {
    takeCodes([]);
    postToEditor({ qeltEditorCardRequest: true });
  });
  listen('change', { editorCardChoice: follow, editorCardAuto: follow });
  byId('editorCardRefresh').addEventListener('click', () => {
    invalidate(selected() ? UPDATING : 'Build or choose one item first.');
    schedule();
  });
  followVisibility();
}

function isCardSerial(text: unknown): text is string {
  if (typeof text !== 'string' || text !== text.trim()) return false;
  return text.length >= SHORTEST_SERIAL && text.length <= LONGEST_SERIAL && isSerial(text);
}

function followVisibility(): void {
  let visible = isVisible();
  const look = () => {
    if (visible === isVisible()) return;
    visible = !visible;
    follow();
  };
  new MutationObserver(look).observe(byId('tab-dorv-editor'), { attributeFilter: ['class'] });
  document.addEventListener('visibilitychange', look);
}

function takeCodes(reported: string[]): void {
  codes = reported;
  const items = codes.map((value, at) => ({
    value,
    label: `Item ${at + 1} · ${value.slice(0, SHOWN_SIGNS)}…`,
  }));
  const wanted = codes.length === 1 ? codes[0] : selected();
  fillSelect(chooser(), [{ value: '', label: 'Choose one item to preview' }, ...items], wanted);
  chooser().hidden = codes.length < 2;
  follow();
}

/** Takes the card down after any change, says what comes next, and asks for a new one if that is wanted. */
function follow(): void {
  invalidate(waitingText());
  if (followsEdits()) schedule();
}

function waitingText(): string {
  if (!isVisible()) return 'Preview paused while the editor is hidden.';
  if (!codes.length) return 'Build or select an item to see its card.';
  if (!selected()) return 'Choose one item to preview.';
  return followsEdits() ? 'Waiting for edits to settle…' : 'Preview paused. Click Refresh card.';
}

function invalidate(text: string): void {
  revision++;
  clearTimeout(timer);
  pending = false;
  byId('editorLiveCard').replaceChildren();
  say(text);
}

function schedule(): void {
  if (!selected() || !isVisible()) return;
  pending = true;
  clearTimeout(timer);
  timer = setTimeout(render, SETTLE_MS);
}

async function render(): Promise<void> {
  if (busy) return;
  pending = false;
  busy = true;
  const mine = revision;
  say(UPDATING);
  await QELTItemCards.show(byId('editorLiveCard'), { serial: selected(), name: CURRENT }).cardRequest;
  busy = false;
  if (revision === mine) say(CURRENT);
  if (pending) schedule();
}
