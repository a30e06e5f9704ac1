import type { BulkJob, SerialDelivery } from '../../bridges/game_contract';
import { byId, datum, make } from '../../shared/dom/elements';
import { type LineKind, setLine, setText } from '../../shared/dom/status_text';
import { appendActivity, report, withdrawResult } from '../shell/activity';
import { state } from '../state';
import {
  type BulkProgressView,
  deliveredSoFar,
  describeCountedBulk,
  describeSerialBulk,
  type PlayerProgress,
  playerProgress,
  serialDeliveryMessage,
  stepsSoFar,
} from './bulk_progress_model';

/** The jobs as the game last reported them. */
const jobs = { serial: {} as SerialDelivery, challenge: {} as BulkJob, itempool: {} as BulkJob };
let lastLogged = '';

type Say = (text: string, kind: LineKind) => void;

/** The lines that tell of a job as under way. They are out of date when the game goes off. */
const claims = { serial: new Set<Say>(), challenge: new Set<Say>(), itempool: new Set<Say>() };
/** What was said of the jobs that were lost from sight when the game went off. */
const cutOff = { serial: '', challenge: '', itempool: '' };

/** Has a line corrected that says of a job that it is under way, should the game go off before its end. */
export function claimUnderWay(job: keyof typeof jobs, say: Say): void {
  if (jobs[job].active !== true) jobs[job] = {};
  claims[job].add(say);
}

function follow<Kind extends keyof typeof jobs>(kind: Kind, job: (typeof jobs)[Kind]): void {
  jobs[kind] = job;
  // The game was only out of reach, and still has its job.
  if (cutOff[kind] && job.message) {
    withdrawResult(cutOff[kind]);
    cutOff[kind] = '';
    for (const say of claims[kind]) say(job.message, job.active ? 'warning' : 'ok');
  }
  if (job.active !== true) claims[kind].clear();
  renderSharedBulkProgress();
}

const recordOf = <T extends object>(value: T | null | undefined): T =>
  value !== null && typeof value === 'object' ? value : ({} as T);

/** Shows how far a delivery is, and logs each new message of it. */
export function updateSerialDeliveryProgress(delivery: SerialDelivery | null | undefined): void {
  follow('serial', recordOf(delivery));
  const message = serialDeliveryMessage(jobs.serial);
  if (!message || message === lastLogged) return;
  lastLogged = message;
  appendActivity(`SDK serial delivery: ${message}`);
}

export function updateChallengeBulkProgress(job: BulkJob | null | undefined): void {
  follow('challenge', recordOf(job));
}

export function updateItempoolBulkProgress(job: BulkJob | null | undefined): void {
  follow('itempool', recordOf(job));
}

/** How far a job is that the user believes to be under way; empty without one. */
function unfinished(kind: keyof typeof jobs): string {
  if (kind !== 'serial') return jobs[kind].active ? stepsSoFar(jobs[kind]) : '';
  if (jobs.serial.active) return deliveredSoFar(jobs.serial);
  // The game has taken the items, and has not yet said a word about them.
  const begins = state.serialDeliveryWatch && claims.serial.size > 0 && !serialDeliveryMessage(jobs.serial);
  return begins ? 'it had just begun' : '';
}

const NAMES = { serial: 'Item delivery', challenge: 'Challenge run', itempool: 'Item pool run' };

/** Takes the bar away when the game is off: nobody works on its jobs any more. Says how far they were. */
export function forgetBulkProgress(): void {
  for (const kind of ['serial', 'challenge', 'itempool'] as const) {
    const far = unfinished(kind);
    if (!far) continue;
    const text = `${NAMES[kind]} cut off: the game stopped answering. Last known: ${far}. Check how far it got before you repeat it.`;
    cutOff[kind] = text;
    for (const say of claims[kind]) say(text, 'warning');
    report(text, 'warning');
  }
  Object.assign(jobs, { serial: {}, challenge: {}, itempool: {} });
  renderSharedBulkProgress();
}

const IDLE: BulkProgressView = {
  title: 'Bulk Progress',
  percent: 0,
  label: 'Idle',
  message: 'No bulk job active.',
  kind: 'ok',
  meta: '',
};

/** The first job that runs; the others wait for their turn in the bar. */
function runningView(): BulkProgressView | undefined {
  if (jobs.serial.active === true) return describeSerialBulk(jobs.serial);
  if (jobs.challenge.active === true)
    return describeCountedBulk(jobs.challenge, 'Challenges', 'Challenge bulk');
  if (jobs.itempool.active === true)
    return describeCountedBulk(jobs.itempool, 'Item Pools', 'Item pool bulk');
  return undefined;
}

function renderSharedBulkProgress(): void {
  const running = runningView();
  const { title, percent, label, message, kind, meta } = running ?? IDLE;
  byId('qeltBulkProgress').classList.toggle('hidden', !running);
  setText(byId('qeltBulkTitle'), title);
  setText(byId('qeltBulkLabel'), label);
  setLine(byId('qeltBulkMessage'), message, running && kind);
  setText(byId('qeltBulkMeta'), meta);
  byId('qeltBulkBar').style.setProperty('width', `${Math.round(percent)}%`);
  drawPlayers(jobs.serial.active === true ? playerProgress(jobs.serial) : []);
}

function drawPlayers(players: readonly PlayerProgress[]): void {
  byId('serialDeliveryPlayers').replaceChildren(
    ...players.map(({ name, sent, total, stage }) =>
      make(
        'div',
        { class: 'field' },
        make('span', {}, datum(`${name}: ${sent}/${total} — `), stage),
        make('progress', { max: total, value: sent, 'aria-label': `${name} delivery` }),
      ),
    ),
  );
}
