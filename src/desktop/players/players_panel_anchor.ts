import { type GameStatus, TIME_LIMITS } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { runAction } from '../shell/actions';
import { actionSucceeded, unwrapActionData } from '../shell/replies';
import { state } from '../state';
import { spawnAnchorFrom } from './scopes_model';
import { updateBoostTargetSummary } from './scopes_summary';

/** The same choice on two tabs. */
const LISTS = ['boostSpawnAnchor', 'devSpawnAnchor'];

function showSpawnAnchor(anchor: unknown, { alsoInUse = false } = {}): void {
  const before = state.spawnAnchor;
  state.spawnAnchor = spawnAnchorFrom(anchor);
  for (const id of LISTS) {
    const list = byId<HTMLSelectElement>(id);
    if (alsoInUse || list !== document.activeElement) list.value = state.spawnAnchor;
  }
  if (state.spawnAnchor !== before) updateBoostTargetSummary();
}

/** Tells the game near whom things spawn. */
async function setSpawnAnchor(anchor: string): Promise<void> {
  const before = state.spawnAnchor;
  showSpawnAnchor(anchor);
  const sent = state.spawnAnchor;
  const payload = { spawn_anchor: sent, anchor: sent };
  const reply = await runAction('dev_spawner_set_anchor', payload, byId('boostOutput'), TIME_LIMITS.quick);
  const { spawn_anchor: confirmed } = unwrapActionData(reply);
  if (confirmed) showSpawnAnchor(confirmed);
  // What the game refused must not stand there as if it held.
  else if (!actionSucceeded(reply) && !reply.unanswered) showSpawnAnchor(before, { alsoInUse: true });
}

/** Shows near whom the game spawns things. A choice that a paused game has yet to take over stays. */
export function applySpawnAnchorFromStatus({ spawn_anchor: anchor, queue }: GameStatus): void {
  if (anchor && !queue) showSpawnAnchor(anchor);
}

/** Binds the two lists that choose the place. */
export function wireSpawnAnchor(): void {
  for (const id of LISTS) {
    const list = byId<HTMLSelectElement>(id);
    list.addEventListener('change', () => setSpawnAnchor(list.value));
  }
}
