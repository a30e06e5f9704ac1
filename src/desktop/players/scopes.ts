import type { BoostScope } from '../../bridges/game_contract';
import { all, byId } from '../../shared/dom/elements';
import { playerValue } from '../../shared/players';
import { appendActivity } from '../shell/activity';
import { state } from '../state';
import {
  boostScopeFrom,
  hostPlayerFromList,
  partyScopeFrom,
  playersOfScope,
  scopeLabel,
} from './scopes_model';
import { currentParty, updateBoostTargetSummary } from './scopes_summary';
import { setTarget } from './targets';

/** Sets whom the boosting controls reach. */
export function setPublicBoostScope(scope: unknown): void {
  state.publicBoostScope = boostScopeFrom(scope);
  updateBoostTargetSummary();
  appendActivity(`Boost scope set to ${scopeLabel(state.publicBoostScope)}.`);
}

/** Sets whom the party and chaos actions reach. */
export function setBoostTargetScope(scope: unknown): void {
  state.boostTargetScope = partyScopeFrom(scope);
  updateBoostTargetSummary();
  appendActivity(`Dev target scope set to ${scopeLabel(state.boostTargetScope)}.`);
}

/** The players whom a scope reaches now. */
export function playersForBoostScope(scope: BoostScope = state.boostTargetScope) {
  return playersOfScope(scope, currentParty());
}

/**
 * Names a player from a picker of the boosting controls ("public") or the party actions. The scope is set first,
 * so that an action started right after the choice already uses it.
 */
export function chooseNamedBoostTarget(value: string, mode: string) {
  if (mode === 'public') setPublicBoostScope('selected');
  else setBoostTargetScope('selected');
  return setTarget(value, { keepBoostScope: true });
}

/** The key `label` tells `npm run untranslated` that even a lone lower-case word is a text of the page. */
const DELIVERY_WORDS: Partial<Record<BoostScope, { label: string }>> = {
  local: { label: 'you' },
  all: { label: 'all players' },
  nonhost: { label: 'other players' },
};

/** The action that delivers items to the players of a mode; an unknown mode means the named player. */
export function serialActionByMode(mode: string): `give_serial_${BoostScope}` {
  return `give_serial_${Object.hasOwn(DELIVERY_WORDS, mode) ? (mode as BoostScope) : 'selected'}`;
}

/** Who gets the items of a mode, in words. */
export function deliveryWhoLabel(mode: string): string {
  const host = mode === 'local' && hostPlayerFromList(currentParty());
  if (host) return playerValue(host);
  return DELIVERY_WORDS[mode as BoostScope]?.label ?? (state.selectedTarget || 'named player');
}

/** Binds the scope buttons. */
export function wireScopes(): void {
  for (const button of all('[data-dev-scope]'))
    button.addEventListener('click', () => setBoostTargetScope(button.dataset.devScope));
  for (const button of all('[data-boost-scope]'))
    button.addEventListener('click', () => {
      const chosen = byId<HTMLSelectElement>('targetSelect').value;
      setPublicBoostScope(button.dataset.boostScope);
      if (state.publicBoostScope === 'selected' && chosen) setTarget(chosen);
    });
  updateBoostTargetSummary();
}
