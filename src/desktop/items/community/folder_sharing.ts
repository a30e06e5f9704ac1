import { byId, fieldText } from '../../../shared/dom/elements';
import { fillSelect } from '../../../shared/dom/select';
import { setText } from '../../../shared/dom/status_text';
import { type CommunityFolder, communityFolderContract } from '../../../shared/game/community_folder';
import { MaybeDone } from '../../../shared/outcome';
import { sameData } from '../../../shared/records';
import { textOf } from '../../../shared/text';
import { wouldBeLost } from '../../shell/page_losses';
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

/** What the user has typed about the folder. */
function typedNotes(): string {
  const title = fieldText('communitySubmitTitle');
  const others = ['communitySubmitCreator', 'communitySubmitDescription'].map(fieldText);
  return [title === proposedTitle ? '' : title, ...others].join('\n');
}

/** The notes that went with the latest submission. */
let submittedNotes = '';

function unsentNotes(): string {
  const notes = typedNotes();
  return notes.trim() && notes !== submittedNotes
    ? 'Your notes on the folder that you want to share have not been sent.'
    : '';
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
  const notes = typedNotes();
  setLibraryStatus(`Submitting ${folder.items.length} entries for approval…`);
  try {
    await askLibrary('submit', { folder });
  } catch (error) {
    if (!(error instanceof MaybeDone)) throw error;
    consent.checked = false;
    if (!(await isSubmitted(folder).catch(() => false))) throw error;
  }
  consent.checked = false;
  submittedNotes = notes;
  setLibraryStatus(
    'Submitted for approval. It will remain private until approved. Check My submissions for status.',
  );
}

/** Binds the form that submits one of the user's folders to the library. */
export function wireFolderSharing(): void {
  wouldBeLost(unsentNotes);
  window.addEventListener(BOOKMARKS_CHANGED, fillSharedFolders);
  byId('communitySubmitFolder').addEventListener('change', chooseFolder);
  bindOperations({ communitySubmitBtn: submitFolder });
}
