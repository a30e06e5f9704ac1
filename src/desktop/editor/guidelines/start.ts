/** The guidelines tell the user of the classic form what an item is made of, and which of it the item has. */
import { publish } from '../../../shared/publish';
import { classicOperations } from '../classic/form/form_state';
import {
  addPartFromGuidelineDropdown,
  getAvailablePartsForCategory,
  removePartFromGuidelines,
} from './panel/form_item';
import { updateGuidelines } from './panel/panel';
import { updateGuidelinesChecklist } from './panel/refresh';

/** Lets the classic form and other callers reach the guidelines. Nothing is drawn or bound until they do. */
export function wireGuidelines(): void {
  Object.assign(classicOperations, { updateGuidelines, updateGuidelinesChecklist });
  publish({ updateGuidelines, updateGuidelinesChecklist, removePartFromGuidelines });
  publish({ getAvailablePartsForCategory, addPartFromGuidelineDropdown });
}
