import type { Payload } from '../../bridges/game_contract';
import { MOVEMENT_FIELDS, MOVEMENT_FLAGS, movementSettings } from '../../shared/game/movement';
import { textOf } from '../../shared/text';

/** The movement settings by the names of their fields: the numbers as text, and the check boxes. */
export type MovementPreset = Record<string, string | boolean>;

/** A saved preset as its fields show it; what it lacks comes from the usual settings. */
export function completePreset(saved: Record<string, unknown>): MovementPreset {
  const texts = MOVEMENT_FIELDS.map(({ key, text }) => [key, textOf(saved[key] ?? text)]);
  const flags = Object.keys(MOVEMENT_FLAGS).map((key) => [key, Boolean(saved[key])]);
  return Object.fromEntries([...texts, ...flags]);
}

/** All movement settings for the game. An empty field stands for its usual value. */
export function movementPayload(preset: MovementPreset, target: string): Payload {
  const flags = Object.entries(MOVEMENT_FLAGS).map(([key, name]) => [name, preset[key] === true]);
  return {
    ...movementSettings<number>(({ key }, usual) => Number(preset[key] || usual)),
    ...Object.fromEntries(flags),
    target_player: target,
    infinite_jump_target: target,
  };
}
