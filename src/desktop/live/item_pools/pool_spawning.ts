import {
  type ActionId,
  type ActionReply,
  type BulkJob,
  type Payload,
  TIME_LIMITS,
} from '../../../bridges/game_contract';
import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { refuse } from '../../boosts/scoped_run';
import { confirmPlayer, namedBoostTargetProblem } from '../../players/targets';
import { bridgeAction } from '../../shell/actions';
import { appendActivity, report, showResult } from '../../shell/activity';
import { getFloat, getInt, getValue, setOutput } from '../../shell/form';
import { endsWithPage } from '../../shell/page_losses';
import {
  actionSucceeded,
  describeReply,
  outcomeOf,
  resultMessage,
  unwrapActionData,
} from '../../shell/replies';
import { state } from '../../state';
import { updateItempoolBulkProgress } from '../../status/bulk_progress';
import { describeCountedBulk } from '../../status/bulk_progress_model';
import { startItempoolStatusWatch, stopItempoolStatusWatch } from '../../status/progress_watches';
import { filteredItemPoolNames, selectedItemPoolNames } from './pool_list';

const output = () => byId('itempoolOutput');

/** How the items are dropped: what every spawn request carries beside its pools. */
export function itemPoolKnobPayload(): Payload {
  const cap = state.gameParameters.item_level_cap;
  return {
    itempool_level: getInt('itempoolLevel', 1, cap, cap),
    itempool_count: getInt('itempoolCount', 1, 100, 1),
    itempool_delay: getFloat('itempoolDelay', 0, 5, 0),
    itempool_items_per_tick: getInt('itempoolItemsPerTick', 1, 25, 1),
    itempool_spit: getValue('itempoolSpit') || 'forward',
  };
}

/** Where loot lands near the named player, has the game confirm the one on the screen. Says so when it does not. */
async function confirmSpawnPlayer(): Promise<boolean> {
  if (getValue('boostSpawnAnchor') !== 'selected') return true;
  const problem = (await namedBoostTargetProblem()) || (await confirmPlayer(state.selectedTarget));
  if (problem) refuse(problem, output());
  return !problem;
}

/** Near whom loot lands now: the named player, or whoever else the game takes, for whom the text is empty. */
const lootPlayer = () => (getValue('boostSpawnAnchor') === 'selected' ? state.selectedTarget : '');

/** Why the next pool would not land near the player for whom the run began; empty when it would. */
async function strayProblem(player: string): Promise<string> {
  return lootPlayer() === player ? player && confirmPlayer(player) : 'Another place was chosen meanwhile.';
}

async function spawnItemPool(): Promise<unknown> {
  const [pools, knobs] = [selectedItemPoolNames(), itemPoolKnobPayload()];
  if (!pools.length) return refuse('Select an item pool first.', output());
  if (!(await confirmSpawnPlayer())) return;
  const player = lootPlayer();
  setOutput(output(), `Spawning ${pools.length} item pool(s)...`);
  const results: { itempool: string; result: ActionReply }[] = [];
  let problem = '';
  const progress = () => `Item pools spawned: ${results.length} of ${pools.length}.`;
  await endsWithPage(progress, async () => {
    for (const itempool of pools) {
      problem = results.length ? await strayProblem(player) : '';
      if (problem) break;
      appendActivity(`Sending spawn_itempool for ${itempool}...`);
      const payload = { itempool_name: itempool, ...knobs, ...(player && { target_player: player }) };
      const result = await bridgeAction('spawn_itempool', payload, TIME_LIMITS.usual);
      appendActivity(`spawn_itempool ${itempool}: ${resultMessage(result)}`);
      results.push({ itempool, result });
    }
  });
  const message = problem
    ? `Stopped after ${results.length} of ${pools.length} item pools. The rest was not sent: ${problem}`
    : `Finished ${pools.length} item pool spawn request(s).`;
  const replies = results.map(({ result }) => result);
  setOutput(output(), { ok: !problem && replies.every(actionSucceeded), message, results });
  if (problem) return showResult(message, 'warning');
  // The worst reply speaks for the run.
  const told =
    replies.find((reply) => outcomeOf(reply) === 'bad') ??
    replies.find((reply) => outcomeOf(reply) !== 'ok') ??
    replies.at(-1)!;
  showResult(`${message} ${resultMessage(told)}`, outcomeOf(told));
}

async function spawnAllFilteredItemPools(): Promise<unknown> {
  const payload = { itempool_names: filteredItemPoolNames(), ...itemPoolKnobPayload() };
  const count = payload.itempool_names.length;
  if (!count) return refuse('No filtered item pools to spawn.', output());
  if (!(await confirmSpawnPlayer())) return;
  setOutput(output(), `Queuing ${count} filtered item pool(s)...`);
  appendActivity(`Sending spawn_itempool_all for ${count} pool(s)...`);
  const reply = await sendBulkAction('spawn_itempool_all', payload, TIME_LIMITS.usual);
  if (actionSucceeded(reply)) startItempoolStatusWatch();
}

const cancelItemPoolBulk = () => sendBulkAction('spawn_itempool_cancel', {}, TIME_LIMITS.quick);

async function sendBulkAction(action: ActionId, payload: Payload, timeoutMs: number): Promise<ActionReply> {
  const reply = await bridgeAction(action, payload, timeoutMs);
  setOutput(output(), describeReply(reply));
  report(resultMessage(reply), outcomeOf(reply));
  // A refusal says nothing about a run that is under way, and must not take its bar away.
  if (outcomeOf(reply) === 'ok') updateItempoolBulkProgress(unwrapActionData(reply) as BulkJob);
  return reply;
}

/** Watches a spawn of many pools, whoever started it. Its end replaces its beginning in the status bar. */
export function followPoolSpawn(job: BulkJob | null | undefined): void {
  if (job?.active) {
    startItempoolStatusWatch();
    return;
  }
  if (job && state.itempoolStatusWatch) {
    const { message, kind } = describeCountedBulk(job, 'Item Pools', 'Item pool bulk');
    showResult(message, kind);
  }
  stopItempoolStatusWatch();
}

/** Binds the buttons that drop loot from item pools. */
export function wireItemPoolSpawning(): void {
  onPress(byId('spawnItempoolBtn'), spawnItemPool);
  onPress(byId('spawnItempoolAllBtn'), spawnAllFilteredItemPools);
  onPress(byId('spawnItempoolCancelBtn'), cancelItemPoolBulk);
}
