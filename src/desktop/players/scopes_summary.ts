import type { BoostScope } from '../../bridges/game_contract';
import { all, byId } from '../../shared/dom/elements';
import { markPressed } from '../../shared/dom/press';
import { setLine, setText } from '../../shared/dom/status_text';
import { playerLabel, playerValue } from '../../shared/players';
import { summary } from '../shell/summary';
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
  const local = host ? playerLabel(host) : 'local host pawn';
  setLine(
    byId('targetSummary'),
    summary(
      `Boost scope: ${countedLabel(scope, party)}`,
      scope === 'local' && local,
      scope === 'selected' && labelOf(party.named, party.players),
      fallbackNote(scope),
      `spawn near: ${spawnAnchorLabel(state.spawnAnchor)}`,
    ),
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
  const who = labelOf(party.named, party.players);
  setLine(
    byId('devTargetSummary'),
    summary(
      `Party action target: ${countedLabel(scope, party)}`,
      scope === 'selected' ? who : named && `dropdown: ${who}`,
      fallbackNote(scope),
    ),
    reachesAnyone(scope, party) ? 'ok' : 'warning',
  );
  for (const line of all('[data-kick-who]'))
    setText(line, party.named ? `Removes: ${who}` : 'Name a player to remove first.');
  markScope('data-dev-scope', scope);
  window.dispatchEvent(new Event('qelt-targets-changed'));
}

/** A scope by its name; one of several players says how many they are. */
function countedLabel(scope: BoostScope, party: Party): string {
  if (scope === 'local' || scope === 'selected') return scopeLabel(scope);
  const count = playersOfScope(scope, party).length;
  const size = `(${count} ${count === 1 ? 'player' : 'players'})`;
  return `${scopeLabel(scope)} ${size}`;
}

const reachesAnyone = (scope: BoostScope, party: Party) =>
  scope === 'selected' ? party.named !== '' : playersOfScope(scope, party).length > 0;

const fallbackNote = (scope: BoostScope) =>
  scope === 'nonhost' &&
  state.hostPlayerIndex === null &&
  'host index unknown — using players after first as non-host fallback';

/** Shows which button of a group is the scope in force. */
export function markScope(attribute: `data-${'boost' | 'dev' | 'loot'}-scope`, scope: BoostScope): void {
  for (const button of all(`[${attribute}]`))
    markPressed(button, button.getAttribute(attribute) === scope, 'active-scope');
}
