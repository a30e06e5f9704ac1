/*
 * Keeps the spawner's risk warning and what it unlocks in step. Ticking the box and pressing the
 * button sets `warningAccepted`, refreshes the live controls and reports the result; nothing here
 * takes the acceptance back. Afterwards each update of the connection display rewrites the status
 * text.
 */
import { showMessage } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { setText } from '../../shared/dom/status_text';
import { logActivity } from '../frame/activity';
import { isAfkOnly, setLiveEnabled } from '../frame/live_controls';
import { showResult } from '../live/result_line';
import { after } from '../operations';
import { state } from '../state';
import { showSpawnerOutput } from './spawn';

/** Binds the warning that unlocks all buttons marked `data-dev-risk` until the app is closed. */
export function wireSpawnRisk(): void {
  byId('devAcceptRisk').addEventListener('click', acceptRisk);
  after('updateConnectionChrome', showRisk);
}

function acceptRisk(): void {
  if (!byId<HTMLInputElement>('devRiskCheck').checked) {
    showMessage('Check “I understand the risk” first, then tap Enable.');
    return;
  }
  // Set before the calls below: `showRisk` returns at once while this is false.
  state.dev.warningAccepted = true;
  setLiveEnabled();
  showRisk();
  const message = state.online
    ? 'Dev Spawner enabled. Spawn / Barrel Logo actions are unlocked.'
    : 'Dev Spawner enabled. Connect to the desktop app before firing spawn actions.';
  showSpawnerOutput(message);
  logActivity(message);
  showResult(message, 'ok');
}

/** Until the risk is accepted, the markup says it all. */
function showRisk(): void {
  if (!state.dev.warningAccepted) return;
  byId<HTMLInputElement>('devRiskCheck').disabled = true;
  byId<HTMLButtonElement>('devAcceptRisk').disabled = true;
  setText(byId('devAcceptRisk'), 'Dev Spawner Enabled');
  setText(
    byId('devRiskStatus'),
    state.bridgeOnline && !isAfkOnly()
      ? 'Enabled and connected. Spawn actions are ready.'
      : 'Enabled. Connect to the game (or desktop gateway) to fire spawn actions (buttons are tappable).',
  );
}
