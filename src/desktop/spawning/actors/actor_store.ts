import { callHost } from '../../../bridges/desktop_contract';
import { byId } from '../../../shared/dom/elements';
import { setLine } from '../../../shared/dom/status_text';
import { fieldsOf } from '../../../shared/loose_data';
import { state } from '../../state';
import { type ActorIndex, type CatalogIndex, indexActors, indexCatalog } from './actor_index';

let indexed: { catalog: unknown; favorites: unknown; base: CatalogIndex; index: ActorIndex } | undefined;
let loading: Promise<void> | undefined;
const followers: (() => void)[] = [];

/** The actors of the catalogue and of the user's favourites as they stand now. */
export function knownActors(): ActorIndex {
  const { devSpawnerCatalog: catalog, devSpawnerMyFavorites: favorites } = state;
  const base = indexed && indexed.catalog === catalog ? indexed.base : indexCatalog(catalog);
  if (indexed?.base !== base || indexed.favorites !== favorites)
    indexed = { catalog, favorites, base, index: indexActors(base, favorites.favorites) };
  return indexed.index;
}

/** What messages and waves call an actor: "Display name | key". */
export const devActorLabel = (key: string) => knownActors().actor(key).label;

/** Has something done each time the catalogue has been read. */
export function whenCatalogLoaded(follow: () => void): void {
  followers.push(follow);
}

/** Reads the catalogue once, and answers whether it is there. Callers share a load. */
export async function loadDevSpawnerCatalog(): Promise<boolean> {
  if (state.devSpawnerCatalog) return true;
  loading ??= readCatalog().finally(() => {
    loading = undefined;
  });
  await loading;
  return Boolean(state.devSpawnerCatalog);
}

/** Reads the catalogue anew after its file was refreshed. One that nobody has opened yet stays unread. */
export async function reloadDevSpawnerCatalog(): Promise<void> {
  if (state.devSpawnerCatalog) await readCatalog();
}

async function readCatalog(): Promise<void> {
  const reply = await callHost('readDevSpawnerCatalog');
  const line = byId('devSpawnerWarning');
  if (!reply.ok) {
    const { message } = reply;
    const failed = message
      ? `Dev Spawner catalog failed to load: ${message}`
      : 'Dev Spawner catalog failed to load.';
    setLine(line, failed, 'bad');
    setLine(byId('devActorSummary'), 'Actor catalog unavailable.', 'bad');
    return;
  }
  state.devSpawnerCatalog = fieldsOf(reply.data);
  for (const follow of followers) follow();
  const count = Number(state.devSpawnerCatalog.actor_count) || 0;
  setLine(line, `Loaded SDK Debug Menu source catalog: ${count} actors.`, 'ok');
}
