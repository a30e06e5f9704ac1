import { HALTED, isIn, isRunning, type LongJobRecord, UNFINISHED } from '../long_job';

/** Content that a run leaves out. */
type Skipped = string | { title?: string; reason?: string };

interface StageResult {
  stage?: string;
  state?: string;
  message?: string;
  details?: { player?: string; skipped?: string[] }[];
  skipped?: Skipped[] | number;
}

/** A run that takes the lobby through the whole game, or the preview of one. */
export interface FullProgressRecord extends LongJobRecord {
  /** Only in a preview: whether a run may start in this lobby, and why not. */
  allowed?: boolean;
  reason?: string;
  players?: string[];
  available_content?: string[];
  prior_uvh_cleanup?: { kind?: string; message?: string }[];
  skipped?: Skipped[];
  blockers?: { title?: string; reason?: string }[];
  results?: StageResult[];
  coverage?: string[];
  limits?: string[];
}

const LAST_WORDS: Record<string, string> = {
  finished: "Save and quit normally, then verify progress in each player's own game.",
  interrupted:
    'This saved run cannot be resumed in this session. Close its run record after backend cleanup is confirmed, then check the lobby again before starting another run.',
};

const listOf = <Entry>(list: Entry[] | number | undefined) => (Array.isArray(list) ? list : []);

function skippedText(entry: Skipped, usualReason = ''): string {
  const { title, reason } = typeof entry === 'string' ? { title: entry, reason: '' } : entry;
  return [title, reason || usualReason].filter(Boolean).join(' — ');
}

function stageLines({ stage, state, message, details, skipped }: StageResult): string[] {
  return [
    `${stage}: ${state} — ${message ?? ''}`,
    ...listOf(details).flatMap((detail) => listOf(detail.skipped).map((text) => `${detail.player}: ${text}`)),
    ...listOf(skipped).map((entry) => `Remaining: ${skippedText(entry, 'Unavailable')}`),
    typeof skipped === 'number' && skipped > 0 ? `${skipped} entries skipped` : '',
  ];
}

/** A record as the user reads it. */
export function fullProgressReport(record: FullProgressRecord): string {
  const { players, available_content: content, index = 0, total } = record;
  return [
    record.message || record.reason || 'No confirmed result.',
    players && `Players: ${players.join(', ')}`,
    content &&
      `Available content for this lobby: ${content.join(', ') || 'Base game; no additional content confirmed'}`,
    total && `${index} / ${total} stages finished`,
    ...listOf(record.prior_uvh_cleanup).map(
      ({ kind, message }) =>
        `Previous ${kind || 'UVHM'} work stopped: ${message || 'Remaining work closed; applied changes kept.'}`,
    ),
    ...listOf(record.skipped).map((entry) => `Unavailable: ${skippedText(entry)}`),
    ...listOf(record.blockers).map((entry) => `Blocked: ${skippedText(entry)}`),
    ...listOf(record.results).flatMap(stageLines),
    ...listOf(record.coverage),
    ...listOf(record.limits),
    LAST_WORDS[record.state ?? ''],
  ]
    .filter(Boolean)
    .join('\n');
}

interface Facts {
  job?: FullProgressRecord;
  preview?: FullProgressRecord;
  busy: boolean;
  consent: boolean;
  /** The user lets a new run take the place of a halted one. */
  replace: boolean;
  /** A replay is being set up in the save. */
  locked: boolean;
}

/** Which of the buttons can't be used now. */
export function disabledButtons({
  job,
  preview,
  busy,
  consent,
  replace,
  locked,
}: Facts): Record<string, boolean> {
  const halted = isIn(job, HALTED);
  return {
    fullProgressPreview: busy,
    fullProgressStart:
      busy || locked || isRunning(job) || (halted && !replace) || !preview?.allowed || !consent,
    fullProgressStop: !isRunning(job) && !busy,
    fullProgressContinue: busy || !isIn(job, UNFINISHED) || !consent,
    fullProgressClose: busy || !halted || !consent,
  };
}
