import { expect, it, vi } from 'vitest';
import {
  infiniteJumpInReply,
  movementPreset,
  movementValues,
  payloadFor,
  presetPayload,
} from './movement_model';

it.each<[form: Record<string, unknown>, sent: object]>([
  [
    { speedScale: '30', floorAngle: '90', gravityScale: '0' },
    { movement_speed_scale: 25, movement_floor_angle: 89.9, movement_gravity_scale: 0 },
  ],
  [
    { speedScale: '0', walkSpeed: 'fast', zeroVaultOnApply: true },
    { movement_speed_scale: 0.05, movement_walk_speed: 600, movement_zero_vault_on_apply: true },
  ],
  [
    { jumpHeight: '250', sprintJumpGoal: '', slideJumpGoal: '90' },
    { movement_jump_velocity: 250, movement_sprint_jump_goal: 250, movement_slide_jump_goal: 90 },
  ],
])('sends %o within its bounds', (form, sent) => {
  expect(movementValues(form)).toMatchObject(sent);
});

it('saves what was typed, and the usual value for an empty field', () => {
  expect(movementPreset({ jumpHeight: ' 250 ', sprintJumpGoal: '', gravityScale: 0 })).toMatchObject({
    jumpHeight: '250',
    sprintJumpGoal: '198',
    gravityScale: '0',
    individualJumpGoals: false,
  });
});

it('sends a preset to those for whom it was saved, as far as it tells', () => {
  expect(presetPayload({ scope: 'local' }).movement_scope).toBe('local');
  for (const scope of [undefined, 'everywhere'])
    expect(presetPayload({ scope })).not.toHaveProperty('movement_scope');
});

it('gives each action only the values it takes', () => {
  const full = { movement_scope: 'others', fly_speed: 900, target_player: '1|Ana' };
  const readAll = vi.fn(() => full);
  expect(payloadFor('movement_preset_moon', readAll)).toEqual(full);
  expect(payloadFor('movement_toggle_noclip', readAll)).toEqual({ movement_scope: 'others', fly_speed: 900 });
  // A field without a sound number ends the press that reads it.
  readAll.mockClear();
  expect(payloadFor('movement_reset_time', readAll)).toEqual({});
  expect(readAll).not.toHaveBeenCalled();
});

it.each<[reply: Record<string, unknown>, on: boolean | undefined]>([
  [{ enabled: false, message: 'Infinite jump on.' }, false],
  [{ infinite_jump: { enabled: true } }, true],
  [{ message: 'INFINITE JUMP OFF for Nova' }, false],
  [{ message: 'Infinite jump on. Skipped: Ana' }, false],
  [{ message: 'Infinite jump on for Nova' }, true],
  [{ message: 'Infinite jump only works for the host' }, undefined],
])('takes from %o whether infinite jump is on: %s', (reply, on) => {
  expect(infiniteJumpInReply(reply)).toBe(on);
});
