import { setText } from '../../../../shared/dom/status_text';
import { elementsOfBuilders } from '../builders';

/** Shows what went wrong in the error boxes of both item builders. */
export function showError(message: string): void {
  for (const box of elementsOfBuilders('errorMessage')) {
    setText(box, message);
    box.hidden = false;
  }
}

export function hideError(): void {
  for (const box of elementsOfBuilders('errorMessage')) box.hidden = true;
}
