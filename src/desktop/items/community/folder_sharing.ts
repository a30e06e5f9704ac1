import { byId, fieldText } from '../../../shared/dom/elements';
import { fillSelect } from '../../../shared/dom/select';
import { setText } from '../../../shared/dom/status_text';
import { type CommunityFolder, communityFolderContract } from '../../../shared/game/community_folder';
import { MaybeDone } from '../../../shared/outcome';
import { textOf } from '../../../shared/text';
import { state } from '../../state';
import { folderChoices } from '../saved/saved_list';
import { bookmarkGroups, bookmarkInFolder } from '../saved/saved_model';
import { savedCollection } from '../saved/saved_selection';
import { BOOKMARKS_CHANGED } from '../saved/saved_store';
import { askLibrary } from './library_calls';
import { bindOperations, setLibraryStatus } from './library_runner';

const chosenFolder = () => fieldText('communitySubmitFolder');

/** Offers the user's folders for sharing. */
export function fillSharedFolders(): void {
  const folders = folderChoices(bookmarkGroups(savedCollection()));
  fillSelect(byId('communitySubmitFolder'), [{ value: '', label: 'Choose a folder' }, ...folders]);
  countItems();
}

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

/** The title that came from a folder's name; one that the user typed stays. */
let proposedTitle = '';

function chooseFolder(): void {
  countItems();
  if (!['', proposedTitle].includes(fieldText('communitySubmitTitle'))) return;
  proposedTitle = textOf(chosenFolder().split('/').at(-1));
  byId<HTMLInputElement>('communitySubmitTitle').value = proposedTitle;
}

/** Whether the library holds this folder for approval. */
async function isSubmitted({ title, items }: CommunityFolder): Promise<boolean> {
  const { submissions = [] } = await askLibrary('mine').catch(() => ({ submissions: [] }));
  return submissions.some(
    (row) => row.title === title && row.item_count === items.length && row.status === 'pending',
  );
}

async function submitFolder(): Promise<void> {
  const consent = byId<HTMLInputElement>('communitySubmitConsent');
  if (!consent.checked) throw new Error('Confirm that you want to share the selected folder.');
  const folder = communityFolderContract.exportFolder(
    state.bookmarks,
    state.bookmarkFolders,
    chosenFolder(),
    {
      title: fieldText('communitySubmitTitle'),
      creator: fieldText('communitySubmitCreator'),
      description: fieldText('communitySubmitDescription'),
    },
  );
  setLibraryStatus(`Submitting ${folder.items.length} entries for approval…`);
  try {
    await askLibrary('submit', { folder });
  } catch (error) {
    if (!(error instanceof MaybeDone)) throw error;
    consent.checked = false;
    if (!(await isSubmitted(folder))) throw error;
  }
  consent.checked = false;
  setLibraryStatus(
    'Submitted for approval. It will remain private until approved. Check My submissions for status.',
  );
}

/** Binds the form that submits one of the user's folders to the library. */
export function wireFolderSharing(): void {
  window.addEventListener(BOOKMARKS_CHANGED, fillSharedFolders);
  byId('communitySubmitFolder').addEventListener('change', chooseFolder);
  bindOperations({ communitySubmitBtn: submitFolder });
}
