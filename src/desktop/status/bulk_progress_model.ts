import type { BulkJob, SerialDelivery } from '../../bridges/game_contract';
import type { LineKind } from '../../shared/dom/status_text';
import { clamp, textOf } from '../../shared/text';
import { summary } from '../shell/summary';

/** What the progress bar shows of a job. */
export interface BulkProgressView {
  title: string;
  percent: number;
  label: string;
  message: string;
  kind: LineKind;
  meta: string;
}

/** How far the items of one player are. */
export interface PlayerProgress {
  name: string;
  sent: number;
  total: number;
  stage: string;
}

const countOf = (...values: unknown[]) =>
  Math.max(0, Number(values.find((value) => Number.isFinite(value)) ?? 0));

/** What the game says about a delivery; its error when it says nothing else. */
export function serialDeliveryMessage(delivery: SerialDelivery): string {
  return textOf(delivery.message) || textOf(delivery.last_message) || textOf(delivery.last_error);
}

export function describeSerialBulk(delivery: SerialDelivery): BulkProgressView {
  const { active, stage, last_error, fraction, label } = delivery;
  const share = Number.isFinite(delivery.percent) ? delivery.percent! : countOf(fraction) * 100;
  const percent = clamp(share, 0, 100);
  const direct = delivery.method === 'direct';
  const chunk = countOf(delivery.current_chunk, delivery.index);
  const chunks = countOf(delivery.total_chunks, delivery.total);
  const inChunk = countOf(delivery.current_chunk_serials);
  const total = countOf(delivery.total_serials);
  const wait = countOf(delivery.next_delay_seconds, delivery.wait_remaining);
  const meta = summary(
    chunk > 0 && chunks > 0 && (direct ? `batch ${chunk}/${chunks}` : `package ${chunk}/${chunks}`),
    inChunk > 0 && `${inChunk} serial(s) in current ${direct ? 'batch' : 'package'}`,
    total > 0 && `${total} serial(s) total`,
    textOf(delivery.target_label) || textOf(delivery.scope),
    wait > 0.05 && `next step in ${wait.toFixed(1)}s`,
  );
  return {
    title: 'Serial Delivery',
    percent,
    label: textOf(label) || `${Math.round(percent)}%`,
    message:
      serialDeliveryMessage(delivery) ||
      (active ? 'Serial delivery is running...' : 'Serial delivery status updated.'),
    kind: textOf(last_error) ? 'bad' : active ? 'warning' : 'ok',
    meta: meta || `stage: ${textOf(stage) || (active ? 'active' : 'idle')}`,
  };
}

function stepsOf({ steps_total, total: all, steps_done, steps_remaining }: BulkJob) {
  const total = countOf(steps_total, all);
  return { total, done: countOf(steps_done, total - countOf(steps_remaining)) };
}

/** A job of counted steps. The verb names it in a sentence: "Challenge bulk is running…" */
export function describeCountedBulk(job: BulkJob, title: string, verb: string): BulkProgressView {
  const { active, ok_count, failed_count, players } = job;
  const { total, done } = stepsOf(job);
  const share = Number.isFinite(job.percent) ? job.percent! : total ? Math.round((100 * done) / total) : 0;
  const percent = clamp(share, 0, 100);
  const [ok, failed] = [countOf(ok_count), countOf(failed_count)];
  const counts = ok > 0 || failed > 0 || title === 'Challenges';
  return {
    title,
    percent,
    label: active ? `${Math.round(percent)}%` : 'Done',
    message: textOf(job.message) || (active ? `${verb} is running…` : `${verb} status updated.`),
    kind: active || failed ? 'warning' : 'ok',
    meta: summary(
      total > 0 && `${done}/${total}`,
      counts && `ok ${ok}`,
      counts && `fail ${failed}`,
      countOf(players) > 0 && `${players} player(s)`,
    ),
  };
}

/** How far a delivery was when it was last heard of. */
export function deliveredSoFar(delivery: SerialDelivery): string {
  const players = playerProgress(delivery).map(({ name, sent, total }) => `${name} ${sent} of ${total}`);
  return players.join(', ') || describeSerialBulk(delivery).label;
}

/** How far a job of counted steps was when it was last heard of. */
export function stepsSoFar(job: BulkJob): string {
  const { done, total } = stepsOf(job);
  return `${done} of ${total}`;
}

/** How far each player's items are. */
export function playerProgress({ players }: SerialDelivery): PlayerProgress[] {
  return (players ?? []).map((entry) => {
    const { name, total, submitted, done, error } = (entry ?? {}) as Record<string, unknown>;
    const all = Math.max(1, countOf(total));
    const sent = clamp(countOf(submitted), 0, all);
    const stage = textOf(error)
      ? `Stopped: ${textOf(error)}`
      : done === true
        ? 'Submitted'
        : sent === all
          ? 'Waiting for settlement'
          : 'Sending';
    return { name: textOf(name) || 'Player', sent, total: all, stage };
  });
}
