import type { ActionData, GameStatus, Payload } from '../../../bridges/game_contract';
import { MOVEMENT_FIELDS, MOVEMENT_FLAGS, movementSettings } from '../../../shared/game/movement';
import { clamp, leadingNumber, lowerText, textOf } from '../../../shared/text';

/**
 * The movement form by the names of a saved preset: the numbers as they were typed, the check boxes, and for whom they
 * are, which presets of earlier versions lack.
 */
export type MovementForm = Record<string, unknown>;

const SCOPES: readonly unknown[] = ['local', 'all', 'others'];

/** A form as it is saved and shown: what is empty or missing has its usual value. */
export function movementPreset(form: MovementForm): MovementForm {
  return Object.fromEntries([
    ...MOVEMENT_FIELDS.map(({ key, text }) => [key, textOf(form[key]) || text]),
    ...Object.keys(MOVEMENT_FLAGS).map((key) => [key, form[key] === true]),
    ...(SCOPES.includes(form.scope) ? [['scope', form.scope]] : []),
  ]);
}

/** What the game gets of a saved preset, whatever the form shows by now. */
export function presetPayload(preset: MovementForm): Payload {
  const { scope } = movementPreset(preset);
  return { ...movementValues(preset), ...(scope !== undefined && { movement_scope: scope }) };
}

/** The values of a form as the game takes them. */
export function movementValues(form: MovementForm): Payload {
  const flags = Object.entries(MOVEMENT_FLAGS).map(([key, name]) => [name, form[key] === true]);
  return {
    ...movementSettings<number>(({ key, min, max }, fallback) =>
      clamp(leadingNumber(form[key], fallback), min, max),
    ),
    ...Object.fromEntries(flags),
  };
}

const FLIGHT = ['movement_scope', 'fly_speed'];

/** Actions that take some of the values, with the names of those. */
const SOME_VALUES: Readonly<Record<string, readonly string[]>> = {
  movement_infinite_jump_toggle: ['movement_scope'],
  movement_set_time: ['movement_time_dilation'],
  movement_toggle_noclip: FLIGHT,
  movement_toggle_force_fly: FLIGHT,
  movement_apply_fly_speed: FLIGHT,
};

const ALL_VALUES = /^movement_(apply_all|reset_all|preset_\w+)$/;

/** What an action takes of the full payload. One that takes nothing works whatever stands in the fields. */
export function payloadFor(action: string, readAll: () => Payload): Payload {
  if (ALL_VALUES.test(action)) return readAll();
  const names = SOME_VALUES[action];
  if (!names) return {};
  const full = readAll();
  return Object.fromEntries(names.map((name) => [name, full[name]]));
}

/** Whether infinite jump is on after its toggle was answered; undefined when the reply doesn't tell. */
export function infiniteJumpInReply(data: ActionData): boolean | undefined {
  const told = [data.enabled, (data.infinite_jump as { enabled?: unknown } | null | undefined)?.enabled];
  const enabled = told.find((value) => typeof value === 'boolean');
  if (enabled !== undefined) return enabled;
  const message = lowerText(data.message);
  if (/\binfinite jump off\b|\bskipped:/.test(message)) return false;
  return /\binfinite jump on\b/.test(message) || undefined;
}

/** Whether infinite jump is on for the players of a scope. */
export function infiniteJumpInStatus(jump: NonNullable<GameStatus['infinite_jump']>, scope: string): boolean {
  return scope === 'local' ? jump.enabled_local === true : Number(jump.count) > 0;
}
