/** Brings the cards in line with the item. */
import { all, maybeById } from '../../../../shared/dom/elements';
import { setShown } from '../../classic/form/fields';
import { classicForm, currentItem } from '../../classic/form/form_state';
import { checklistOf } from '../checklist/checklist';
import { firstKind, kindsOfOption } from '../item_kind';
import { drawTick, tickOf, updateCheckbox } from './card';
import { chosenTypeText, currentCandidates } from './form_item';
import { closePickersBeside, refillPicker } from './picker';
import { REQUIREMENT_LISTS, SWITCHED_CARDS } from './requirement_lists';
import { refillStaticPicker } from './static_picker';

/** Ticks what the item meets, and gives each card its parts and a fresh picker. A hidden panel is left alone. */
export function updateGuidelinesChecklist(): void {
  const panel = maybeById('itemGuidelines');
  if (!panel || !maybeById('guidelinesContent') || panel.hidden || panel.style.display === 'none') return;
  listenOnce('masterUnlockGuidelines', refillPickers);
  listenOnce('descriptiveIdsGuidelines', updateGuidelinesChecklist);
  document.addEventListener('click', closePickersBeside);
  classicForm.currentParts ??= [];
  const focused = panel.contains(document.activeElement) && document.activeElement?.id;
  drawCards();
  if (focused) maybeById(focused)?.focus();
}

function drawCards(): void {
  const kinds = kindsOfOption(chosenTypeText());
  const checklist = checklistOf(currentItem(), kinds);
  for (const { id, switchedBy } of Object.values(SWITCHED_CARDS)) setShown(id, checklist[switchedBy]);
  for (const key of ['manufacturer', 'level']) drawTick(tickOf(key), true);
  const kind = firstKind(kinds);
  if (!kind) return;
  const candidatesOf = currentCandidates();
  for (const [slot] of REQUIREMENT_LISTS[kind].cards) {
    updateCheckbox(slot, [...(checklist.checklistStatus.get(slot) ?? [])], candidatesOf);
  }
}

function listenOnce(id: string, listener: () => void): void {
  const box = maybeById(id);
  if (!box || box.dataset.listenerAdded) return;
  box.dataset.listenerAdded = 'true';
  box.addEventListener('change', listener);
}

/** Unlike a refresh, this keeps what the user has picked. */
function refillPickers(): void {
  const candidatesOf = currentCandidates();
  for (const block of all('#guidelinesContent .guideline-part-dropdown')) {
    refillStaticPicker(block, candidatesOf);
    refillPicker(block, candidatesOf);
  }
}
