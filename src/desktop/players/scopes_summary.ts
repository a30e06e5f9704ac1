import type { BoostScope } from '../../bridges/game_contract';
import { all, byId } from '../../shared/dom/elements';
import { markPressed } from '../../shared/dom/press';
import { setLine } from '../../shared/dom/status_text';
import { playerLabel, playerValue } from '../../shared/players';
import { state } from '../state';
import {
  hostPlayerFromList,
  labelOf,
  type Party,
  playersOfScope,
  scopeLabel,
  spawnAnchorLabel,
} from './scopes_model';

/** The party as it is now. */
export function currentParty(): Party {
  return { players: state.players, host: state.hostPlayerIndex, named: state.selectedTarget };
}

/** Draws whom the boosting controls reach, and the party actions with them. */
export function updateBoostTargetSummary(): void {
  const party = currentParty();
  const scope = state.publicBoostScope;
  const host = hostPlayerFromList(party);
  const reach =
    scope === 'local' ? ` | ${host ? playerLabel(host) : 'local host pawn'}` : reachOf(scope, party);
  setLine(
    byId('targetSummary'),
    `Boost scope: ${scopeLabel(scope)}${reach}${fallbackNote(scope)} | spawn near: ${spawnAnchorLabel(state.spawnAnchor)}`,
    scope === 'local' || reachesAnyone(scope, party) ? 'ok' : 'warning',
  );
  markScope('data-boost-scope', scope);
  updateDevTargetSummary();
}

/** Draws whom the party actions reach, and tells the page's other target pickers. */
function updateDevTargetSummary(): void {
  const party = currentParty();
  const scope = state.boostTargetScope;
  const named = party.players.some((player) => playerValue(player) === party.named);
  const dropdown = scope !== 'selected' && named ? ` | dropdown: ${labelOf(party.named, party.players)}` : '';
  setLine(
    byId('devTargetSummary'),
    `Party action target: ${scopeLabel(scope)}${reachOf(scope, party)}${dropdown}${fallbackNote(scope)}`,
    reachesAnyone(scope, party) ? 'ok' : 'warning',
  );
  markScope('data-dev-scope', scope);
  window.dispatchEvent(new Event('qelt-targets-changed'));
}

function reachOf(scope: BoostScope, party: Party): string {
  if (scope === 'selected') return ` | ${labelOf(party.named, party.players)}`;
  const count = playersOfScope(scope, party).length;
  return ` (${count} ${count === 1 ? 'player' : 'players'})`;
}

const reachesAnyone = (scope: BoostScope, party: Party) =>
  scope === 'selected' ? party.named !== '' : playersOfScope(scope, party).length > 0;

const fallbackNote = (scope: BoostScope) =>
  scope === 'nonhost' && state.hostPlayerIndex === null
    ? ' | host index unknown — using players after first as non-host fallback'
    : '';

/** Shows which button of a group is the scope in force. */
export function markScope(attribute: `data-${'boost' | 'dev' | 'loot'}-scope`, scope: BoostScope): void {
  for (const button of all(`[${attribute}]`))
    markPressed(button, button.getAttribute(attribute) === scope, 'active-scope');
}
