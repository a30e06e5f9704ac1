import { translated } from '../../i18n/page_translator';
import { all, byId, fieldText } from '../../shared/dom/elements';
import { markPressed } from '../../shared/dom/press';
import { fillSelect } from '../../shared/dom/select';
import { type LineKind, setLine, setText } from '../../shared/dom/status_text';
import { assignableCommands, basicLabel, hasRarityPanel, type SlotPlace } from '../../shared/game/quick_menu';
import { listOf } from '../../shared/loose_data';
import { lowerText } from '../../shared/text';
import { state } from '../state';
import { quickSlotAt } from './quick_layout';

/** The slot that the editor shows, and the command that the user has chosen for it there. */
let edited = { place: '', chosen: '' };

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
  const place = `${page}.${slot}`;
  const isOther = place !== edited.place;
  if (isOther) {
    edited = { place, chosen: '' };
    byId<HTMLInputElement>('quickActionSearch').value = '';
  }
  // What the game tells meanwhile leaves a typed label as it is.
  const labelField = byId<HTMLInputElement>('quickCustomLabel');
  const isTyped = !isOther && labelField.value !== labelField.defaultValue;
  labelField.defaultValue = renamed ? label : '';
  if (!isTyped) labelField.value = labelField.defaultValue;
  populateQuickActionSelect();

  byId<HTMLInputElement>('quickRarityPanel').checked = hasRarityPanel(state.quickSnapshot);
  setText(byId('quickEditToggle'), state.quickEdit ? 'Edit Mode: On' : 'Edit Mode: Off');
  byId('quickEditToggle').classList.toggle('live-toggle-on', state.quickEdit);
  const last = state.quickLastCommand;
  setText(
    byId('quickLastCommand'),
    last?.action ? `Last command: ${last.label || last.action}` : 'No last command yet.',
  );
}

/** Shows the selected slot in the editor's fields, whatever was typed and chosen there. */
export function refillQuickEditor(): void {
  edited.place = '';
  syncQuickEditorFromSnapshot();
}

/** Notes the command that the user has chosen from the list. */
export function chooseQuickAction(): void {
  edited.chosen = fieldText('quickActionSelect');
}

/** Lists the commands that the search finds. The slot's own stays chosen until the user wants another. */
export function populateQuickActionSelect(): void {
  const { quickSnapshot: snapshot } = state;
  const { commandId: own } = selectedQuickSlot();
  // What the slot holds by now is no longer a wish.
  if (edited.chosen === own) edited.chosen = '';
  const listed = assignableCommands(snapshot, own);
  const search = lowerText(fieldText('quickActionSearch'));
  const found = listed.filter((id) => {
    const label = basicLabel(snapshot, id);
    const words = [id, label, ...listOf(snapshot?.catalog?.[id]?.aliases), translated(label)];
    return lowerText(words.join(' ')).includes(search);
  });
  const none = {
    value: '',
    label: listed.length ? 'No commands match' : 'Pull from game to load commands',
  };
  const choices = found.length ? found.map((id) => ({ value: id, label: basicLabel(snapshot, id) })) : [none];
  const select = byId<HTMLSelectElement>('quickActionSelect');
  fillSelect(select, choices, [edited.chosen, own, select.value].find((id) => found.includes(id)) ?? '');
}
