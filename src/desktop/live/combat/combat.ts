/*
 * Reads the combat fields into one payload and sends it with whichever of three actions was
 * pressed. The fields are read at each press, so nothing is cached between presses, and all three
 * actions report to the same line and output.
 */
import { type ActionId, type Payload, TIME_LIMITS } from '../../../bridges/game_contract';
import { all, byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { getFloat, getValue } from '../../shell/form';
import { runPanelAction } from '../panel_action';

/** The combat settings on the screen, as the game takes them. */
function combatPayload(): Payload {
  return {
    damage_dealt: getFloat('combatDamageDealt', 0.1, 1_000_000, 1),
    damage_taken: getFloat('combatDamageTaken', 0, 1_000_000, 1),
    ammo_regen: getFloat('combatAmmoRegen', 0, 1000, 0),
    repair_kit_max: getFloat('combatRepairMax', 0, 99, 3),
    repair_kit_cooldown: getFloat('combatRepairCooldown', 0, 600, 20),
    scope: getValue('combatScope') || 'local',
    sticky: false,
  };
}

/**
 * Goes back to the values given in the markup. A field needs both the id prefix and the spinbutton
 * role to be included.
 */
function showUsualSettings(): void {
  for (const field of all<HTMLInputElement>('[id^="combat"][role="spinbutton"]'))
    field.value = field.defaultValue;
}

const BUTTONS: Readonly<Record<string, ActionId>> = {
  combatApplyBtn: 'combat_tuning_apply',
  combatReapplyBtn: 'combat_tuning_reapply',
  combatResetBtn: 'combat_tuning_reset',
};

/** Binds the settings for damage, ammo and repair kits. */
export function wireCombat(): void {
  const results = { line: byId('combatStatus'), output: byId('combatOutput'), timeoutMs: TIME_LIMITS.toggle };
  for (const [id, action] of Object.entries(BUTTONS))
    onPress(byId(id), () => {
      // This has to run before combatPayload() reads the fields, or the reset would send the old
      // numbers.
      if (action === 'combat_tuning_reset') showUsualSettings();
      return runPanelAction(action, combatPayload(), results);
    });
}
