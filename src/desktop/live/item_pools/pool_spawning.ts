import {
  type ActionId,
  type ActionReply,
  type BulkJob,
  type Payload,
  TIME_LIMITS,
} from '../../../bridges/game_contract';
import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import type { Player } from '../../../shared/players';
import { refuse } from '../../boosts/scoped_run';
import { untilWorkedOff } from '../../players/game_queue';
import { borrowSelection, findReceiver } from '../../players/game_selection';
import { confirmPlayer, namedPlayerProblem } from '../../players/targets';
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

/** Says beside the buttons and in the status bar what is under way: an older result there would pass for its end. */
function tellWork(text: string): void {
  setOutput(output(), text);
  showResult(text);
}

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

/** The player near whom loot lands; empty when that is left to the game. */
const lootPlayer = () => (getValue('boostSpawnAnchor') === 'selected' ? state.selectedTarget : '');

/** Why loot can't land near the named player; empty when it can, or is to land elsewhere. */
const playerProblem = () => (getValue('boostSpawnAnchor') === 'selected' ? namedPlayerProblem() : '');

/** This page sends pool after pool, and nobody has cancelled that. */
let isSending = false;

async function spawnItemPool(): Promise<unknown> {
  const [pools, knobs, player, party] = [
    selectedItemPoolNames(),
    itemPoolKnobPayload(),
    lootPlayer(),
    state.players,
  ];
  const obstacle = pools.length ? playerProblem() : 'Select an item pool first.';
  if (obstacle) return refuse(obstacle, output());
  tellWork(`Spawning ${pools.length} item pool(s)...`);
  isSending = true;
  const results: { itempool: string; result: ActionReply }[] = [];
  let problem = '';
  const progress = () => `Item pools spawned: ${results.length} of ${pools.length}.`;
  await endsWithPage(progress, async () => {
    for (const itempool of pools) {
      const place = await placeNow(player, party);
      problem = isSending ? place.problem : 'It was cancelled.';
      if (problem) break;
      appendActivity(`Sending spawn_itempool for ${itempool}...`);
      const payload = { itempool_name: itempool, ...knobs, ...place.payload };
      const result = await bridgeAction('spawn_itempool', payload, TIME_LIMITS.usual);
      appendActivity(`spawn_itempool ${itempool}: ${resultMessage(result)}`);
      results.push({ itempool, result });
    }
  });
  isSending = false;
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

/** How the next pool of a run is told where to land: near the same player as the first, whoever is named by now. */
async function placeNow(
  player: string,
  party: readonly Player[],
): Promise<{ problem: string; payload?: Payload }> {
  if (!player) return { problem: lootPlayer() && 'Another place was chosen meanwhile.' };
  const receiver = await findReceiver(player, party);
  return receiver.ok
    ? { problem: '', payload: { target_player: receiver.player } }
    : { problem: receiver.message };
}

async function spawnAllFilteredItemPools(): Promise<unknown> {
  const payload = { itempool_names: filteredItemPoolNames(), ...itemPoolKnobPayload() };
  const count = payload.itempool_names.length;
  const player = lootPlayer();
  const obstacle = count ? playerProblem() : 'No filtered item pools to spawn.';
  // The game reads only its own selection here.
  const problem = obstacle || (player && (await confirmPlayer(player)));
  if (problem) return refuse(problem, output());
  tellWork(`Queuing ${count} filtered item pool(s)...`);
  appendActivity(`Sending spawn_itempool_all for ${count} pool(s)...`);
  const reply = await sendBulkAction('spawn_itempool_all', payload, TIME_LIMITS.usual);
  if (!actionSucceeded(reply)) return;
  // Until a paused game has taken the order, its status knows of no run.
  void untilWorkedOff().then(startItempoolStatusWatch);
}

async function cancelItemPoolBulk(): Promise<void> {
  const wasSending = isSending;
  isSending = false;
  // Whoever sends them says how far it came. The game may have a run of its own beside that.
  if (wasSending) tellWork('Cancelling after the item pool that is on its way...');
  if (!wasSending || state.itempoolStatusWatch)
    await sendBulkAction('spawn_itempool_cancel', {}, TIME_LIMITS.quick);
}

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
  if (state.itempoolStatusWatch) {
    const { message, kind } = job
      ? describeCountedBulk(job, 'Item Pools', 'Item pool bulk')
      : {
          message: 'The item pool run is over. The game does not tell how it ended.',
          kind: 'warning' as const,
        };
    showResult(message, kind);
  }
  stopItempoolStatusWatch();
}

/** Binds the buttons that drop loot from item pools. */
export function wireItemPoolSpawning(): void {
  onPress(byId('spawnItempoolBtn'), spawnItemPool);
  onPress(byId('spawnItempoolAllBtn'), () => borrowSelection(spawnAllFilteredItemPools));
  onPress(byId('spawnItempoolCancelBtn'), cancelItemPoolBulk);
}
