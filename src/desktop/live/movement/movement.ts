import type { ActionId, ActionReply, GameStatus, Payload } from '../../../bridges/game_contract';
import { all, byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { clamp, leadingInt } from '../../../shared/text';
import { runForNamedPlayer } from '../../boosts/scoped_run';
import { runAction } from '../../shell/actions';
import { getFloat, getValue, setOutput } from '../../shell/form';
import { actionSucceeded, describeReply, unwrapActionData } from '../../shell/replies';
import { tabOf } from '../../shell/tabs';
import { state } from '../../state';
import { bridgeStatus } from '../../status/status_loop';
import { markToggle } from '../live_toggles';
import { GROUND_LOOT_ACTIONS, groundLootPayload } from '../loot/ground_loot';
import { tellInLine } from '../panel_action';
import { applyMovementPresetToControls, readMovementForm, showUsualTime } from './movement_form';
import { infiniteJumpInReply, infiniteJumpInStatus, movementValues, payloadFor } from './movement_model';

const LAST_SLOT = 3;

/** These move the named player, or the host to that player. */
const NEED_NAMED_PLAYER: readonly ActionId[] = [
  'movement_teleport_to_slot',
  'movement_teleport_selected_to_me',
  'movement_teleport_me_to_selected',
];

const movementScope = () => getValue('movementScope') || 'all';

/** Everything that the movement tab shows, as the game takes it. */
function movementPayload(): Payload {
  return {
    ...movementValues(readMovementForm()),
    movement_scope: movementScope(),
    fly_speed: getFloat('movementFlySpeed', 100, 20_000, 2400),
    target_player: state.selectedTarget,
    infinite_jump_target: state.selectedTarget,
  };
}

/** What the button of a movement action would send now. */
export function movementActionPayload(action: string): Payload {
  return GROUND_LOOT_ACTIONS.includes(action) ? groundLootPayload() : payloadFor(action, movementPayload);
}

/** Runs a movement action with the values on the screen. */
export async function runMovementAction(action: ActionId, extra: Payload = {}): Promise<ActionReply> {
  if (action === 'movement_reset_all') applyMovementPresetToControls({});
  if (action === 'movement_reset_time') showUsualTime();
  const payload = { ...movementActionPayload(action), ...extra };
  const output = byId('movementOutput');
  const named = NEED_NAMED_PLAYER.includes(action) || payload.loot_scope === 'selected';
  const reply = await tellInLine(byId('movementStatus'), action, () =>
    named ? runForNamedPlayer(action, { payload, output }) : runAction(action, payload, output),
  );
  if (action === 'movement_infinite_jump_toggle' && actionSucceeded(reply))
    updateInfiniteJumpToggleButton(infiniteJumpInReply(unwrapActionData(reply)));
  return reply;
}

function updateInfiniteJumpToggleButton(on: boolean | undefined): void {
  if (on !== undefined) markToggle(byId('infiniteJumpToggleBtn'), 'Infinite Jump', on);
}

/** Shows whether infinite jump is on for the players whom the movement controls reach. */
export function syncInfiniteJumpFromStatus({ infinite_jump }: GameStatus): void {
  if (infinite_jump) updateInfiniteJumpToggleButton(infiniteJumpInStatus(infinite_jump, movementScope()));
}

async function press(button: HTMLElement): Promise<void> {
  const reply = await runMovementAction(button.dataset.movementAction as ActionId);
  // The movement tab's own result box is out of sight there.
  if (tabOf(button) === 'boosting') setOutput(byId('boostOutput'), describeReply(reply));
}

/** Binds the movement buttons of every tab. */
export function wireMovement(): void {
  for (const button of all('[data-movement-action]')) onPress(button, () => press(button));
  for (const button of all('[data-movement-teleport-slot]')) {
    const slot = clamp(leadingInt(button.dataset.movementTeleportSlot), 0, LAST_SLOT);
    onPress(button, () => runMovementAction('movement_teleport_to_slot', { slot }));
  }
  // Infinite jump may stand otherwise for other players.
  byId('movementScope').addEventListener('change', () => bridgeStatus({ quiet: true }));
}
