import type { Payload } from '../../bridges/game_contract';
import { MOVEMENT_FIELDS, MOVEMENT_FLAGS, movementSettings } from '../../shared/game/movement';
import { textOf } from '../../shared/text';

/** The movement settings as they are typed and saved, by the names of their fields. */
export type MovementPreset = Record<string, string | boolean>;

/** A saved preset as its fields show it; what it lacks comes from the usual settings. */
export function completePreset(saved: Record<string, unknown>): MovementPreset {
  const texts = MOVEMENT_FIELDS.map(({ key, text }) => [key, textOf(saved[key] ?? text)]);
  const flags = Object.keys(MOVEMENT_FLAGS).map((key) => [key, Boolean(saved[key])]);
  return Object.fromEntries([...texts, ...flags]);
}

/** All movement settings for the game. */
export function movementPayload(preset: MovementPreset, target: string): Payload {
  const flags = Object.entries(MOVEMENT_FLAGS).map(([key, name]) => [name, preset[key] === true]);
  return {
    ...movementSettings<number | null>(({ key, max }, fallback) =>
      typedNumber(max >= 1000 ? withoutGrouping(preset[key]) : preset[key], fallback),
    ),
    ...Object.fromEntries(flags),
    target_player: target,
    infinite_jump_target: target,
  };
}

/** The speed of time alone. */
export const timePayload = ({ timeDilation }: MovementPreset): Payload => ({
  movement_time_dilation: typedNumber(timeDilation, 1),
});

/** Where values run into the thousands, "1,200" and "1.200" mean 1200. */
const withoutGrouping = (typed: unknown) =>
  textOf(typed).replace(/^([1-9]\d{0,2})[,.'’\s](\d{3})(?!\d)/, '$1$2');

/**
 * A typed number; nothing for a text that is none, so that the game keeps to its own.
 * Many phones offer only a comma for decimals.
 */
function typedNumber<N>(typed: unknown, empty: N): N | number | null {
  const text = textOf(typed).replace(',', '.');
  const number = Number(text);
  if (text === '') return empty;
  return Number.isFinite(number) ? number : null;
}
