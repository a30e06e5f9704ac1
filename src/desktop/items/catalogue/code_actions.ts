/*
 * Carries out what the catalogue's buttons do with chosen codes apart from sending them: copying,
 * opening a link, bookmarking and validating. Each handler reads the active row or the checked
 * rows when it is pressed and reports on the catalogue's status line. Both bookmark buttons share
 * one saving path and differ in their rows and wording. Validation waits for the host, then swaps
 * a new row into the catalogue and draws the list again, so the active row has to be looked up
 * afresh afterwards.
 */
import { callHost } from '../../../bridges/desktop_contract';
import { byId } from '../../../shared/dom/elements';
import type { LineKind } from '../../../shared/dom/status_text';
import { unknownText } from '../../../shared/outcome';
import { copyText, getValue, setOutput } from '../../shell/form';
import { LINK_NOT_OPENED, openLink } from '../../shell/links';
import { serialValidationMessage } from '../delivery/delivery_text';
import { readVerdict, type SerialVerdict } from '../delivery/serial_verdict';
import { withCatalogueItems } from '../saved/saved_edits';
import { persistSerialBookmarks } from '../saved/saved_store';
import { renderBl4Codes } from './catalogue_list';
import {
  type Bl4CatalogEntry,
  bl4BookmarkPayload,
  bl4EntryId,
  bl4ValidSerialEntries,
} from './catalogue_model';
import { activeBl4Entry, bl4SelectedEntries, catalogueIndex, replaceRows } from './catalogue_rows';
import { setBl4DeliveryStatus, setBl4Status } from './catalogue_status';

const copy = (text: unknown, label: string) => copyText(text, byId('bl4Status'), label);

/**
 * The count in the label is of the serials that passed the validity filter, so it can be lower
 * than the number of checked rows.
 */
function copySelectedBl4Serials(): Promise<void> {
  const serials = bl4ValidSerialEntries(bl4SelectedEntries()).map(({ serial }) => serial);
  return copy(serials.join('\n'), `${serials.length} BL4 serial(s)`);
}

async function openBl4Lootlemon(): Promise<void> {
  // No active row and a row without a link both end as an empty `url`, and so share one message.
  const { url = '' } = activeBl4Entry() ?? {};
  if (!url) setBl4Status('This BL4 code does not have a Lootlemon URL in the local catalog.');
  else if (await openLink(url)) setBl4Status('Opened Lootlemon link.', 'ok');
  else setBl4Status(LINK_NOT_OPENED, 'bad');
}

async function addBl4EntriesToBookmarks(
  rows: Bl4CatalogEntry[],
  tell: (added: number, updated: number) => string,
): Promise<void> {
  // Rows without a valid serial drop out here; when none is left, the bookmarks are not touched at
  // all.
  const codes = bl4ValidSerialEntries(rows).map(bl4BookmarkPayload);
  if (!codes.length) return setBl4Status('No valid @U serials were available to bookmark.');
  let done = '';
  // `done` is filled in while the edit runs, so the second argument is a function that reads it
  // late. Passing the string itself would hand over the empty start value.
  const saved = await persistSerialBookmarks(
    (collection) => {
      const { added, ...changed } = withCatalogueItems(collection, codes);
      // Five codes of which three are new give 3 added and 2 updated.
      done = tell(added, codes.length - added);
      return changed;
    },
    () => done,
  );
  if (saved.ok) setBl4Status(done, 'ok');
  else if (saved.unknown) setBl4Status(unknownText('The bookmarks may have been saved.', saved), 'warning');
  else setBl4Status(`Bookmarks could not be saved: ${saved.message}`, 'bad');
}

async function bookmarkActiveBl4Code(): Promise<void> {
  const row = activeBl4Entry();
  if (!row) return setBl4Status('Select a BL4 code to bookmark.');
  await addBl4EntriesToBookmarks(
    [row],
    (added, updated) => `Bookmarked selected BL4 code locally: ${added} added, ${updated} updated.`,
  );
}

const VERDICT_CODES: Record<string, string> = { VUZED: 'PASS', ERROR: 'ERROR' };

/** Writes a verdict into its row, which may have been replaced while the validator worked. */
function keepVerdict(judged: Bl4CatalogEntry, { answered, status, detail }: SerialVerdict): void {
  // The row is looked up again by its id, and the verdict is discarded if that id now carries
  // another serial.
  const row = catalogueIndex.byId.get(bl4EntryId(judged));
  if (!row || row.serial !== judged.serial) return;
  // An answered VUZED becomes PASS, and an answered status outside the table becomes FAIL. Without
  // an answer the status is ignored and the row reads UNCHECKED.
  const code = answered ? (VERDICT_CODES[status] ?? 'FAIL') : 'UNCHECKED';
  replaceRows(new Map([[row, { ...row, dorvane_validator: code, dorvane_validator_detail: detail }]]));
  renderBl4Codes();
}

/** The delivery's line has scrolled away by the time the button is in sight, so the catalogue's says it too. */
function sayOfValidation(message: string, kind?: LineKind): void {
  setBl4DeliveryStatus(message, kind);
  setBl4Status(message, kind);
}

async function validateBl4ActiveSerial(): Promise<void> {
  const row = activeBl4Entry();
  if (!row) return sayOfValidation('Select a BL4 code first.');
  const problem = serialValidationMessage(row.serial);
  if (problem) return sayOfValidation(problem, 'bad');
  sayOfValidation('Validating active BL4 serial locally...');
  const reply = await callHost('validatorBasic', row.serial!);
  const verdict = readVerdict(reply);
  // Taken before the verdict is stored, because storing it can itself change which row is active.
  // This way a move by the user is told apart from a move caused by the filter.
  const stillActive = activeBl4Entry()?.serial === row.serial;
  // The verdict is kept even if the user has gone on to another code.
  keepVerdict(row, verdict);
  // Beside another code the words would seem to be about that one.
  if (!stillActive) return setBl4Status('');
  const { answered, status } = verdict;
  const summary = answered
    ? verdict.summary
    : 'Local validator unavailable or inconclusive; confirmed exact @U serial format only.';
  // Under a filter the verdict itself may have taken the code out of the list, and opened the next one.
  const say = activeBl4Entry()?.serial === row.serial ? sayOfValidation : setBl4Status;
  // Only VUZED is shown as a success; the other outcomes use the default warning kind.
  if (answered && status === 'VUZED') say(`Confirmed: ${summary}`, 'ok');
  else if (answered && status === 'ERROR') say(`Confirmed format, validator returned Error: ${summary}`);
  else say(`Confirmed with warning: ${summary}`);
  // With an answer the box shows the validator's output, or the summary if that is empty. Without
  // one it shows the whole reply for diagnosis.
  setOutput(
    byId('bl4Output'),
    answered ? reply.output || summary : { ok: true, message: summary, validator: reply },
  );
}

/** What can be done with the chosen codes besides sending them, by the id of its button. */
export const CODE_ACTIONS = {
  bl4CopySelectedBtn: copySelectedBl4Serials,
  bl4CopySerialBtn: () => copy(activeBl4Entry()?.serial, 'BL4 serial'),
  bl4CopyBreakdownBtn: () => copy(getValue('bl4Breakdown'), 'BL4 parts breakdown'),
  bl4OpenLootlemonBtn: openBl4Lootlemon,
  bl4BookmarkBtn: bookmarkActiveBl4Code,
  bl4ImportSelectedBtn: () =>
    addBl4EntriesToBookmarks(
      bl4SelectedEntries(),
      (added, updated) => `Imported selected BL4 code(s) to bookmarks: ${added} added, ${updated} updated.`,
    ),
  bl4ValidateBtn: validateBl4ActiveSerial,
};
