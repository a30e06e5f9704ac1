import { byId, fieldText } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { type CommunityFolder, communityFolderContract } from '../../../shared/game/community_folder';
import { MaybeDone } from '../../../shared/outcome';
import { sameData } from '../../../shared/records';
import { textOf } from '../../../shared/text';
import { wouldBeLost } from '../../shell/page_losses';
import { state } from '../../state';
import { followCollection } from '../saved/saved_list';
import { bookmarkInFolder } from '../saved/saved_model';
import { readSerialBookmarks } from '../saved/saved_store';
import { askLibrary } from './library_calls';
import { bindOperations, setLibraryStatus } from './library_runner';

const chosenFolder = () => fieldText('communitySubmitFolder');

function countItems(): void {
  const folder = chosenFolder();
  const count = () => state.bookmarks.filter(({ group }) => bookmarkInFolder(group, folder)).length;
  setText(
    byId('communitySubmitCount'),
    folder
      ? `${count()} item entries will be shared, including duplicates and subfolders.`
      : 'Choose a folder to see its item count.',
  );
}

/** What the user tells of the folder. */
const readNotes = () => ({
  title: fieldText('communitySubmitTitle'),
  creator: fieldText('communitySubmitCreator'),
  description: fieldText('communitySubmitDescription'),
});

/** The notes that were sent last, and the title that came from a folder's name: all that nobody would miss. */
let settled = { title: '', creator: '', description: '' };

/** Another folder gets a title of its own, and no notes that went out with the one before. */
function chooseFolder(): void {
  countItems();
  const { title, description } = readNotes();
  if (description === settled.description)
    byId<HTMLTextAreaElement>('communitySubmitDescription').value = settled.description = '';
  if (title && title !== settled.title) return;
  settled.title = textOf(chosenFolder().split('/').at(-1));
  byId<HTMLInputElement>('communitySubmitTitle').value = settled.title;
}

function unsentNotes(): string {
  const isUnsent = Object.entries(readNotes()).some(
    ([name, text]) => text && text !== settled[name as keyof typeof settled],
  );
  return isUnsent ? 'Your notes on the folder that you want to share have not been sent.' : '';
}

/** Whether the library holds this very folder for approval, not an older one of the same name. */
async function isSubmitted(folder: CommunityFolder): Promise<boolean> {
  const { submissions = [] } = await askLibrary('mine');
  for (const { id, title, status } of submissions) {
    if (title !== folder.title || status !== 'pending') continue;
    const held = await askLibrary('status', { id });
    if (sameData(communityFolderContract.normalize(held.folder), folder)) return true;
  }
  return false;
}

async function submitFolder(): Promise<void> {
  const consent = byId<HTMLInputElement>('communitySubmitConsent');
  if (!consent.checked) throw new Error('Confirm that you want to share the selected folder.');
  const [chosen, notes] = [chosenFolder(), readNotes()];
  // Another window or a phone may have taken something out of the folder that is not meant for everybody.
  if (!(await readSerialBookmarks())) throw new Error('Your saved items could not be read.');
  const { bookmarks, bookmarkFolders } = state;
  const folder = communityFolderContract.exportFolder(bookmarks, bookmarkFolders, chosen, notes);
  setLibraryStatus(`Submitting ${folder.items.length} entries for approval…`);
  try {
    await askLibrary('submit', { folder });
  } catch (error) {
    if (!(error instanceof MaybeDone)) throw error;
    consent.checked = false;
    if (!(await isSubmitted(folder).catch(() => false))) throw error;
  }
  consent.checked = false;
  settled = notes;
  setLibraryStatus(
    'Submitted for approval. It will remain private until approved. Check My submissions for status.',
  );
}

/** Binds the form that submits one of the user's folders to the library. */
export function wireFolderSharing(): void {
  wouldBeLost(unsentNotes);
  followCollection(countItems);
  byId('communitySubmitFolder').addEventListener('change', chooseFolder);
  bindOperations({ communitySubmitBtn: submitFolder });
}
