import { callHost } from '../../../bridges/desktop_contract';
import { byId, fieldText } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { fillSelect } from '../../../shared/dom/select';
import { type LineKind, setLine } from '../../../shared/dom/status_text';
import { isUnknown, unknownText } from '../../../shared/outcome';
import { openBookmarkFolder } from './saved_folders';
import { folderChoices } from './saved_list';
import { bookmarkGroups } from './saved_model';
import { savedCollection } from './saved_selection';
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
  fillSelect(byId('saveItemsExisting'), folderChoices(bookmarkGroups(savedCollection())));
  showFolderField();
  byId('saveItemsChoose').focus({ preventScroll: true });
  byId('saveItemsImportPanel').scrollIntoView({ block: 'nearest' });
}

/** Reads a save that the user picks, or the same one again with its owner's account id. */
async function preview(retry: boolean): Promise<void> {
  byId('saveItemsDestination').hidden = true;
  say('Reading save locally…');
  const save = await callHost('previewSaveItems', {
    retry,
    account: retry ? fieldText('saveItemsAccount') : '',
  });
  if (save.canceled) return say('No file selected.');
  byId('saveItemsAccountRow').hidden = !save.needsAccount;
  if (!save.ok) return say(save.message || 'The save could not be read.', 'bad');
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
  const request = {
    mode: intoNewFolder() ? ('new' as const) : ('existing' as const),
    folder: fieldText(intoNewFolder() ? 'saveItemsNew' : 'saveItemsExisting'),
    skipDuplicates: byId<HTMLInputElement>('saveItemsSkip').checked,
  };
  const reply = await importThroughHost(() => callHost('commitSaveItems', request));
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
