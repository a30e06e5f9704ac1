import { translated } from '../../i18n/page_translator';
import { all, byId, fieldText } from '../../shared/dom/elements';
import { markPressed } from '../../shared/dom/press';
import { fillSelect } from '../../shared/dom/select';
import { type LineKind, setLine, setText } from '../../shared/dom/status_text';
import {
  basicLabel,
  hasRarityPanel,
  isAssignable,
  type QuickMenuSnapshot,
  type SlotPlace,
} from '../../shared/game/quick_menu';
import { listOf } from '../../shared/loose_data';
import { lowerText } from '../../shared/text';
import { state } from '../state';
import { quickSlotAt } from './quick_layout';

/** The slot that the editor's fields were filled from. They keep what the user typed while it stays the same. */
let filledFrom = '';

export const sayQuick = (text: string, kind?: LineKind) => setLine(byId('quickSyncStatus'), text, kind);

/** Where the selected slot is. */
export const selectedPlace = (): SlotPlace => ({
  page: state.activeQuickPage,
  slot: state.quickSelectedSlot,
});

export const selectedQuickSlot = () => quickSlotAt(state.quick, selectedPlace());

/** Draws the active page and the editor of its selected slot. */
export function renderQuick(): void {
  const { quick, activeQuickPage: page, quickSelectedSlot } = state;
  setText(byId('quickPageLabel'), `Page ${page + 1} / ${quick.pages.length}`);
  for (const [at, tab] of all('#quickPages button').entries()) {
    markPressed(tab, at === page, 'selected');
  }
  for (const [slot, button] of all('#quickGrid button').entries()) {
    const { commandId, label, renamed } = quickSlotAt(quick, { page, slot });
    button.toggleAttribute('data-i18n-skip', renamed);
    setText(button, label);
    button.classList.toggle('empty', !commandId);
    button.classList.toggle('renamed', renamed);
    markPressed(button, slot === quickSelectedSlot, 'selected');
  }
  syncQuickEditorFromSnapshot();
}

/** Shows the selected slot, the menu's modules and the game's last command. */
export function syncQuickEditorFromSnapshot(): void {
  const { commandId, label, renamed } = selectedQuickSlot();
  const { page, slot } = selectedPlace();
  const summary = commandId
    ? `Page ${page + 1} · Slot ${slot + 1}: ${renamed ? label : translated(label)} (${commandId})`
    : `Page ${page + 1} · Slot ${slot + 1}: empty`;
  setText(byId('quickSlotSummary'), summary);
  const content = JSON.stringify([page, slot, commandId, label]);
  const isOther = content !== filledFrom;
  filledFrom = content;
  const labelField = byId<HTMLInputElement>('quickCustomLabel');
  if (isOther && labelField !== document.activeElement) labelField.value = renamed ? label : '';
  populateQuickActionSelect(isOther ? commandId : '');

  byId<HTMLInputElement>('quickRarityPanel').checked = hasRarityPanel(state.quickSnapshot);
  setText(byId('quickEditToggle'), state.quickEdit ? 'Edit Mode: On' : 'Edit Mode: Off');
  byId('quickEditToggle').classList.toggle('live-toggle-on', state.quickEdit);
  const last = state.quickLastCommand;
  setText(
    byId('quickLastCommand'),
    last?.action ? `Last command: ${last.label || last.action}` : 'No last command yet.',
  );
}

function assignableActions(snapshot: QuickMenuSnapshot = {}): string[] {
  const listed = snapshot.assignable_actions;
  return Array.isArray(listed)
    ? listed
    : Object.keys(snapshot.catalog ?? {}).filter((id) => isAssignable(snapshot, id));
}

/** Lists the commands that the search finds, and chooses the wanted one if it is among them. */
export function populateQuickActionSelect(wanted: string): void {
  const { quickSnapshot: snapshot } = state;
  const assignable = assignableActions(snapshot);
  const search = lowerText(fieldText('quickActionSearch'));
  const found = assignable.filter((id) => {
    const label = basicLabel(snapshot, id);
    const words = [id, label, ...listOf(snapshot?.catalog?.[id]?.aliases), translated(label)];
    return lowerText(words.join(' ')).includes(search);
  });
  const none = {
    value: '',
    label: assignable.length ? 'No commands match' : 'Pull from game to load commands',
  };
  const choices = found.length ? found.map((id) => ({ value: id, label: basicLabel(snapshot, id) })) : [none];
  const select = byId<HTMLSelectElement>('quickActionSelect');
  const own = selectedQuickSlot().commandId;
  fillSelect(select, choices, [wanted, select.value, own].find((id) => found.includes(id)) ?? '');
}
