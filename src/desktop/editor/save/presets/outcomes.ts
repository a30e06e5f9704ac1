import type { EditOutcome } from './save_document';

/** An edit that worked: what is said while and after it lands, and the place in the text that is shown. */
export function done(
  message: string,
  successMessage: string,
  searchText: string,
  fallbackSearchText = '',
): EditOutcome & { ok: true } {
  return { ok: true, message, successMessage, searchText, fallbackSearchText };
}

/** An edit that changed nothing, and why. */
export const refused = (message: string): EditOutcome => ({ ok: false, message });
