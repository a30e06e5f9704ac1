import {
  type AfkLobbyStatus,
  type AfkVisit,
  lacksDeliverySize,
  type StartCheck,
} from '../../shared/game/afk_lobby';

const LONGEST_KICK_DELAY = 1440;

const isKickDelay = (minutes: unknown) =>
  typeof minutes === 'number' && Number.isInteger(minutes) && minutes >= 0 && minutes <= LONGEST_KICK_DELAY;

/** What keeps a lobby from starting, in the order in which the user is told. */
export const START_CHECKS: readonly StartCheck[] = [
  [
    (config) => config.auto_kick && !isKickDelay(config.kick_delay_minutes),
    'Auto-kick delay must be a whole number from 0 to 1440 minutes.',
  ],
  [
    (config, lobby) => config.auto_kick && config.kick_delay_minutes && !lobby.kick_delay_supported,
    'Update the PC SDK before using an auto-kick delay.',
  ],
  [
    (config, lobby) => config.cleanup_rewards && !lobby.cleanup_rewards_supported,
    'Update the PC SDK before using reward cleanup.',
  ],
  [
    (config, lobby) => config.loot && !(lobby.guaranteed_loot_supported && lobby.bulk_loot_password_required),
    'Update the PC SDK mod before starting loot delivery from this phone.',
  ],
  [lacksDeliverySize, 'Update the PC SDK mod before changing random delivery size.'],
];

/** Whether friend requests are accepted. */
export function shiftText({ shift_connected, shift_running }: AfkLobbyStatus): string {
  if (!shift_connected) return 'SHiFT not connected';
  return shift_running ? 'SHiFT connected · accepter running' : 'SHiFT connected · accepter stopped';
}

/** Who waits to be served. */
export function queueText({ queued }: AfkLobbyStatus): string {
  return queued?.length ? `Waiting: ${queued.join(', ')}` : 'No guests waiting';
}

/** What earlier guests got, a paragraph each. */
export function historyText({ history }: AfkLobbyStatus): string {
  return (history ?? []).map(visitText).join('\n\n');
}

function visitText({ name, message = '', results }: AfkVisit): string {
  const steps = (results ?? []).map(
    (result) => `${result.step}: ${result.ok ? 'OK' : 'FAILED'} · ${result.message ?? ''}`,
  );
  return [`${name}: ${message}`, ...steps].join('\n');
}
