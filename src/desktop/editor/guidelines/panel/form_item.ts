/** How the cards read and change the item in the classic form. */
import { maybeById } from '../../../../shared/dom/elements';
import { field } from '../../classic/form/fields';
import { classicForm, classicOperations, currentItem } from '../../classic/form/form_state';
import { generateCode } from '../../classic/form/write_line';
import type { ItemCodePart } from '../../serial/item_line';
import { type CandidateLookup, candidateLookup } from '../candidates/lookup';
import { type NumberedPart, withoutPart } from '../editing/part_changes';
import { kindsOfOption } from '../item_kind';

/** What the type selector shows, as in "3 - Pistol". */
export function chosenTypeText(): string {
  const select = maybeById<HTMLSelectElement>('typeId');
  return select?.options[select.selectedIndex]?.textContent ?? '';
}

/** The candidates for the item as it stands now. */
export function currentCandidates(): CandidateLookup {
  const unlocked = field('masterUnlockGuidelines')?.checked ?? false;
  return candidateLookup(currentItem(), kindsOfOption(chosenTypeText()), unlocked);
}

/** Gives the item other parts and redraws all that shows them. Without a list nothing happens. */
export function changeParts(parts: ItemCodePart[] | undefined): void {
  if (!parts) return;
  classicForm.currentParts = parts;
  classicOperations.renderParts?.();
  // The part list does these two as well, but only when the page has one and it is not empty.
  classicOperations.updateGuidelinesChecklist?.();
  generateCode();
}

/** Takes one copy of a part off the item. */
export function removePartFromGuidelines(partToRemove: NumberedPart): void {
  changeParts(withoutPart(currentItem(), partToRemove));
}
