/*
 * Gathers what a catalogue row tells about its code and shows it in a dialog. `codeFacts` picks
 * the facts and their fallbacks, for the rows of the code list as well as for `showCodeDetail`,
 * which builds a new dialog at each call.
 */
import { openDialog } from '../../shared/dom/dialogs';
import { make } from '../../shared/dom/elements';
import type { CodeCatalogRow } from '../../shared/game/catalogue_rows';

/** What a code tells of itself, with the next best where it has no listing or type. */
export function codeFacts({
  listing,
  source,
  type,
  category,
  manufacturer,
  rarity,
  creator,
}: CodeCatalogRow) {
  return { listing: listing || source, source, type: type || category, manufacturer, rarity, creator };
}

/** Shows everything about a code. */
export function showCodeDetail(row: CodeCatalogRow): void {
  const close = make('button', { text: 'Close', 'data-i18n-ui': true });
  // The lines follow the order of the keys in `codeFacts`, and an empty fact leaves no blank line.
  const facts = Object.values(codeFacts(row)).filter(Boolean);
  const dialog = make(
    'dialog',
    { class: 'question code-detail', 'aria-label': row.name, 'data-i18n-skip': true },
    make(
      'form',
      { method: 'dialog' },
      make(
        'div',
        {},
        make('h3', { text: row.name }),
        make('p', { class: 'dialog-message muted', text: facts.join('\n') }),
        make('code', { text: row.serial }),
      ),
      make('div', { class: 'dialog-actions' }, close),
    ),
  );
  // The button submits a form of method `dialog`, which closes it without a request. A closed
  // dialog would otherwise stay in the page, one more for each code looked at.
  dialog.addEventListener('close', () => dialog.remove());
  document.body.append(dialog);
  openDialog(dialog, close);
}
