/*
 * Sends the selected Saved Items to players and has the host validate the serial in the form. A
 * delivery passes through checks of the selection, its lines and the receiver, then a
 * confirmation, and only then goes to `sendSerialPayload`; the first check that fails ends it with
 * a message. Short messages go to two status lines through `say`, while longer details go to the
 * output box. Validation reports to its own line but shares that output box.
 */
import { callHost } from '../../../bridges/desktop_contract';
import { byId, fieldText } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { type LineKind, setLine } from '../../../shared/dom/status_text';
import { deliveryWhoLabel } from '../../players/scopes';
import { requestSavedDeliveryConfirmation } from '../../shell/action_dialogs';
import { getInt, setOutput } from '../../shell/form';
import { state } from '../../state';
import { sendSerialPayload, tellDelivery } from '../delivery/delivery';
import { firstLines, MOST_COPIES, serialValidationMessage } from '../delivery/delivery_text';
import { wireNamedPlayer } from '../delivery/named_player';
import { readVerdict } from '../delivery/serial_verdict';
import { bookmarkSerialLinesForEntries } from './saved_model';
import { savedDeliveryEntries } from './saved_selection';
import { setBookmarkStatus, setBookmarkValidation } from './saved_status';

const FAILURES_LISTED = 6;

const output = () => byId('bookmarkOutput');
const overridesLevel = () => byId<HTMLInputElement>('bookmarkOverrideLevel').checked;

/** The library hides the status line of the Saved Items, so the send button has one of its own too. */
function say(text: string, kind: LineKind): void {
  setBookmarkStatus(text, kind);
  setLine(byId('savedDeliveryStatus'), text, kind);
}

/**
 * Without separate details the output box repeats the short text, so it doesn't keep the summary
 * of an earlier delivery.
 */
function refuse(text: string, kind: LineKind, details = text): void {
  setOutput(output(), details);
  say(text, kind);
}

/** What is wrong with each line that is no single serial. */
function bookmarkInvalidSerialLines(lines: readonly string[]): string[] {
  return lines
    .map(serialValidationMessage)
    .flatMap((problem, at) => (problem ? [`#${at + 1}: ${problem}`] : []));
}

/** Sends the selection to the players of a mode, when each of its lines is a serial. */
async function sendBookmarkSerial(mode: string): Promise<void> {
  const entries = savedDeliveryEntries();
  if (!entries.length) return refuse('Select one or more saved serial bookmarks first.', 'warning');
  const lines = bookmarkSerialLinesForEntries(entries);
  // Bookmarks can be selected and still yield no lines, so this is checked apart from the empty
  // selection.
  if (!lines.length) return refuse('Selected bookmarks did not contain any deliverable @U serials.', 'bad');
  const invalid = bookmarkInvalidSerialLines(lines);
  // One invalid line stops the whole delivery; the good lines are not sent without it.
  if (invalid.length) {
    const heading = 'Selected bookmarks include invalid serials. Fix or uncheck them before delivery.';
    const details = [heading, ...firstLines(invalid, FAILURES_LISTED)].join('\n');
    return refuse('Selected bookmarks include invalid serials.', 'bad', details);
  }
  // Only this mode needs a chosen player, and the order below takes its receiver from the same
  // state.
  if (mode === 'selected' && !state.selectedTarget)
    return refuse('Choose a named player before sending to Named Player.', 'warning');
  await confirmAndSend(mode, entries, lines);
}

async function confirmAndSend(mode: string, entries: { name: string; group: string }[], lines: string[]) {
  const copies = getInt('bookmarkSerialCopies', 1, MOST_COPIES, 1);
  const cap = state.gameParameters.item_level_cap;
  // Built before the question is asked, so copies, level and receiver are those of the moment of
  // the press, even if the fields change while the dialog is open.
  const order = {
    mode,
    receiver: state.selectedTarget,
    party: state.players,
    text: lines.join('\n'),
    copies,
    overrideLevel: overridesLevel(),
    level: getInt('bookmarkDeliveryLevel', 1, cap, cap),
    output: output(),
    label: 'Serial Bookmarks',
  };
  // Copies apply to each line: 3 lines with 4 copies make 12, shown as "3 serial(s) (4 copies each
  // → 12 total)".
  const total = lines.length * copies;
  const destination = deliveryWhoLabel(mode);
  const what =
    copies > 1
      ? `${lines.length} serial(s) (${copies} copies each → ${total} total)`
      : `${lines.length} serial(s)`;
  // A single row is named in the question. `entries[0]` exists because the caller has already
  // turned away an empty selection.
  const question =
    entries.length > 1
      ? `Deliver ${what} from ${entries.length} bookmark row(s) to ${destination}?`
      : `Deliver ${what} from "${entries[0]!.name}" to ${destination}?`;
  if (!(await requestSavedDeliveryConfirmation(question)))
    return say('Serial bookmark delivery cancelled.', 'warning');
  say(`Sending ${total} bookmarked serial(s) to ${destination}...`, 'warning');
  const summary = [
    'Sending Serial Bookmarks delivery:',
    `Destination: ${destination}`,
    `Bookmark rows: ${entries.length}`,
    `Unique serials: ${lines.length}`,
    `Copies: ${copies}`,
    `Total to deliver: ${total}`,
    ...entries.map(({ name, group }) => `${name} | ${group}`),
  ];
  setOutput(output(), summary.join('\n'));
  // Handing over `say` makes the outcome appear in both status lines, replacing the "Sending"
  // text.
  tellDelivery(await sendSerialPayload(order), say);
}

function bookmarkValidationFailure(message: string): void {
  setBookmarkValidation(message, 'bad');
  setOutput(output(), message);
}

/** Has the host judge the form's serial. */
async function validateBookmarkSerial(): Promise<void> {
  const serial = fieldText('bookmarkSerial');
  const problem = serialValidationMessage(serial);
  // A serial that fails the local check is reported at once and never reaches the host.
  if (problem) return bookmarkValidationFailure(problem);
  setBookmarkValidation('Validating serial locally...');
  const reply = await callHost('validatorBasic', serial);
  // The verdict would confirm a serial that nobody judged.
  if (fieldText('bookmarkSerial') !== serial) return;
  const { answered, status, summary } = readVerdict(reply);
  // No answer and an ERROR verdict end alike, with the first text that the reply offers, or a
  // general one when it has none.
  if (!answered || status === 'ERROR')
    return bookmarkValidationFailure(
      reply.summary || reply.message || reply.output || 'Serial validation failed.',
    );
  // Only this status counts as a plain confirmation; others that get this far are shown as a
  // warning.
  if (status === 'VUZED') setBookmarkValidation(`Confirmed: ${summary}`, 'ok');
  else setBookmarkValidation(`Confirmed with warning: ${summary}`);
  setOutput(output(), reply.output || summary);
}

function showNeededFields(): void {
  byId('bookmarkTargetRow').hidden = fieldText('savedSendMode') !== 'selected';
  byId('bookmarkLevelRow').hidden = !overridesLevel();
}

/** Binds the section "Deliver selected items" and the form's validation. */
export function wireSavedDelivery(): void {
  wireNamedPlayer('bookmark');
  onPress(byId('savedSendBtn'), () => sendBookmarkSerial(fieldText('savedSendMode')));
  onPress(byId('bookmarkValidateBtn'), validateBookmarkSerial);
  for (const id of ['savedSendMode', 'bookmarkOverrideLevel'])
    byId(id).addEventListener('change', showNeededFields);
  // The change events fire only when the user edits a field, so the rows are set once here to
  // match the initial values.
  showNeededFields();
}
