import { byId } from '../../../shared/dom/elements';
import { readField } from '../../../shared/dom/number_fields';
import { MOVEMENT_FIELDS, MOVEMENT_FLAGS } from '../../../shared/game/movement';
import { setTextValue } from '../../shell/form';
import { type MovementForm, movementPreset } from './movement_model';

/** The field of "walkSpeed" is `movementWalkSpeed`. */
const fieldOf = (key: string) => byId<HTMLInputElement>(`movement${key[0]!.toUpperCase()}${key.slice(1)}`);

/** The fields of a saved preset. */
export const movementFields = () =>
  [...MOVEMENT_FIELDS.map(({ key }) => key), ...Object.keys(MOVEMENT_FLAGS), 'scope'].map(fieldOf);

/** What stands in the movement fields. */
export function readMovementForm(): MovementForm {
  return Object.fromEntries([
    ...MOVEMENT_FIELDS.map(({ key }) => [key, readField(fieldOf(key))]),
    ...Object.keys(MOVEMENT_FLAGS).map((key) => [key, fieldOf(key).checked]),
    ['scope', fieldOf('scope').value],
  ]);
}

/** Shows the time as it runs without any tuning. */
export const showUsualTime = () => setTextValue(fieldOf('timeDilation'), movementPreset({}).timeDilation);

/** Fills the movement fields; those that the preset lacks get their usual values. */
export function applyMovementPresetToControls(preset: MovementForm): void {
  const values = movementPreset(preset);
  for (const { key } of MOVEMENT_FIELDS) setTextValue(fieldOf(key), values[key]);
  for (const key of Object.keys(MOVEMENT_FLAGS)) fieldOf(key).checked = values[key] === true;
  if (!values.scope) return;
  fieldOf('scope').value = String(values.scope);
  // The other lists that show this choice follow, once whoever fills the form is done with it.
  queueMicrotask(() => window.dispatchEvent(new Event('qelt-targets-changed')));
}
