import { callHost } from '../../../bridges/desktop_contract';
import { copyToClipboard } from '../../../shared/dom/clipboard';
import { confirmAction } from '../../../shared/dom/dialogs';
import { all, byId, make } from '../../../shared/dom/elements';
import { leadTo } from '../../../shared/dom/focus';
import { setText } from '../../../shared/dom/status_text';
import { textOf } from '../../../shared/text';
import { bindSavedCardTitle, discardSavedCards, savedItemCard } from '../../cards/lazy_tiles';
import { renderSavedDeliverySelection } from '../saved/saved_selection';
import { importThroughHost } from '../saved/saved_store';
import { askLibrary, fetchFolder, libraryFailure, type PublishedFolder } from './library_calls';
import { bindOperations, setLibraryStatus, showInLibrary } from './library_runner';
import { approvedFolder, library, qeltCommunitySelection } from './library_state';

const ITEMS_AT_ONCE = 100;
const NEED_APPROVAL = [
  'communityImportBtn',
  'communityCopyBtn',
  'communitySelectAll',
  'communityClearSelection',
];

/** Where share links lead; empty until the host has told. */
let endpoint = '';

const grid = () => byId('communityPreviewItems');

/** Asks the host where the library lies. */
export async function learnEndpoint(): Promise<void> {
  endpoint = textOf((await askLibrary('info')).endpoint);
}

/** Shows no folder. */
export const clearPreview = () => showFolder(undefined);

/** Shows a folder of the library, or one of the user's own submissions. */
export async function previewFolder(id: string, own: boolean): Promise<void> {
  clearPreview();
  setLibraryStatus('Loading folder preview…');
  showFolder({ ...(await fetchFolder(id, own)), own });
  setLibraryStatus('Preview loaded. Import creates a separate local copy.');
  leadTo(byId('communityPreviewTitle'), { block: 'start' });
}

function showFolder(selected: typeof library.selected): void {
  library.selected = selected;
  const { title = '', creator = '', description = '' } = selected?.folder ?? {};
  byId('communityPreviewTitle').toggleAttribute('data-i18n-skip', Boolean(title));
  setText(byId('communityPreviewTitle'), title || 'Select a folder');
  setText(byId('communityPreviewCreator'), creator && `Submitted by ${creator}.`);
  setText(byId('communityPreviewDescription'), description);
  setText(byId('communityPreviewCount'), selected ? countLine(selected) : '');
  Object.assign(byId('communityPreviewNotes'), { hidden: !textOf(description), open: true });
  byId<HTMLInputElement>('communityDestination').value = title;
  for (const id of NEED_APPROVAL) byId<HTMLButtonElement>(id).disabled = !approvedFolder();
  byId('communityWithdrawBtn').hidden = !selected?.own || selected.status === 'withdrawn';
  discardSavedCards(grid());
  grid().replaceChildren();
  tickAll(false);
  drawMoreItems();
}

function countLine({
  folder,
  status,
  oversized_count: oversized,
  review_note: note,
}: PublishedFolder): string {
  return [
    `${folder.items.length} item entries`,
    status,
    oversized && `${oversized} oversized codes cannot currently be delivered`,
    note && `Review: ${note}`,
  ]
    .filter(Boolean)
    .join(' · ');
}

function drawMoreItems(): void {
  const { selected } = library;
  const total = selected?.folder.items.length ?? 0;
  const end = Math.min(total, grid().childElementCount + ITEMS_AT_ONCE);
  for (let at = grid().childElementCount; selected && at < end; at++) grid().append(makeTile(selected, at));
  byId('communityPreviewMore').hidden = end === total;
}

function makeTile({ folder, presentations }: PublishedFolder, at: number): HTMLElement {
  const { name: label, folder: subfolder, serial } = folder.items[at]!;
  const {
    title,
    title_source,
    image_url = '',
    serial_hash = '',
    image_source = '',
  } = presentations?.[at] ?? {};
  const name = title || label;
  const item = {
    name,
    serial,
    source: 'Community folder',
    image_url,
    image_source,
    image_serial_hash: serial_hash,
  };
  const card = savedItemCard(item);
  const heading = make('span');
  bindSavedCardTitle(card, heading, item, subfolder ? `${subfolder} / ` : '');
  const box = make('input', {
    type: 'checkbox',
    disabled: !approvedFolder(),
    data: { itemIndex: String(at) },
  });
  box.checked = library.ticked.has(at);
  const credit = `RYX title · exact code match${name === label ? '' : ` · Saved label: ${label}`}`;
  return make(
    'div',
    { class: 'item-tile' },
    make('label', { class: 'item-tile-head' }, box, heading),
    card,
    title_source === 'RYX exact code match' && make('small', { class: 'muted', text: credit }),
    make('details', {}, make('summary', { text: 'Show item code' }), make('code', { text: serial })),
  );
}

function showTicks(): void {
  const total = library.selected?.folder.items.length ?? 0;
  setText(byId('communitySelectedCount'), `${library.ticked.size} / ${total} selected`);
  renderSavedDeliverySelection();
}

/** Also the items that are not drawn yet. */
function tickAll(ticked: boolean): void {
  library.ticked = new Set(ticked ? approvedFolder()?.folder.items.keys() : []);
  for (const box of all<HTMLInputElement>('[data-item-index]', grid())) box.checked = library.ticked.size > 0;
  showTicks();
}

function tickOne({ target }: Event): void {
  const { checked, dataset } = target as HTMLInputElement;
  library.ticked[checked ? 'add' : 'delete'](Number(dataset.itemIndex));
  showTicks();
}

async function copy(text: string, done: string): Promise<void> {
  if (!(await copyToClipboard(text))) throw new Error('The clipboard could not be written.');
  setLibraryStatus(done);
}

async function copySelected(): Promise<void> {
  const serials = qeltCommunitySelection()?.map(({ serial }) => serial) ?? [];
  if (!serials.length) throw new Error('Select items first.');
  await copy(serials.join('\n'), `Copied ${serials.length} item codes.`);
}

async function copyShareLink(): Promise<void> {
  if (!endpoint) await learnEndpoint();
  const folder = approvedFolder();
  if (folder) await copy(`${endpoint}/share/${folder.id}`, 'Share link copied.');
}

async function importFolder(): Promise<void> {
  const { id, digest } = approvedFolder() ?? {};
  if (!id) throw new Error('Preview an approved folder first.');
  const { value: destination } = byId<HTMLInputElement>('communityDestination');
  const reply = await importThroughHost(() =>
    callHost('communityFolders', 'import', { id, digest, destination }),
  );
  if (!reply.ok) throw libraryFailure('import', reply);
  setLibraryStatus(
    `Imported ${reply.imported} entries into “${reply.destination}”. You can now select that folder in AFK Lobby.`,
  );
}

async function withdraw(): Promise<void> {
  const id = library.selected?.id;
  const message =
    'Withdraw this submission from the online library? Existing imported copies are unaffected.';
  if (!id || !(await confirmAction({ message, action: 'Withdraw', danger: true, careful: true }))) return;
  await askLibrary('withdraw', { id });
  if (library.selected?.id === id) void showInLibrary(() => previewFolder(id, true));
}

/** Binds the preview of a shared folder. */
export function wireFolderPreview(): void {
  grid().addEventListener('change', tickOne);
  byId('communitySelectAll').addEventListener('click', () => tickAll(true));
  byId('communityClearSelection').addEventListener('click', () => tickAll(false));
  byId('communityPreviewMore').addEventListener('click', drawMoreItems);
  bindOperations({
    communityCopySelected: copySelected,
    communityCopyBtn: copyShareLink,
    communityImportBtn: importFolder,
    communityWithdrawBtn: withdraw,
  });
}
