import type { FarmingFeature, GameStatus, PastCommand } from '../../bridges/game_contract';
import type { QuickMenuSnapshot } from '../../shared/game/quick_menu';
import { fieldsOf } from '../../shared/loose_data';
import { textOf } from '../../shared/text';
import { FARMING_LAB_FEATURES } from '../live/farming/farming_features';

/** Commands that the desktop tools call otherwise than the game does. */
const OWN_LABELS: Readonly<Record<string, string>> = {
  devperk_5: 'Game Ammo Toggle (state unverified)',
  devperk_6: 'Game Demigod Toggle (state unverified)',
  farming_all_off: 'Turn Off All Gameplay Toggles',
};

function ownLabel(action: string): string | undefined {
  const [, key, setting] = /^farming_(.+)_(on|off)$/.exec(action) ?? [];
  const label = FARMING_LAB_FEATURES[key as FarmingFeature]?.label;
  return label ? `${label} ${setting === 'on' ? 'On' : 'Off'}` : OWN_LABELS[action];
}

/** The game's menu with the labels that the page's own buttons have. */
export function normalizeQuickMenuLabels(snapshot: QuickMenuSnapshot): QuickMenuSnapshot {
  if (!snapshot.catalog) return snapshot;
  const entries = Object.entries(snapshot.catalog).map(([action, entry]) => [
    action,
    { ...entry, basic: ownLabel(action) ?? entry?.basic },
  ]);
  return { ...snapshot, catalog: Object.fromEntries(entries) };
}

const VALUES_SHOWN = 4;
const LONGEST_VALUE = 28;

/** A command in one line, with the first of its values. */
export function formatQuickMenuCommandLine(command: PastCommand): string {
  const name = `${command.label || command.action} (${command.action})`;
  const values = Object.entries(fieldsOf(command.payload));
  const shown = values
    .slice(0, VALUES_SHOWN)
    .map(([key, value]) => `${key}=${String(value).slice(0, LONGEST_VALUE)}`);
  if (values.length > VALUES_SHOWN) shown.push('…');
  return shown.length ? `${name} | ${shown.join(', ')}` : name;
}

/** Says whether repeated drops are tied to one player, and to whom. */
export function lockLine(lock: GameStatus['drop_player_lock']): string {
  if (lock?.enabled !== true) return 'Lock Player: off';
  const who = textOf(lock.name) || (typeof lock.index === 'number' ? `P${lock.index + 1}` : '');
  return who ? `Lock Player: ON → ${who}` : 'Lock Player: ON';
}
