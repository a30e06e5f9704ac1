/*
 * Turns job, preview and content-pack records into plain text, with no page access and no state of
 * its own. The job report and the preview list both use splitCoverage to part unavailable entries
 * from the rest. Texts of several lines are built as arrays and joined with line breaks, and
 * optional parts of the job report drop out when they have nothing to say.
 */
import {
  isCategory,
  type MissionJob,
  type MissionPreview,
  onlyUnavailableLeft,
  runnableEntries,
  splitCoverage,
} from './records';

/**
 * An absent or empty list gives an empty string, which jobReport filters out, so no heading stands
 * without entries.
 */
const listed = <Entry>(
  heading: string,
  entries: readonly Entry[] | undefined,
  text: (entry: Entry) => string,
) => (entries?.length ? `${heading}: ${entries.map(text).join('; ')}` : '');

/** A job as the user reads it. */
export function jobReport(job: MissionJob): string {
  const { unavailable, remaining } = splitCoverage(job.pending);
  const { index = 0, total, excluded } = job;
  // When true, this replaces the job's own message and also suppresses the count line, since the
  // first line then carries the number.
  const allButUnavailable = job.state === 'stopped' && onlyUnavailableLeft(job);
  const unsaid =
    job.state === 'idle'
      ? 'No mission job is running.'
      : 'No confirmed result. Refresh status before retrying.';
  // Parts that are undefined, false, 0 or empty are filtered out before joining, so a total of 0
  // prints no stray "0". With index 3, total 10 and neither verified_count nor unit, the count
  // reads "3 / 10 missions verified in this lobby."; a verified_count of 0 still wins over index.
  return [
    allButUnavailable
      ? `Run finished with unavailable entries: ${index} missions verified in this lobby. The ${unavailable.length} entries listed separately were not completed.`
      : job.message || unsaid,
    // The count comes before the lists, which can be long enough to push it out of sight.
    total &&
      !allButUnavailable &&
      `${job.verified_count ?? index} / ${total} ${job.unit ?? 'missions'} verified in this lobby.`,
    excluded?.length &&
      `${excluded.length} repeatable or unused mission entries excluded from automatic completion.`,
    listed('Remaining', remaining, ({ title, state }) => `${title}: ${state || 'prerequisites unavailable'}`),
    listed('Deferred (not completed)', job.deferred, ({ title, reason, blocking_players: players }) => {
      return `${title}: ${reason}${players?.length ? ` — players without access: ${players.join(', ')}` : ''}`;
    }),
    listed('Still completed after reset', job.remaining_completed, ({ title }) => title),
  ]
    .filter(Boolean)
    .join('\n');
}

/** The entries of a preview, one a line. */
export function previewList({ missions }: MissionPreview): string {
  const lines = splitCoverage(missions).remaining.map(
    ({ title, state, blocked_reason, resets_host_completion }) => {
      // A blocked reason takes precedence; the host reset is mentioned only when there is none.
      const remark = blocked_reason || (resets_host_completion && 'host reset required');
      return `${title}: ${state ?? 'None'}${remark ? ` — ${remark}` : ''}`;
    },
  );
  return lines.join('\n');
}

/** How much of a preview a run would take. */
export function previewSummary(preview: MissionPreview): string {
  // With 12 entries of which 9 are runnable, a preview that is no category reads "9 entries ready;
  // 3 unavailable entries will be skipped."
  const [entries, runnable] = [preview.missions?.length ?? 0, runnableEntries(preview).length];
  return isCategory(preview)
    ? `${entries} catalog entries: ${runnable} queued, including locked missions to recheck as progress unlocks them; ${preview.excluded_total ?? 0} repeatable or unused entries excluded from automatic completion.`
    : `${runnable} entries ready; ${entries - runnable} unavailable entries will be skipped. Review shared-progress options before running.`;
}

/** Which additional content the whole lobby can play. */
export function accessReport(
  packs: readonly { title: string; allowed?: boolean; reason?: string }[] = [],
): string {
  return [
    ...packs.map(({ title, allowed, reason }) => `${title}: ${allowed ? 'all players have access' : reason}`),
    'Players listed lack access according to the game. They can enable their content or leave the lobby before you start a DLC-only run. Nobody is removed automatically.',
  ].join('\n');
}
