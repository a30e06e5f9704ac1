import type { InventoryEntry } from '../../../bridges/desktop_contract';
import { numberText } from '../../../i18n/number_text';
import { all, byId } from '../../../shared/dom/elements';
import { listSelectionGesture } from '../../../shared/dom/list_selection';
import { setText } from '../../../shared/dom/status_text';
import { invDisplayName } from '../../cards/card_entry';
import { setTextValue } from '../../shell/form';
import { state } from '../../state';
import { invEntryKey, invEntryMetaLine } from './inventory_model';
import { sayInventory } from './inventory_status';

/** The selected rows, also those that a filter hides; without any, the row in the detail pane. */
export function invSelectedEntries(): InventoryEntry[] {
  const { invSelectedKeys: keys, invSelectedEntry: shown } = state;
  if (!keys.size) return shown ? [shown] : [];
  return [...state.invEquipped, ...state.invBackpack].filter((entry) => keys.has(invEntryKey(entry)));
}

/** Marks the selected tiles. They are not rebuilt: that would fetch their cards again. */
export function invUpdateSelectionUI(): void {
  const keys = state.invSelectedKeys;
  for (const tile of all('[data-inv-key]', byId('tab-inventory'))) {
    const selected = keys.has(tile.dataset.invKey!);
    tile.classList.toggle('selected', selected);
    tile.querySelector('.inv-pick')?.setAttribute('aria-pressed', String(selected));
  }
  setText(byId('invSelectedCount'), `${numberText(keys.size)} selected`);
  setText(byId('invCopyAllBtn'), keys.size ? 'Copy Selected Serials' : 'Copy Visible Serials');
}

/** Shows a row in the detail pane; without one the pane closes. */
function invFillDetail(entry?: InventoryEntry): void {
  state.invSelectedEntry = entry;
  byId('invDetail').classList.toggle('hidden', !entry);
  setTextValue(byId<HTMLTextAreaElement>('invDetailSerial'), entry?.serial ?? '');
  invUpdateSelectionUI();
  if (!entry) return;
  const count = state.invSelectedKeys.size;
  const name = invDisplayName(entry);
  // A click that lets an item go shows it too, while the one that stays selected is sent.
  const sentAlone = count === 0 || (count === 1 && state.invSelectedKeys.has(invEntryKey(entry)));
  const counted = count > 1 ? `${count} items selected` : `${count} selected`;
  const [title, meta] = sentAlone
    ? [name, invEntryMetaLine(entry)]
    : [counted, `Send uses every selected @U serial. Preview: ${name}`];
  for (const [id, text] of Object.entries({ invDetailTitle: title, invDetailMeta: meta })) {
    byId(id).toggleAttribute('data-i18n-skip', sentAlone);
    setText(byId(id), text);
  }
}

/** Takes a click on a tile. Ranges run through the backpack as it is shown, across pages. */
export function invSelectEntry(entry: InventoryEntry, click: MouseEvent): void {
  const key = invEntryKey(entry);
  const shown = state.invFiltered.map(invEntryKey);
  const { selected, anchor } = listSelectionGesture(
    state.invSelectedKeys,
    shown.includes(key) ? shown : [key],
    key,
    state.invSelectionAnchor,
    click,
    state.invMultiSelect,
  );
  state.invSelectedKeys = selected;
  state.invSelectionAnchor = anchor;
  invFillDetail(entry);
}

/** Selects nothing, and closes the detail pane. */
export function dropSelection(): void {
  state.invSelectedKeys = new Set();
  state.invSelectionAnchor = '';
  invFillDetail();
}

function invSelectAllFiltered(): void {
  const { invFiltered: rows, invSelectedEntry: shown } = state;
  for (const row of rows) state.invSelectedKeys.add(invEntryKey(row));
  const stillShown = shown && rows.find((row) => invEntryKey(row) === invEntryKey(shown));
  invFillDetail(stillShown ?? rows.at(-1) ?? shown);
  sayInventory(`Selected ${rows.length} filtered inventory item(s).`, 'ok');
}

function setMultiSelect(on: boolean): void {
  state.invMultiSelect = on;
  const text = on
    ? 'Select Multiple is on: each click adds or removes an item. Clear Selection empties the list.'
    : 'Select Multiple is off: a click selects one item. Ctrl/Cmd+click and Shift+click still work.';
  sayInventory(text, 'ok');
}

/** Binds the controls that select items. */
export function wireSelection(): void {
  const toggle = byId<HTMLInputElement>('invMultiSelectToggle');
  toggle.addEventListener('change', () => setMultiSelect(toggle.checked));
  byId('invSelectAllBtn').addEventListener('click', invSelectAllFiltered);
  byId('invDetailCloseBtn').addEventListener('click', () => invFillDetail());
  byId('invClearSelectionBtn').addEventListener('click', () => {
    dropSelection();
    sayInventory('Cleared inventory selection.', 'ok');
  });
}
