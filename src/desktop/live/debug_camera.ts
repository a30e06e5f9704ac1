import { copyToClipboard } from '../../shared/dom/clipboard';
import { byId, maybeById } from '../../shared/dom/elements';
import { textOf } from '../../shared/text';
import { runAction } from '../shell/actions';
import { getFloat } from '../shell/form';
import type { ActionData, GameStatus } from '../shell/game_status';
import { actionSucceeded, unwrapActionData } from '../shell/replies';

const FIELDS = { speed: 'debugCamSpeed', distance: 'debugCamDistance' } as const;

/** The camera's settings as the game last told them. */
const told: Partial<Record<keyof typeof FIELDS, unknown>> = {};

/** Shows new settings of the camera. What the user typed meanwhile stays, and so does a field in use. */
export function applyDebugCamFromStatus(status: GameStatus | ActionData): void {
  const camera = status.debug_cam as GameStatus['debug_cam'] | null;
  for (const key of ['speed', 'distance'] as const) {
    const value = camera?.[key];
    if (!Number.isFinite(value) || value === told[key]) continue;
    told[key] = value;
    const field = maybeById<HTMLInputElement>(FIELDS[key]);
    if (field && field !== document.activeElement) field.value = String(value);
  }
}

async function runDebugCamAction(action: string, payload: Record<string, unknown> = {}): Promise<void> {
  const reply = await runAction(action, payload, maybeById('boostOutput'), 20_000);
  const data = unwrapActionData(reply);
  applyDebugCamFromStatus(data);
  const location = action === 'debug_cam_copy_location' && actionSucceeded(reply) ? textOf(data.text) : '';
  if (location) await copyToClipboard(location);
}

const setSpeed = () =>
  runDebugCamAction('debug_cam_set_speed', { debug_cam_speed: getFloat(FIELDS.speed, 0.05, 50, 1) });

const setDistance = () =>
  runDebugCamAction('debug_cam_set_distance', {
    debug_cam_distance: getFloat(FIELDS.distance, 0, 20_000, 0),
  });

/** Binds the camera's own controls; its plain commands are bound with the other boost buttons. */
export function wireDebugCamera(): void {
  byId('debugCamCopyLocBtn').addEventListener('click', () => runDebugCamAction('debug_cam_copy_location'));
  byId('debugCamSpeedApplyBtn').addEventListener('click', setSpeed);
  byId('debugCamDistanceApplyBtn').addEventListener('click', setDistance);
  for (const speed of [1, 5, 10])
    byId(`debugCamSpeed${speed}xBtn`).addEventListener('click', () => {
      byId<HTMLInputElement>(FIELDS.speed).value = String(speed);
      return setSpeed();
    });
}
