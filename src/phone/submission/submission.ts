import { byId, fieldText } from '../../shared/dom/elements';
import { focusOn } from '../../shared/dom/focus';
import { onPress } from '../../shared/dom/press';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { MaybeDone } from '../../shared/outcome';
import { toBase64 } from '../../shared/platform/bytes';
import { errorText, textOf } from '../../shared/text';
import { typedCode } from '../connection/connection_view';
import { bringIntoView } from '../frame/screens';
import { after } from '../operations';
import { desktopTool } from './desktop_tool';
import { type Details, fillDetails, forgetEdits, readDetails, resetDetails, wireDetails } from './details';

const PICTURE_TYPES = ['image/png', 'image/jpeg', 'image/webp'];
const LARGEST_PICTURE = 8 * 1024 * 1024;

/** What the desktop app answers about a code. */
interface Prepared {
  human?: string;
  serial?: string;
  fields?: Partial<Details>;
  capture?: { ok?: boolean; base64?: string };
}

/** What belongs to the code in the form. Another code gets another draft, so late answers land in the old one. */
interface Draft {
  /** The code as the desktop app returned it, and its readable line. */
  serial: string;
  human: string;
  picture?: { type: string; base64: string; isAttached?: boolean };
  /** Counts the uses of the file chooser, of which the last one wins. */
  choices: number;
}

const emptyDraft = (): Draft => ({ serial: '', human: '', choices: 0 });
let draft = emptyDraft();
/** A decode or a submission runs; never both. */
let working = false;

const input = (id: string) => byId<HTMLInputElement>(id);
const say = (text: string, kind?: LineKind) => setLine(byId('ryxStatus'), text, kind);

/** Binds the form that submits an item code to the outside catalogue, by way of the desktop app. */
export function wireSubmission(): void {
  wireDetails();
  byId('ryxOpen').addEventListener('click', () => {
    const form = byId<HTMLDetailsElement>('mobileRyxForm');
    form.open = true;
    focusOn(form.querySelector('summary')!);
    void bringIntoView(form, { block: 'start' });
  });
  byId('ryxSerial').addEventListener('input', () =>
    beginDraft('Code changed. Decode again or attach a new image.'),
  );
  byId('ryxImage').addEventListener('change', attach);
  byId('ryxReset').addEventListener('click', reset);
  onPress(byId('ryxPrepare'), prepare);
  onPress(byId('ryxSend'), submit);
  // The typed pairing code is the earlier PC's.
  after('otherPc', () => {
    input('ryxPairing').value = '';
  });
}

function beginDraft(status: string, kind?: LineKind): void {
  draft = emptyDraft();
  input('ryxImage').value = '';
  showPicture();
  say(status, kind);
}

function showPicture(): void {
  const preview = byId<HTMLImageElement>('ryxPreview');
  const { picture } = draft;
  preview.hidden = !picture;
  if (picture) preview.src = `data:${picture.type};base64,${picture.base64}`;
  else preview.removeAttribute('src');
}

/** Asks the desktop app while one control, or the whole form, is locked. */
async function askLocked<Reply>(
  lockId: string,
  route: 'prepare' | 'submit',
  payload: object,
): Promise<Reply> {
  working = true;
  input(lockId).disabled = true;
  try {
    return await desktopTool<Reply>(route, payload, typedCode(fieldText('ryxPairing')));
  } finally {
    working = false;
    input(lockId).disabled = false;
  }
}

async function prepare(): Promise<void> {
  if (working) return;
  const serial = fieldText('ryxSerial');
  if (!serial) return say('Paste an item code first.', 'warning');
  const mine = draft;
  say('Decoding…');
  try {
    const found = await askLocked<Prepared>('ryxPrepare', 'prepare', { serial });
    if (draft !== mine) return;
    Object.assign(mine, { serial: textOf(found.serial), human: textOf(found.human) });
    fillDetails(found.fields ?? {});
    const base64 = found.capture?.ok && found.capture.base64;
    if (base64 && !mine.picture?.isAttached) mine.picture = { type: 'image/png', base64 };
    showPicture();
    if (mine.picture) say('Details ready. Review them before submitting.', 'ok');
    else say('Details ready; image capture failed. Attach your screenshot.', 'warning');
  } catch (error) {
    if (draft === mine) say(errorText(error), 'bad');
  }
}

async function attach(): Promise<void> {
  const mine = draft;
  const choice = ++mine.choices;
  const file = input('ryxImage').files?.[0];
  if (!file) return;
  const usable = file.size <= LARGEST_PICTURE && PICTURE_TYPES.includes(file.type);
  const bytes = usable && (await file.arrayBuffer().catch(() => undefined));
  if (draft !== mine || choice !== mine.choices) return;
  if (!bytes) return say('Choose PNG, JPEG or WebP smaller than 8 MB.', 'bad');
  mine.picture = { type: file.type, base64: toBase64(new Uint8Array(bytes)), isAttached: true };
  showPicture();
}

async function submit(): Promise<void> {
  if (working) return;
  const payload = {
    base85: draft.serial || fieldText('ryxSerial'),
    deserialized: draft.human,
    imageBase64: draft.picture?.base64,
    imageType: draft.picture?.type,
    listing: fieldText('ryxListing'),
    creator: fieldText('ryxCreator'),
    ...readDetails(),
  };
  const { listing, name, creator, base85, imageBase64 } = payload;
  if (![listing, name, creator, base85, imageBase64].every(Boolean))
    return say('Choose a destination, enter name, creator and code, and attach an image.', 'warning');
  say('Submitting…');
  try {
    const { message } = await askLocked<{ message?: string }>('ryxFields', 'submit', payload);
    input('ryxSerial').value = '';
    forgetEdits();
    beginDraft(message || 'Submitted for review.', 'ok');
  } catch (error) {
    say(errorText(error), error instanceof MaybeDone ? 'warning' : 'bad');
  }
}

/** The pairing code and the creator stay for the next code. */
function reset(): void {
  resetDetails();
  for (const id of ['ryxSerial', 'ryxListing']) input(id).value = '';
  beginDraft('Ready for a new code.');
}
