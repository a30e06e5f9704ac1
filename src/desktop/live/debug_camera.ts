/*
 * Keeps the speed and distance fields of the debug camera in step with the game, and sends the
 * camera's orders. Settings arrive in applyDebugCamFromStatus, from a status or from the data of
 * an action's reply. The last value taken for each field is remembered in told, which is how a
 * repeated report is recognised. The Apply buttons read the fields anew at each press.
 */
import {
  type ActionData,
  type ActionId,
  type ActionReply,
  type GameStatus,
  type Payload,
  TIME_LIMITS,
} from '../../bridges/game_contract';
import { copyToClipboard } from '../../shared/dom/clipboard';
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { textOf } from '../../shared/text';
import { runForNamedOrHost } from '../boosts/scoped_run';
import { runAction } from '../shell/actions';
import { report } from '../shell/activity';
import { addCommands, commandsFor } from '../shell/commands';
import { getFloat } from '../shell/form';
import { actionSucceeded, unwrapActionData } from '../shell/replies';

const FIELDS = { speed: 'debugCamSpeed', distance: 'debugCamDistance' } as const;

/** The camera's settings as the game last told them. */
const told: Partial<Record<keyof typeof FIELDS, unknown>> = {};

/** Shows new settings of the camera. What the user typed meanwhile stays, and so does a field in use. */
export function applyDebugCamFromStatus(status: GameStatus | ActionData): void {
  const camera = status.debug_cam as GameStatus['debug_cam'] | null;
  for (const key of ['speed', 'distance'] as const) {
    const value = camera?.[key];
    // Number.isFinite turns away a missing camera, null and text alike. If the game told 5 and the
    // user has typed 8 since, another report of 5 stops here and the 8 stays; a report of 6 goes
    // on.
    if (!Number.isFinite(value) || value === told[key]) continue;
    // Noted even if the field is in use, so a value passed over below isn't offered again until a
    // different one is told.
    told[key] = value;
    const field = byId<HTMLInputElement>(FIELDS[key]);
    if (field !== document.activeElement) field.value = String(value);
  }
}

async function runDebugCamAction(action: ActionId, payload: Payload = {}): Promise<void> {
  const reply = await runAction(action, payload, byId('boostOutput'), TIME_LIMITS.toggle);
  const data = unwrapActionData(reply);
  applyDebugCamFromStatus(data);
  // Stays empty for the other actions and for a copy that failed, so the clipboard is touched only
  // when the game has given a location.
  const location = action === 'debug_cam_copy_location' && actionSucceeded(reply) ? textOf(data.text) : '';
  if (location && !(await copyToClipboard(location))) report('The clipboard could not be written.', 'bad');
}

/** The speed on the screen, as the game takes it. */
export const debugCamSpeedPayload = () => ({ debug_cam_speed: getFloat(FIELDS.speed, 0.05, 50, 1) });

/** The distance on the screen, as the game takes it. */
export const debugCamDistancePayload = () => ({
  debug_cam_distance: getFloat(FIELDS.distance, 0, 20_000, 0),
});

const setSpeed = () => runDebugCamAction('debug_cam_set_speed', debugCamSpeedPayload());
const setDistance = () => runDebugCamAction('debug_cam_set_distance', debugCamDistancePayload());

/**
 * For commands that don't run through runDebugCamAction: their replies can carry new settings too.
 */
const showReply = (reply: ActionReply) => applyDebugCamFromStatus(unwrapActionData(reply));

/** Binds the camera's controls. */
export function wireDebugCamera(): void {
  addCommands(
    commandsFor(['toggle_debug_cam', 'disable_debug_cam', 'teleport_debug_cam'], (action) =>
      runAction(action).then(showReply),
    ),
    { debug_cam_to_target: (action) => runForNamedOrHost(action).then(showReply) },
  );
  onPress(byId('debugCamCopyLocBtn'), () => runDebugCamAction('debug_cam_copy_location'));
  onPress(byId('debugCamSpeedApplyBtn'), setSpeed);
  onPress(byId('debugCamDistanceApplyBtn'), setDistance);
  for (const speed of [1, 5, 10])
    onPress(byId(`debugCamSpeed${speed}xBtn`), () => {
      // The field has to be set first, because setSpeed takes its value from there and not from
      // this button.
      byId<HTMLInputElement>(FIELDS.speed).value = String(speed);
      return setSpeed();
    });
}
