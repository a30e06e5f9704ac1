import { all, byId } from '../../shared/dom/elements';
import { readField } from '../../shared/dom/number_fields';
import { onPress } from '../../shared/dom/press';
import { setLine } from '../../shared/dom/status_text';
import { readStored, writeStored } from '../../shared/platform/storage';
import { clamp, leadingInt } from '../../shared/text';
import { currentTarget } from '../connection/targets';
import { logActivity } from '../frame/activity';
import { addCommands, isQuickControl } from './commands';
import { completePreset, type MovementPreset, movementPayload } from './movement_model';
import { showResult } from './result_line';

const KEY = 'qelt.mobile.movement.v1';

const fields = () => all<HTMLInputElement>('[data-movement]');

/** What the field of a setting shows. Throws when it holds no number. */
function shown(key: string): string | boolean {
  const field = fields().find(({ dataset }) => dataset.movement === key);
  // The game would get the usual value in its place.
  if (!field) throw new Error(`The movement setting "${key}" has no field.`);
  return field.type === 'checkbox' ? field.checked : readField(field);
}

/** All settings as the fields show them, saved or not. */
const shownPreset = (): MovementPreset =>
  Object.fromEntries(Object.keys(completePreset({})).map((key) => [key, shown(key)]));

/** Binds the movement settings and the payloads of the movement commands. */
export function wireMovement(): void {
  onPress(byId('saveMovement'), saveMovement);
  addCommands(['movement_apply_all'], { payload: () => movementPayload(shownPreset(), currentTarget()) });
  addCommands(['movement_set_time'], {
    payload: () => ({ movement_time_dilation: Number(shown('timeDilation') || 1) }),
  });
  addCommands(['movement_teleport_to_slot'], {
    payload: (_action, control) => ({
      slot: isQuickControl(control) ? 0 : clamp(leadingInt(control.dataset.slot), 0, 3),
      target_player: currentTarget(),
    }),
  });
  addCommands(
    [
      'movement_infinite_jump_selected_on',
      'movement_infinite_jump_selected_off',
      'movement_infinite_jump_toggle_selected',
    ],
    {
      payload: () => ({ target_player: currentTarget(), infinite_jump_target: currentTarget() }),
    },
  );
}

/** Shows the preset that was saved on this phone. */
export function loadMovement(): void {
  const preset = completePreset(readStored(KEY, {}));
  for (const field of fields()) {
    const value = preset[field.dataset.movement ?? ''];
    if (typeof value === 'boolean') field.checked = value;
    else field.value = value ?? '';
  }
}

function saveMovement(): void {
  if (writeStored(KEY, shownPreset())) {
    tell('Preset saved locally. It will remain available offline.', 'ok');
    logActivity('Saved movement preset locally.');
  } else {
    tell(
      'The preset could not be saved: this phone has no room for it or keeps nothing for this page.',
      'bad',
    );
  }
}

/** The screen's own line lies far below "Save Preset". */
function tell(text: string, kind: 'ok' | 'bad'): void {
  sayMovement(text, kind);
  showResult(text, kind);
}

/** Writes the movement screen's status line. */
export const sayMovement = (text: string, kind?: 'ok' | 'bad') => setLine(byId('movementStatus'), text, kind);
