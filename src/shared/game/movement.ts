/** One number of the movement settings. */
interface MovementField {
  /** Its name in a saved preset. */
  key: string;
  /** How the game calls it. */
  payload: string;
  /** What its field shows at first. */
  text: string;
  min: number;
  max: number;
}

const field = (key: string, payload: string, text: string, min: number, max: number): MovementField => ({
  key,
  payload: `movement_${payload}`,
  text,
  min,
  max,
});

/** The movement settings of the phone and the desktop tools, in the order they are sent. */
export const MOVEMENT_FIELDS: readonly MovementField[] = [
  field('speedScale', 'speed_scale', '1.00', 0.05, 25),
  field('walkSpeed', 'walk_speed', '600', 50, 10_000),
  field('jumpHeight', 'jump_height', '198', 0, 10_000),
  field('gravityScale', 'gravity_scale', '1.00', 0, 10),
  field('stepHeight', 'step_height', '45', 0, 1000),
  field('floorAngle', 'floor_angle', '44.8', 0, 89.9),
  field('floorZ', 'floor_z', '0.71', 0, 1),
  field('sprintJumpGoal', 'sprint_jump_goal', '198', 0, 10_000),
  field('doubleJumpGoal', 'double_jump_goal', '198', 0, 10_000),
  field('slideJumpGoal', 'slide_jump_goal', '198', 0, 10_000),
  field('glideSpeed', 'glide_speed', '1200', 0, 20_000),
  field('glideBoost', 'glide_boost', '0', 0, 20_000),
  field('glideAirControl', 'glide_air_control', '0.60', 0, 20),
  field('dashSpeed', 'dash_speed', '2500', 0, 50_000),
  field('timeDilation', 'time_dilation', '1.00', 0.01, 64),
];

/** The two check boxes of the movement settings: their names in a saved preset and for the game. */
export const MOVEMENT_FLAGS = {
  individualJumpGoals: 'movement_individual_jump_goals',
  zeroVaultOnApply: 'movement_zero_vault_on_apply',
} as const;

/** Without a goal of its own, a jump reaches the height that is set for all. */
const JUMP_GOALS = ['sprintJumpGoal', 'doubleJumpGoal', 'slideJumpGoal'];

/**
 * The movement settings as the game takes them. `read` gives the number of a field, or the fallback
 * where the user left it empty: each page reads its fields in its own way.
 */
export function movementSettings<N extends number | null>(
  read: (field: MovementField, fallback: N | number) => N,
): Record<string, N | number> {
  const height = read(MOVEMENT_FIELDS.find(({ key }) => key === 'jumpHeight')!, 198);
  const settings = MOVEMENT_FIELDS.map((field) => [
    field.payload,
    read(field, JUMP_GOALS.includes(field.key) ? height : Number(field.text)),
  ]);
  return {
    ...Object.fromEntries(settings),
    movement_jump_velocity: height,
    movement_jump_count: 2,
    movement_jump_off_z_factor: 0.5,
  };
}
