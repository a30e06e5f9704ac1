/** How the cards read and change the item in the classic form. */
import { showMessage } from '../../../../shared/dom/dialogs';
import { maybeById } from '../../../../shared/dom/elements';
import { field } from '../../classic/form/fields';
import { classicForm, currentItem } from '../../classic/form/form_state';
import { changeParts } from '../../classic/parts/part_list';
import { type Candidate, type CandidateLookup, candidateLookup } from '../candidates/lookup';
import {
  type NumberedPart,
  numberOfPart,
  type PartData,
  withoutPart,
  withPart,
} from '../editing/part_changes';
import { kindsOfOption } from '../item_kind';
import type { Bucket, Slot } from '../slots';

/** What the type selector shows, as in "3 - Pistol". */
export function chosenTypeText(): string {
  const select = maybeById<HTMLSelectElement>('typeId');
  return select?.options[select.selectedIndex]?.textContent ?? '';
}

/** The candidates for the item as it stands now. */
export function currentCandidates(
  unlocked = field('masterUnlockGuidelines')?.checked ?? false,
): CandidateLookup {
  return candidateLookup(currentItem(), kindsOfOption(chosenTypeText()), unlocked);
}

const SLOT_ALIASES: Readonly<Record<string, Bucket>> = {
  bodyAccessory: 'bodyAccessories',
  barrelAccessory: 'barrelAccessories',
};

/** The candidates of one slot. A key that is none has none. */
export function getAvailablePartsForCategory(categoryKey: string, unlocked = false): Candidate[] {
  return currentCandidates(unlocked)(SLOT_ALIASES[categoryKey] ?? (categoryKey as Bucket));
}

/** Adds one part as from a slot's card and answers whether it did. Redrawing is left to the caller. */
export function addPartFromGuidelineDropdown(
  slot: Slot,
  partData?: PartData,
  allowDuplicates = false,
): boolean {
  if (!partData) return false;
  const item = currentItem();
  const result = withPart(item, slot, numberOfPart(item, partData), allowDuplicates);
  if ('refusal' in result) showMessage(result.refusal);
  else classicForm.currentParts = result.parts;
  return 'parts' in result;
}

/** Takes one copy of a part off the item. */
export function removePartFromGuidelines(partToRemove: NumberedPart): void {
  changeParts(withoutPart(currentItem(), partToRemove));
}
