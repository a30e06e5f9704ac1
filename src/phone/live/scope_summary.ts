import { originalText } from '../../i18n/page_translator';
import { byId } from '../../shared/dom/elements';
import { setText } from '../../shared/dom/status_text';
import { targetDisplay } from '../connection/targets_model';
import { after } from '../operations';
import { state } from '../state';
import { reachedPlayers } from './scoped_run';

/** Has the strip above the Boost screen name whom its scope reaches, in place of the chosen player. */
export function wireScopeSummary(): void {
  byId('boostScope').addEventListener('change', showReceivers);
  after('applyStatus', showReceivers);
  after('updateConnectionChrome', showReceivers);
}

function showReceivers(): void {
  const scope = byId<HTMLSelectElement>('boostScope');
  const [first, ...others] = reachedPlayers();
  const isPlayer = first !== undefined && !others.length;
  const receivers = isPlayer ? targetDisplay(first, state.players) : originalText(scope.selectedOptions[0]!);
  const summary = byId('scopeSummary');
  summary.toggleAttribute('data-i18n-skip', isPlayer);
  setText(summary, scope.value === 'selected' ? '' : receivers);
}
