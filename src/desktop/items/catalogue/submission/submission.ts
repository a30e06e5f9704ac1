/*
 * Runs the form that submits an item code, from opening and filling it to sending it and reporting
 * the outcome. Typing a code drops the old card and plans a new one after a pause, while the
 * buttons cancel that plan and act at once. Work that waits takes a `watchCode` test first and
 * asks it afterwards, so that results for an earlier code don't land beside a new one. The preview
 * text doubles as a snapshot of the form, and comparing it with `settledForm` shows whether
 * anything unsent would be lost.
 */
import { type CodeSubmission, callHost, hostOffers } from '../../../../bridges/desktop_contract';
import { openDialog } from '../../../../shared/dom/dialogs';
import { byId } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { toBase64 } from '../../../../shared/platform/bytes';
import { afterPause } from '../../../../shared/time';
import { report } from '../../../shell/activity';
import { copyText } from '../../../shell/form';
import { wouldBeLost } from '../../../shell/page_losses';
import { collectEditorSerials } from '../../editor_tab/editor_serials';
import { setBl4Status } from '../catalogue_status';
import {
  CAPTURE_NAME,
  captureRyxSubmitCardAsScreenshot,
  dropCard,
  generateRyxSubmitItemCard,
  givenCode,
  normalizeRyxSubmitSerial,
  watchCode,
} from './submission_card';
import {
  attachedPicture,
  clearFields,
  controlOf,
  fillRyxSubmitTypeOptions,
  readValues,
  say,
  showResultText,
  updateRyxSubmitImagePreview,
  updateRyxSubmitPayloadPreview,
  writeValues,
} from './submission_fields';
import { submissionOutcome, validateRyxSubmitForm } from './submission_model';

/** In milliseconds. */
const TYPING_PAUSE = 450;

/**
 * Does nothing if both code fields are empty by then. Passing `false` keeps what the user typed in
 * the other fields.
 */
const typedCard = afterPause(TYPING_PAUSE, () => givenCode() && generateCard(false));

const dialog = () => byId<HTMLDialogElement>('ryxSubmitModal');

/** What the form held when it was last emptied or sent; empty until it is first opened. */
let settledForm = '';

/**
 * Asking this also redraws the preview, since the comparison needs its current text.
 */
const holdsUnsent = () => settledForm !== '' && updateRyxSubmitPayloadPreview() !== settledForm;

/**
 * The snapshot has to come after the fields are emptied; taken earlier, the blank form would count
 * as unsent work.
 */
function clearRyxSubmitForm(): void {
  typedCard.cancel();
  dropCard(
    'Paste a serial and click Fill deserialized to preview the item card and auto-fill fields we can decode.',
  );
  clearFields();
  settledForm = updateRyxSubmitPayloadPreview();
  showResultText('No submission sent yet.');
  say(
    'Paste a @U Base85 code, then Fill deserialized / Generate item card. Attach an image before submitting.',
  );
}

function openRyxSubmitModal(): void {
  // Unsent entries survive closing and reopening; a form that was sent or left untouched starts
  // blank.
  if (!holdsUnsent()) clearRyxSubmitForm();
  openDialog(dialog(), controlOf('base85'));
}

function generateCard(overwrite: boolean): Promise<void> {
  typedCard.cancel();
  return generateRyxSubmitItemCard({ overwrite });
}

/** After typing in one code field the other one is out of date. */
function scheduleRyxSubmitItemCard(outdated: 'base85' | 'deserialized'): void {
  // Dropping the card at once also makes work still running for the old code stop when it next
  // checks.
  dropCard('Serial changed. Generating a new item card...');
  // `givenCode` prefers Base85, so an old Base85 code left here would win over a newly typed
  // deserialized one.
  writeValues({ [outdated]: '' });
  typedCard.schedule();
}

async function useDorvEditorSerialForRyxSubmit(): Promise<void> {
  const serials = collectEditorSerials();
  if (!serials.length) return say('No @U serial found in the Dorv Editor. Build or serialize an item first.');
  writeValues({ base85: serials[0], deserialized: '' });
  // Not awaited yet: the work writes its first status line before it first waits. The note about
  // several serials then replaces that line without covering the final result.
  const generated = generateCard(true);
  if (serials.length > 1) say(`Found ${serials.length} editor serials; using the first one.`);
  await generated;
}

/** The picture travels as its path where the host knows that, else as its bytes. Nothing when it can't be read. */
async function ryxSubmitRequestPayload(picture: File): Promise<CodeSubmission | undefined> {
  // `name` here is the picture's file name; the payload's own `name` is the item's, from the form.
  const { name, type, size } = picture;
  const imagePath = window.qelt?.getPathForFile?.(picture) ?? '';
  const payload = { ...readValues(), imagePath, imageName: name, imageType: type, imageSize: size };
  if (imagePath) return payload;
  const bytes = await picture.arrayBuffer().catch(() => undefined);
  // An empty file is treated like one that could not be read.
  if (!bytes?.byteLength) return undefined;
  const imageBase64 = toBase64(new Uint8Array(bytes));
  return { ...payload, imageName: name || CAPTURE_NAME, imageType: type || 'image/png', imageBase64 };
}

async function handleRyxSubmit(): Promise<void> {
  // A planned card would raise the code's revision while the submission is being prepared, and so
  // stop it.
  typedCard.cancel();
  const unchanged = watchCode();
  if (givenCode() && !(await normalizeRyxSubmitSerial())) return;
  const picture = attachedPicture();
  // The fields are read again here because normalizing may have just filled in the second code.
  const problem = validateRyxSubmitForm(readValues(), picture);
  if (problem || !picture) return say(problem, 'bad');
  if (!hostOffers('submitRyxCode')) return say('RYX submit helper is not available in this build.', 'bad');
  const payload = await ryxSubmitRequestPayload(picture);
  if (!payload)
    return say(
      'QELT could not access the selected image. Generate the item card or choose a file and retry.',
      'bad',
    );
  // Normalizing and reading the picture both wait, so the payload could by now hold a code the
  // user has replaced.
  if (!unchanged())
    return say('Serial changed while preparing submission. Review the new card and submit again.');
  await submitRyxForm(payload, unchanged);
}

async function submitRyxForm(payload: CodeSubmission, unchanged: () => boolean): Promise<void> {
  // Taken before the host is called: a field edited while the submission is under way still counts
  // as unsent, even after a success.
  const form = updateRyxSubmitPayloadPreview();
  say('Submitting to RYX Pending...');
  showResultText('Submitting to RYX Pending...');
  const reply = await callHost('submitRyxCode', payload);
  const { line, kind, details } = submissionOutcome(reply, payload);
  if (kind === 'ok') settledForm = form;
  if (unchanged()) {
    showResultText(details);
    say(line, kind);
  }
  // A failure the user can see in the open form needs no second report. A success, a closed form
  // or a changed code is reported outside it as well.
  if (unchanged() && dialog().open && kind !== 'ok') return;
  // The form may be closed by now, or hold another code.
  const message = `Submission of ${payload.name}: ${line}`;
  setBl4Status(message, kind);
  report(message, kind);
}

const BUTTONS: Record<string, () => unknown> = {
  bl4SubmitRyxBtn: openRyxSubmitModal,
  ryxSubmitCloseBtn: () => dialog().close(),
  ryxSubmitClearBtn: clearRyxSubmitForm,
  ryxSubmitDecodeBtn: () => generateCard(false),
  ryxSubmitCardBtn: () => generateCard(true),
  ryxSubmitUseEditorBtn: useDorvEditorSerialForRyxSubmit,
  // `asked: true` lets the capture replace a picture the user uploaded.
  ryxSubmitUseCardShotBtn: () => captureRyxSubmitCardAsScreenshot({ asked: true }),
  ryxSubmitCopyPayloadBtn: () =>
    copyText(updateRyxSubmitPayloadPreview(), byId('ryxSubmitStatus'), 'Submission preview'),
  ryxSubmitSendBtn: handleRyxSubmit,
};

/** Only a click that also began beside the form closes it: a text selection may end there. */
function closeFromBackdrop(): void {
  let beganOutside = false;
  // The target is the dialog element itself when the press lands on the backdrop, and a child when
  // it lands on the form's content.
  dialog().addEventListener('pointerdown', ({ target }) => {
    beganOutside = target === dialog();
  });
  dialog().addEventListener('click', ({ target }) => {
    if (beganOutside && target === dialog()) dialog().close();
  });
}

/** Binds the form that submits an item code to the outside catalogue. */
export function wireCodeSubmission(): void {
  for (const [id, work] of Object.entries(BUTTONS)) onPress(byId(id), work);
  closeFromBackdrop();
  wouldBeLost(() => (holdsUnsent() ? 'The form that submits an item code has not been sent.' : ''));
  controlOf('base85').addEventListener('input', () => scheduleRyxSubmitItemCard('deserialized'));
  controlOf('deserialized').addEventListener('input', () => scheduleRyxSubmitItemCard('base85'));
  // Wrapped so that the event is not passed as the wanted type. Choosing another manufacturer
  // therefore resets the type.
  controlOf('category').addEventListener('change', () => fillRyxSubmitTypeOptions());
  byId('ryxSubmitImage').addEventListener('change', () => updateRyxSubmitImagePreview('upload'));
  const form = byId('ryxSubmitForm');
  for (const event of ['input', 'change']) form.addEventListener(event, updateRyxSubmitPayloadPreview);
  // The button sends it, which Enter in a field presses too.
  form.addEventListener('submit', (event) => event.preventDefault());
}
