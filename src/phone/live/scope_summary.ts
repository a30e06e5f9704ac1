import { originalText } from '../../i18n/page_translator';
import { byId } from '../../shared/dom/elements';
import { setText } from '../../shared/dom/status_text';
import { after } from '../operations';

/** Has the strip above the Boost screen name the scope beside the chosen player, whom the other buttons there reach. */
export function wireScopeSummary(): void {
  byId('boostScope').addEventListener('change', showScope);
  after('showScreen', showScope);
}

function showScope(): void {
  const scope = byId<HTMLSelectElement>('boostScope');
  const counts = scope.value !== 'selected' && scope.closest('.active');
  setText(byId('scopeSummary'), counts ? originalText(scope.selectedOptions[0]!) : '');
}
