/*
 * Brings the items of a game save into a Saved Items folder, with a preview call to the host and
 * then a commit call. A preview that succeeds records its account and facts in `shown` and
 * uncovers the destination fields. The commit has the host read its save again and compares the
 * result with `shown`, so a preview has to come first. Choosing, decoding and committing run with
 * the panel's buttons disabled, which keeps one from starting while another is under way.
 */
import { callHost } from '../../../bridges/desktop_contract';
import { confirmAction } from '../../../shared/dom/dialogs';
import { byId, fieldText } from '../../../shared/dom/elements';
import { focusOn } from '../../../shared/dom/focus';
import { onPress } from '../../../shared/dom/press';
import { type LineKind, setLine } from '../../../shared/dom/status_text';
import { isUnknown, unknownText } from '../../../shared/outcome';
import { openBookmarkFolder } from './saved_folders';
import { importThroughHost } from './saved_store';

// The host reads the save, keeps its items between the two calls, and writes them into the Saved Items.

const say = (text: string, kind?: LineKind) => setLine(byId('saveItemsPreview'), text, kind);
const intoNewFolder = () => fieldText('saveItemsMode') === 'new';

function showFolderField(): void {
  byId('saveItemsNewLabel').hidden = !intoNewFolder();
  byId('saveItemsExistingLabel').hidden = intoNewFolder();
}

function openPanel(): void {
  byId('saveItemsImportPanel').hidden = false;
  showFolderField();
  focusOn(byId('saveItemsChoose'));
  byId('saveItemsImportPanel').scrollIntoView({ block: 'nearest' });
}

const readSave = (request: { retry: boolean; account: string }) => callHost('previewSaveItems', request);

/** The save that the panel shows, and what the PC said of it. */
let shown: { account: string; facts: string } | undefined;

/**
 * Puts the four values in a fixed order as one string, so that two reads compare with `===`: name
 * "Ann", level 5, 12 and 3 items give `["Ann",5,12,3]`. The rest of the reply, such as the
 * suggested folder, plays no part.
 */
const factsOf = ({ name, level, backpack, equipped }: Awaited<ReturnType<typeof readSave>>) =>
  JSON.stringify([name, level, backpack, equipped]);

/** The PC holds one save for all windows. Whether its items may be imported as those that are shown here. */
async function mayImport(): Promise<boolean> {
  // The account is the one the preview succeeded with, not what the field holds by now.
  const save = await readSave({ retry: true, account: shown?.account ?? '' });
  // A failed read proves neither a match nor a mismatch, so the user decides.
  if (!save.ok) {
    const message = `The PC could not confirm which save it holds: ${save.message}\nImport its items all the same?`;
    return confirmAction({ message, action: 'Import', careful: true });
  }
  // Before the first successful preview there are no facts, and a string never equals undefined,
  // so nothing is imported then.
  if (factsOf(save) === shown?.facts) return true;
  byId('saveItemsDestination').hidden = true;
  say('The PC has read another save since, for another window. Choose yours again.', 'warning');
  return false;
}

/** Reads a save that the user picks, or the same one again with its owner's account id. */
async function preview(retry: boolean): Promise<void> {
  // Hidden before the read and uncovered only at the end, so a cancelled or failed read leaves no
  // destination to import into.
  byId('saveItemsDestination').hidden = true;
  say('Reading save locally…');
  const account = retry ? fieldText('saveItemsAccount') : '';
  const save = await readSave({ retry, account });
  if (save.canceled) return say('No file selected.');
  // After a failure the account id is still there for the next attempt.
  if (save.ok || save.needsAccount) byId('saveItemsAccountRow').hidden = !save.needsAccount;
  if (!save.ok) return say(save.message || 'The save could not be read.', 'bad');
  // Set only after a successful read; a failed one leaves the facts of the preview before it.
  shown = { account, facts: factsOf(save) };
  byId<HTMLInputElement>('saveItemsNew').value = save.suggestedFolder ?? '';
  const { name, level, backpack, equipped } = save;
  say(
    level
      ? `${name} · Level ${level}: ${backpack} backpack + ${equipped} equipped items. Lost Loot excluded.`
      : `${name}: ${backpack} backpack + ${equipped} equipped items. Lost Loot excluded.`,
  );
  byId('saveItemsDestination').hidden = false;
}

async function commit(): Promise<void> {
  // The fields are read before the first await, so an edit made while the save is being confirmed
  // does not change this import.
  const request = {
    mode: intoNewFolder() ? ('new' as const) : ('existing' as const),
    folder: fieldText(intoNewFolder() ? 'saveItemsNew' : 'saveItemsExisting'),
    skipDuplicates: byId<HTMLInputElement>('saveItemsSkip').checked,
  };
  if (!(await mayImport())) return;
  const reply = await importThroughHost(() => callHost('commitSaveItems', request));
  // Has to come before the test of `ok`: an import with an unknown outcome may have happened and
  // must not be reported as failed.
  if (isUnknown(reply)) return say(unknownText('The items may have been imported.', reply), 'warning');
  if (!reply.ok) return say(reply.message || 'The items could not be imported.', 'bad');
  const { destination = request.folder, imported, skipped } = reply;
  openBookmarkFolder(destination);
  byId('saveItemsDestination').hidden = true;
  say(
    skipped
      ? `Imported ${imported} items into ${destination} · ${skipped} duplicates skipped.`
      : `Imported ${imported} items into ${destination}.`,
    'ok',
  );
}

const ACTIONS = {
  saveItemsChoose: () => preview(false),
  saveItemsDecode: () => preview(true),
  saveItemsCommit: commit,
};

async function withButtonsOff(work: () => Promise<void>): Promise<void> {
  const buttons = [...Object.keys(ACTIONS), 'saveItemsCancel'].map(byId<HTMLButtonElement>);
  for (const button of buttons) button.disabled = true;
  try {
    await work();
  } finally {
    // Runs after a failure too; otherwise a rejected call would leave the panel's buttons
    // disabled.
    for (const button of buttons) button.disabled = false;
  }
}

/** Binds the import of a save's items. */
export function wireSaveImport(): void {
  byId('saveItemsImportOpen').addEventListener('click', openPanel);
  byId('saveItemsMode').addEventListener('change', showFolderField);
  byId('saveItemsCancel').addEventListener('click', () => {
    byId('saveItemsImportPanel').hidden = true;
  });
  for (const [id, work] of Object.entries(ACTIONS)) onPress(byId(id), () => withButtonsOff(work));
}
