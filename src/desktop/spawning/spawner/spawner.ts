import type { ActionId } from '../../../bridges/game_contract';
import { all, byId, fieldText } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { onPress } from '../../../shared/dom/press';
import { NEEDS_ACTOR } from '../../../shared/game/spawner_payload';
import { whenTabShown } from '../../shell/tabs';
import { loadDevSpawnerCatalog } from '../actors/actor_store';
import { loadDevSpawnerFavorites, wireActorBrowser } from './browser';
import { wireBarrelLogo } from './form';
import { refreshDevSpawnerLogTail, runDevSpawnerAction } from './run';
import { actorToSpawn, useDevActor } from './selected_actor';

/** Binds the tab that spawns single actors. */
export function wireDevSpawner(): void {
  wireActorBrowser();
  wireBarrelLogo();
  whenTabShown({ name: 'actor catalogue', tabs: ['dev-spawner'], run: loadDevSpawnerCatalog });
  // Another window or a phone may have changed them.
  whenTabShown({ name: 'favorite actors', tabs: ['dev-spawner'], run: loadDevSpawnerFavorites });
  for (const button of all('[data-dev-spawner-action]')) {
    const action = button.dataset.devSpawnerAction as ActionId;
    onPress(button, () => {
      selectDevActorFromList(action);
      return runDevSpawnerAction(action);
    });
  }
  listen('change', { devAggroMode: () => runDevSpawnerAction('dev_spawner_set_aggro') });
  onPress(byId('devRefreshLogBtn'), refreshDevSpawnerLogTail);
}

/** A command that needs an actor and has none takes the selected one, else the first of the list. */
function selectDevActorFromList(action: ActionId): void {
  const key = actorToSpawn();
  if (NEEDS_ACTOR.includes(action) && !fieldText('devAiName') && key) useDevActor(key);
}
