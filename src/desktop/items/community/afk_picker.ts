import { byId, fieldText } from '../../../shared/dom/elements';
import { onEnter, onPress } from '../../../shared/dom/press';
import { fillSelect } from '../../../shared/dom/select';
import { setLine } from '../../../shared/dom/status_text';
import { errorText } from '../../../shared/text';
import { appendLoot } from '../../afk/settings';
import { fetchFolder, LibraryPages, type LibraryRow, rowName, rowSize } from './library_calls';
import { lastChoiceWins } from './library_runner';

const pages = new LibraryPages();
let busy = false;

const folderList = () => byId<HTMLSelectElement>('afkCommunityFolder');

async function browse(page: Promise<LibraryRow[]>): Promise<string> {
  const rows = await page;
  const folders = rows.map((row) => ({
    value: row.id,
    label: [rowName(row), rowSize(row)].filter(Boolean).join(' · '),
    data: true,
  }));
  fillSelect(folderList(), [{ value: '', label: 'Choose a folder' }, ...folders], '');
  return rows.length
    ? 'Choose a folder, then add it to the loot pool or guaranteed items.'
    : 'No folders found.';
}

async function addToAfk(guaranteed: boolean): Promise<string> {
  if (!folderList().value) throw new Error('Choose a folder first.');
  const { status, folder } = await fetchFolder(folderList().value);
  if (status !== 'approved') throw new Error('Only approved community folders can be added.');
  const codes = folder.items.map((item) => item?.serial);
  if (!codes.length || codes.some((code) => typeof code !== 'string' || !code.trim()))
    throw new Error('This folder has missing item codes. Nothing added.');
  const { ok, message } = appendLoot(codes, guaranteed);
  if (!ok) throw new Error(message);
  return `Added ${codes.length} item code(s) from “${folder.title}” to ${guaranteed ? 'guaranteed items' : 'the loot pool'}.`;
}

const search = () => browse(pages.search(fieldText('afkCommunitySearch')));
const hasChoice = () => folderList().value !== '';

/** Each operation answers what the picker's note says afterwards. */
const BUTTONS: Record<string, { operation: () => Promise<string>; usable: () => boolean }> = {
  afkCommunitySearchBtn: { operation: search, usable: () => true },
  afkCommunityPrevious: { operation: () => browse(pages.back()), usable: () => pages.hasPrevious },
  afkCommunityNext: { operation: () => browse(pages.forward()), usable: () => pages.hasNext },
  afkCommunityAdd: { operation: () => addToAfk(false), usable: hasChoice },
  afkCommunityGuaranteed: { operation: () => addToAfk(true), usable: hasChoice },
};

function enableButtons(): void {
  for (const [id, { usable }] of Object.entries(BUTTONS))
    byId<HTMLButtonElement>(id).disabled = busy || !usable();
}

const run = lastChoiceWins<string>(async (operation) => {
  busy = true;
  enableButtons();
  try {
    setLine(byId('afkCommunityNote'), await operation());
  } catch (error) {
    setLine(byId('afkCommunityNote'), errorText(error), 'bad');
  }
  busy = false;
  enableButtons();
});

/** Gives the AFK lobby a choice of the library's folders, below its choice of the user's own. */
export function wireAfkCommunityPicker(): void {
  const ownFolders = byId('afkBookmarkFolder').closest('label')!;
  ownFolders.after(byId<HTMLTemplateElement>('afkCommunityTemplate').content);
  const picker = byId<HTMLDetailsElement>('afkCommunityPicker');
  picker.addEventListener('toggle', () => picker.open && folderList().length === 1 && run(search));
  onEnter(byId('afkCommunitySearch'), () => run(search));
  folderList().addEventListener('change', enableButtons);
  for (const [id, { operation }] of Object.entries(BUTTONS)) onPress(byId(id), () => run(operation));
  enableButtons();
}
