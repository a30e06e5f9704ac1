// The highest item level is a limit of its own, beside the level codec.

export const PRESET_CHARACTER_MAX_LEVEL = 70;
export const SPECIALIZATION_TOKENS = 700;
/** One above the largest pool of specialization tokens. */
export const PRESET_SPECIALIZATION_MAX_LEVEL = 701;
export const PRESET_UVHM_MAX_LEVEL = 7;
export const PRESET_MAYHEM_MAX_LEVEL = 20;
