/*
 * Turns input on the code catalogue's tab into changes of the shared state and then has the list
 * drawn from it. Searching, the filters and the listing section go back to the first page, whereas
 * paging and selecting redraw without that. The selection is a set of row ids in the state, so it
 * isn't tied to the cards on show. wireCatalogue binds the controls and leaves the loading until
 * the tab is first shown.
 */
import { announceSoon } from '../../../shared/dom/announce';
import { all, byId, fieldText } from '../../../shared/dom/elements';
import { listSelectionGesture } from '../../../shared/dom/list_selection';
import { onEnter, onPress } from '../../../shared/dom/press';
import { QeltRyxCodesForm } from '../../../shared/game/catalogue';
import { QeltRyxDlcContract } from '../../../shared/game/content_packs';
import { publish } from '../../../shared/publish';
import { afterPause } from '../../../shared/time';
import { whenTabShown } from '../../shell/tabs';
import { state } from '../../state';
import { wireCatalogueDelivery } from './catalogue_delivery';
import { activateRow } from './catalogue_detail';
import { FILTERS, populateBl4Filters } from './catalogue_filters';
import { describeImageSource, renderBl4Cards, renderBl4Codes } from './catalogue_list';
import { loadBl4Catalog, refreshBl4RyxCatalog } from './catalogue_load';
import { bl4EntryId } from './catalogue_model';
import { catalogueIndex } from './catalogue_rows';
import { setBl4Status } from './catalogue_status';
import { CODE_ACTIONS } from './code_actions';

/** In milliseconds. */
const TYPING_PAUSE = 120;

const { schedule: scheduleBl4Search, cancel: cancelBl4Search } = afterPause(TYPING_PAUSE, applyBl4Search);

function redrawFromFirstPage(): void {
  renderBl4Codes({ resetPage: true });
  announceSoon(byId('bl4Count'));
}

function applyBl4Search(): void {
  // The button and Enter come here directly, so a search still scheduled by typing is dropped, or
  // the list would go back to page one a second time.
  cancelBl4Search();
  state.bl4SearchQuery = fieldText('bl4SearchInput');
  redrawFromFirstPage();
}

function setBl4ListingSection(section: string | undefined): void {
  // Anything but 'Modded' counts as 'Vuzed', also a pill without a section, whose value is
  // undefined.
  state.bl4ListingSection = section === 'Modded' ? 'Modded' : 'Vuzed';
  redrawFromFirstPage();
}

function setBl4CatalogPage(page: number): void {
  state.bl4Page = page;
  renderBl4Codes();
  byId('bl4Count').scrollIntoView({ block: 'nearest' });
  announceSoon(byId('bl4PageLabel'));
}

/** A click on a card selects as in any list and opens its row; one on its tick box only checks it. */
function selectBl4Entry(click: MouseEvent): void {
  const target = click.target as Element;
  const id = target.closest<HTMLElement>('.bl4-code-card')?.dataset.id;
  const row = id === undefined ? undefined : catalogueIndex.byId.get(id);
  // A click between the cards, or on one whose id the index doesn't hold, changes nothing.
  if (!row) return;
  const ticked = target.matches('input');
  // For the tick box the click itself is withheld, so that held modifier keys play no part there.
  const { selected, anchor } = listSelectionGesture(
    state.bl4SelectedIds,
    state.bl4FilteredEntries.map(bl4EntryId),
    bl4EntryId(row),
    state.bl4SelectionAnchor,
    ticked ? undefined : click,
    ticked,
  );
  state.bl4SelectedIds = selected;
  state.bl4SelectionAnchor = anchor;
  if (!ticked) activateRow(row);
  // Drawn last, as the cards take their marks from the ids in the state.
  renderBl4Cards();
}

function selectAllBl4Visible(): void {
  // Adds to the selection: rows chosen before and now filtered out stay in it.
  for (const row of state.bl4FilteredEntries) state.bl4SelectedIds.add(bl4EntryId(row));
  renderBl4Cards();
  setBl4Status(`Selected ${state.bl4FilteredEntries.length} visible BL4 code(s).`, 'ok');
}

function clearBl4Selection(): void {
  state.bl4SelectedIds.clear();
  // The anchor goes too, or the next range could start from a row that is no longer selected.
  state.bl4SelectionAnchor = '';
  renderBl4Cards();
  setBl4Status('Cleared selected BL4 code rows.', 'ok');
}

/** Binds the catalogue of item codes, which is loaded when its tab is first shown. */
export function wireCatalogue(): void {
  publish({ QeltRyxCodesForm, QeltRyxDlcContract });
  whenTabShown({ name: 'code catalogue', tabs: ['bl4-codes'], run: loadBl4Catalog });
  const buttons = {
    bl4ReloadBtn: loadBl4Catalog,
    bl4RefreshRyxBtn: refreshBl4RyxCatalog,
    bl4SearchBtn: applyBl4Search,
    bl4SelectAllBtn: selectAllBl4Visible,
    bl4ClearSelectionBtn: clearBl4Selection,
    ...CODE_ACTIONS,
  };
  // The keys are element ids, and CODE_ACTIONS comes last, so for an id in both its action would
  // be the one bound.
  for (const [id, work] of Object.entries(buttons)) onPress(byId(id), work);
  byId('bl4PrevPageBtn').addEventListener('click', () => setBl4CatalogPage(state.bl4Page - 1));
  byId('bl4NextPageBtn').addEventListener('click', () => setBl4CatalogPage(state.bl4Page + 1));
  byId('bl4SearchInput').addEventListener('input', scheduleBl4Search);
  onEnter(byId('bl4SearchInput'), applyBl4Search);
  for (const id of Object.keys(FILTERS)) byId(id).addEventListener('change', redrawFromFirstPage);
  byId('bl4ListingFilter').addEventListener('change', () =>
    setBl4ListingSection(fieldText('bl4ListingFilter')),
  );
  for (const pill of all('[data-listing-section]'))
    pill.addEventListener('click', () => setBl4ListingSection(pill.dataset.listingSection));
  byId('bl4Cards').addEventListener('click', selectBl4Entry);
  populateBl4Filters({});
  describeImageSource();
  wireCatalogueDelivery();
}
