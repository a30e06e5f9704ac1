import { TIME_LIMITS } from '../../bridges/game_contract';
import { type ChosenPlayer, followPlayer, presentValue } from '../../shared/chosen_player';
import { showMessage, withdrawMessage } from '../../shared/dom/dialogs';
import { byId, fieldText } from '../../shared/dom/elements';
import { listen } from '../../shared/dom/events';
import { watchHands } from '../../shared/dom/focus';
import { type LineKind, setLine, setText } from '../../shared/dom/status_text';
import { validSerial } from '../../shared/serial_text';
import { errorText } from '../../shared/text';
import { BOOKMARKS_NOT_KEPT, keepBookmark } from '../codes/bookmarks';
import { bookmarkInventoryItem } from '../codes/bookmarks_model';
import { gatewayAction } from '../connection/gateway';
import { stayConnected } from '../connection/same_pc';
import { currentTarget } from '../connection/targets';
import { targetDisplay } from '../connection/targets_model';
import { logActivity } from '../frame/activity';
import { choiceList } from '../frame/choice_list';
import { enableOnlyWith, setLiveEnabled } from '../frame/live_controls';
import { leadTo } from '../frame/screens';
import { inTurn } from '../live/press_queue';
import { findNow } from '../live/receiver';
import { onLivePress } from '../live/runner';
import type { SerialOrder } from '../live/serial_model';
import { addSerialSource, useInSerialSender } from '../live/serial_sender';
import { after } from '../operations';
import { state } from '../state';
import { findInventoryRows, type InventoryRow, invAllRows } from './inventory_model';
import { type Reading, type ReadingMode, readInventory } from './inventory_reading';

const MOST_ROWS = 400;
const TAGS = { equipped: 'EQ', backpack: 'BP' };
const READ_BUTTONS = { invRefresh: 'all', invEquipped: 'equipped', invBackpack: 'backpack' } as const;

/** What the messages about a reading are headed. */
const READING = 'Inventory';

/** The reading that was asked for last, until it has come. A fuller backpack may take longer than the next one. */
let awaited: { wish: string } | undefined;

const say = (text: string, kind?: LineKind) => setLine(byId('invStatus'), text, kind);
const isSelected = ({ id }: InventoryRow) => state.inventory.selectedIds.has(id);
const filteredInventoryRows = () => findInventoryRows(state.inventory.rows, fieldText('invSearch'));

const list = choiceList<InventoryRow>('invRows', {
  label: (row) => `${isSelected(row) ? '✓ ' : ''}[${TAGS[row.bucket]}] ${row.label}`,
  title: ({ serial }) => serial,
  isSelected,
  tap(row) {
    const { selectedIds } = state.inventory;
    if (!selectedIds.delete(row.id)) selectedIds.add(row.id);
    state.inventory.selected = row;
    showSelection();
  },
});

/** Binds the inventory screen. */
export function wireInventory(): void {
  for (const [id, mode] of Object.entries(READ_BUTTONS)) onLivePress(byId(id), () => refreshInventory(mode));
  addSerialSource('inventory', selectedSerials);
  enableOnlyWith('invSendSelected', () => state.inventory.selectedIds.size > 0);
  after('updateConnectionChrome', showOwner);
  after('otherPc', () => {
    awaited = undefined;
    showItems();
    say('No inventory loaded.');
  });
  listen('input', { invSearch: renderInventory });
  listen('click', {
    invSelectAll: () =>
      select([...state.inventory.selectedIds, ...filteredInventoryRows().map(({ id }) => id)]),
    invClearSelection: () => select([]),
    invUseBoost: useInBoost,
    invSaveBookmark: bookmark,
  });
}

async function refreshInventory(mode: ReadingMode): Promise<void> {
  withdrawMessage(READING);
  if (!state.online) return showMessage('Connect to the desktop app first.', READING);
  const [owner, untouched] = [state.named.chosen, watchHands()];
  const wish = `${mode} ${owner.value}`;
  if (awaited?.wish === wish) return;
  const mine = { wish };
  awaited = mine;
  say('Reading inventory…');
  try {
    const reading = await inTurn(['read_inventory'], () => readTarget(mode, owner));
    if (awaited !== mine) return;
    awaited = undefined;
    applyInventoryResult(reading);
    // The list stands below the buttons that read it.
    const rows = byId('invRows');
    if (untouched()) await leadTo(rows, rows.querySelector('button') ?? rows);
  } catch (error) {
    if (awaited !== mine) return;
    awaited = undefined;
    const message = errorText(error);
    say(message, 'bad');
    logActivity(`Inventory failed: ${message}`);
    showMessage(message, READING);
  }
}

async function readTarget(mode: ReadingMode, chosen: ChosenPlayer): Promise<Reading & { owner: string }> {
  const target = presentValue(followPlayer(chosen, state.players));
  if (!target)
    throw new Error(
      'Select a target player first (Boost / Control target). Connect while in-game to load the party list.',
    );
  const check = stayConnected();
  const present = await findNow(target, state.players, check);
  const reading = await readInventory(mode, (action) => {
    check();
    return gatewayAction(action, { target_player: present }, TIME_LIMITS.inventory);
  });
  check();
  return { ...reading, owner: targetDisplay(target, state.players) };
}

/** Shows what a player has; without one, the empty list of the beginning. */
function showItems(owner = '', rows: InventoryRow[] = []): void {
  state.inventory = { owner, rows, selected: undefined, selectedIds: new Set() };
  showOwner();
  renderInventory();
}

function applyInventoryResult({ owner, ...reading }: Awaited<ReturnType<typeof readTarget>>): void {
  showItems(owner, invAllRows(reading));
  say(reading.message, reading.partial ? 'warning' : 'ok');
  logActivity(reading.message);
}

/** The items stay when another player is chosen, who may be meant to get some of them. */
function showOwner(): void {
  const { owner } = state.inventory;
  const isOther = owner !== targetDisplay(currentTarget(), state.players);
  setLine(byId('invOwner'), owner && `Items of ${owner}`, isOther ? 'warning' : undefined);
}

function renderInventory(): void {
  const rows = filteredInventoryRows();
  const overflow =
    rows.length > MOST_ROWS ? `Showing ${MOST_ROWS} of ${rows.length}. Refine the filter to narrow.` : '';
  const none = 'No inventory rows. Refresh while in-game (listen host works best).';
  void list.draw(rows.slice(0, MOST_ROWS), rows.length ? overflow : none);
  showSelection();
}

function select(ids: string[]): void {
  state.inventory.selectedIds = new Set(ids);
  list.mark();
  showSelection();
}

function showSelection(): void {
  const { selected, selectedIds } = state.inventory;
  setText(
    byId('invSelectionSummary'),
    `${selectedIds.size} selected · ${filteredInventoryRows().length} shown`,
  );
  for (const id of ['invUseBoost', 'invSaveBookmark'])
    byId<HTMLButtonElement>(id).disabled = !validSerial(selected?.serial);
  setLiveEnabled();
}

function selectedSerials(): SerialOrder {
  const serials = state.inventory.rows
    .filter(isSelected)
    .map(({ serial }) => serial)
    .filter(validSerial);
  if (!serials.length) throw new Error('Select one or more inventory serials first.');
  return { serials, override: fieldText('invOverride') === 'yes', level: fieldText('invLevel') };
}

function useInBoost(): void {
  const { selected } = state.inventory;
  if (!selected) return;
  useInSerialSender(selected.serial, 'Loaded from inventory — validate/confirm before send.');
}

function bookmark(): void {
  const { selected } = state.inventory;
  if (!selected) return;
  const { label, serial } = selected;
  const now = new Date();
  if (!keepBookmark((list) => bookmarkInventoryItem(list, label, serial, now)))
    return void say(BOOKMARKS_NOT_KEPT, 'bad');
  say(`Bookmarked ${label}.`, 'ok');
  logActivity(`Bookmarked inventory serial: ${label}`);
}
