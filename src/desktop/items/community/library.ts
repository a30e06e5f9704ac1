import { callHost } from '../../../bridges/desktop_contract';
import { showMessage } from '../../../shared/dom/dialogs';
import { all, byId, datum, fieldText, make } from '../../../shared/dom/elements';
import { focusOn } from '../../../shared/dom/focus';
import { markPressed, onEnter, onPress } from '../../../shared/dom/press';
import { communityFolderContract } from '../../../shared/game/community_folder';
import { publish } from '../../../shared/publish';
import { afterPause } from '../../../shared/time';
import { renderSavedDeliverySelection } from '../saved/saved_selection';
import { clearPreview, learnEndpoint, previewFolder, wireFolderPreview } from './folder_preview';
import { wireFolderSharing } from './folder_sharing';
import { askLibrary, LibraryPages, type LibraryRow, rowName, rowSize } from './library_calls';
import { bindView, setLibraryStatus, showInLibrary } from './library_runner';
import { qeltCommunitySelection } from './library_state';

/** In milliseconds. */
const TYPING_PAUSE = 250;
const NO_PORTAL = 'Developer portal could not open. Please restart the updated desktop app.';

const pages = new LibraryPages();
const typedSearch = afterPause(TYPING_PAUSE, search);

/** Shows the library in the place of the user's own items, or those again. Both keep what they hold. */
function showLibrary(shown: boolean): void {
  byId('communityFoldersPanel').hidden = !shown;
  for (const part of all('[data-saved-local]')) part.hidden = shown;
  for (const [id, current] of Object.entries({ savedItemsLocalBtn: !shown, communityOpenBtn: shown })) {
    markPressed(byId(id), current);
  }
  renderSavedDeliverySelection();
}

function drawRows(rows: readonly LibraryRow[], own: boolean): void {
  const buttons = rows.map((row) => {
    const facts = [rowSize(row), row.status].filter(Boolean).join(' · ');
    const button = make(
      'button',
      { type: 'button' },
      datum(rowName(row)),
      facts && make('span', { class: 'muted' }, ' · ', make('span', { text: facts, 'data-i18n-ui': true })),
    );
    bindView(button, () => openRow(row, own));
    return button;
  });
  byId('communityResults').replaceChildren(...buttons);
  byId('communityNoResults').hidden = rows.length > 0;
  byId('communityPagination').hidden = !pages.hasPrevious && !pages.hasNext;
  byId<HTMLButtonElement>('communityPreviousBtn').disabled = !pages.hasPrevious;
  byId<HTMLButtonElement>('communityMoreBtn').disabled = !pages.hasNext;
}

async function openRow({ id, status }: LibraryRow, own: boolean): Promise<void> {
  if (own && status === 'sending') await askLibrary('retry', { id });
  await previewFolder(id, own);
}

async function browse(page: Promise<LibraryRow[]>): Promise<void> {
  const rows = await page;
  clearPreview();
  drawRows(rows, false);
  setLibraryStatus(`${rows.length} folder(s) on this page.`);
}

const browseFirstPage = () => browse(pages.search(fieldText('communitySearch')));

/** Whoever comes back from his own items finds what he had ticked; else the button leads away from his submissions. */
function openLibrary(): void {
  const comesBack = byId('communityFoldersPanel').hidden;
  showLibrary(true);
  void showInLibrary(async () => {
    if ((comesBack || pages.areShown) && byId('communityResults').childElementCount) return;
    await learnEndpoint();
    await browseFirstPage();
  }, byId('communityOpenBtn'));
}

function search(): void {
  typedSearch.cancel();
  void showInLibrary(browseFirstPage);
}

async function showOwnSubmissions(): Promise<void> {
  clearPreview();
  const { submissions = [] } = await askLibrary('mine');
  pages.forget();
  drawRows(submissions, true);
  setLibraryStatus('Select a submission to refresh its status. A sending entry can be safely retried.');
}

function beginSharing(): void {
  showLibrary(true);
  const form = byId<HTMLDetailsElement>('communitySubmitPanel');
  form.open = true;
  form.scrollIntoView({ block: 'start' });
  focusOn(byId('communitySubmitFolder'));
}

/** Opens the library's site for developers, and tells why when it can't. */
async function openPortal(tell: (problem: string) => unknown): Promise<void> {
  const reply = await callHost('openDeveloperPortal');
  if (!reply.ok) await tell((reply.failure === 'refused' && reply.message) || NO_PORTAL);
}

/** Binds the community library. */
export function wireCommunityLibrary(): void {
  publish({ communityFolderContract, qeltCommunitySelection });
  byId('savedItemsLocalBtn').addEventListener('click', () => showLibrary(false));
  byId('savedItemsShareBtn').addEventListener('click', beginSharing);
  byId('communityOpenBtn').addEventListener('click', openLibrary);
  byId('communitySearchBtn').addEventListener('click', search);
  onEnter(byId('communitySearch'), search);
  byId('communitySearch').addEventListener('input', typedSearch.schedule);
  const views = {
    communityPreviousBtn: () => browse(pages.back()),
    communityMoreBtn: () => browse(pages.forward()),
    communityLinkBtn: () => previewFolder(byId<HTMLInputElement>('communityLink').value, false),
    communityMineBtn: showOwnSubmissions,
  };
  for (const [id, show] of Object.entries(views)) bindView(byId(id), show);
  onPress(byId('communityDeveloperPortal'), () => openPortal((problem) => setLibraryStatus(problem, 'bad')));
  onPress(byId('developerPortalHeaderBtn'), () => openPortal(showMessage));
  wireFolderPreview();
  wireFolderSharing();
}
