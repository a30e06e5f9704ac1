import { byId } from '../../../shared/dom/elements';
import { type LineKind, setLine } from '../../../shared/dom/status_text';

/** Writes the status line of the Saved Items. */
export function setBookmarkStatus(message: string, kind: LineKind = 'warning'): void {
  setLine(byId('bookmarkStatus'), message, kind);
}

/** Writes the line that tells whether the form's serial is confirmed. */
export function setBookmarkValidation(message: string, kind: LineKind = 'warning'): void {
  setLine(byId('bookmarkValidationStatus'), message, kind);
}
