import type { BulkJob, SerialDelivery } from '../../bridges/game_contract';
import { byId, datum, make } from '../../shared/dom/elements';
import { setLine, setText } from '../../shared/dom/status_text';
import { appendActivity } from '../shell/activity';
import {
  type BulkProgressView,
  describeCountedBulk,
  describeSerialBulk,
  type PlayerProgress,
  playerProgress,
  serialDeliveryMessage,
} from './bulk_progress_model';

/** The jobs as the game last reported them. */
const jobs = { serial: {} as SerialDelivery, challenge: {} as BulkJob, itempool: {} as BulkJob };
let lastLogged = '';

const recordOf = <T extends object>(value: T | null | undefined): T =>
  value !== null && typeof value === 'object' ? value : ({} as T);

/** Shows how far a delivery is, and logs each new message of it. */
export function updateSerialDeliveryProgress(delivery: SerialDelivery | null | undefined): void {
  jobs.serial = recordOf(delivery);
  renderSharedBulkProgress();
  const message = serialDeliveryMessage(jobs.serial);
  if (!message || message === lastLogged) return;
  lastLogged = message;
  appendActivity(`SDK serial delivery: ${message}`);
}

export function updateChallengeBulkProgress(job: BulkJob | null | undefined): void {
  jobs.challenge = recordOf(job);
  renderSharedBulkProgress();
}

export function updateItempoolBulkProgress(job: BulkJob | null | undefined): void {
  jobs.itempool = recordOf(job);
  renderSharedBulkProgress();
}

/** Takes the bar away when the game is off: nobody works on its jobs any more. */
export function forgetBulkProgress(): void {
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
