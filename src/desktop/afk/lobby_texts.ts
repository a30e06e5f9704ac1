import type { AfkGuest, AfkLobbyStatus, AfkVisit } from '../../shared/game/afk_lobby';

const joined = (separator: string, ...parts: unknown[]) => parts.filter(Boolean).join(separator);

/** Whether friend requests are accepted. */
export function shiftText({
  shift_background: view,
  shift_connected,
  shift_running,
}: AfkLobbyStatus): string {
  if (view?.state === 'suspended_menu') return 'SHiFT auto-accepter paused while a game menu is open';
  if (view?.state === 'resuming') return 'SHiFT auto-accepter resuming';
  if (shift_connected) return `SHiFT menu connected · Auto-accepter ${shift_running ? 'running' : 'stopped'}`;
  if (!view?.available)
    return 'SHiFT menu not connected. Open the SHiFT menu after installing the bundled game files.';
  return joined(
    ' · ',
    'SHiFT companion available',
    view.state === 'active' && 'Background active',
    'AFK lobby link waiting',
  );
}

/** What the small SHiFT view does that stays open while the host plays. */
export function backgroundText({ shift_background: view }: AfkLobbyStatus): string {
  const { state, available, command_error, command_pending, reason } = view ?? {};
  return joined(
    ' · ',
    `SHiFT background: ${state === 'suspended_menu' ? 'paused for game menu' : state || 'unavailable'}`,
    command_error || (command_pending && `Waiting for SHiFT to confirm ${command_pending}`) || reason,
    available &&
      (state === 'idle' || state === 'foreground') &&
      'Close the pause menu, then press F10 to open SHiFT for background play',
  );
}

/** How the lobby takes its guests. */
export function modeText({ enabled, config }: AfkLobbyStatus): string {
  if (!enabled) return 'AFK stopped';
  return config?.concurrent_guests
    ? 'Concurrent AFK · each guest has independent pacing'
    : 'Sequential AFK · one guest at a time';
}

/** How long the trial of serving several guests at once goes on; empty without one. */
export function pilotText({ concurrency_pilot: pilot }: AfkLobbyStatus): string {
  if (!pilot) return '';
  if (pilot.phase === 'draining')
    return 'Concurrent test ending: finishing active guests before returning to sequential mode.';
  return `Concurrent test: ${Math.ceil((pilot.remaining_seconds ?? 0) / 60)} minutes remaining; then returns to sequential mode.`;
}

/** The guests who are being served. */
export function servedGuests({ enabled, active_guests, current }: AfkLobbyStatus): AfkGuest[] {
  return enabled ? (active_guests ?? (current ? [current] : [])) : [];
}

/** How far a guest is. Without items on their way, `total` is 0. */
export function guestProgress({ name, step, delivery }: AfkGuest) {
  const sum = (field: 'total' | 'submitted') =>
    (delivery?.players ?? []).reduce((count, player) => count + (Number(player[field]) || 0), 0);
  const [total, sent] = [sum('total'), sum('submitted')];
  const unverified =
    sent >= total
      ? 'Waiting for settlement / next step. Guest saves are not verified.'
      : 'Guest saves are not verified.';
  return {
    label: joined(
      ' · ',
      `${name}: ${step || 'Preparing'}`,
      total > 0 && `${sent}/${total} item additions submitted`,
    ),
    total,
    sent: Math.min(sent, total),
    detail: delivery?.last_error || unverified,
  };
}

/** Who waits. A guest who pauses between two steps stands in the game's queue too, but is being served. */
export function queueText(lobby: AfkLobbyStatus): string {
  const served = servedGuests(lobby).map(({ name }) => name);
  const waiting = (lobby.queued ?? []).filter((name) => !served.includes(name));
  return waiting.length ? `Waiting: ${waiting.join(', ')}` : 'No guests waiting.';
}

/** What earlier guests got. */
export function historyText({ history }: AfkLobbyStatus): string {
  return history?.map(visitText).join('\n\n') || 'Each join gets one full run. Rejoining gets another run.';
}

function visitText({ name, message, report_path, report_error, results }: AfkVisit): string {
  const steps = (results ?? []).map(({ step, ok, cleanup_skipped, message = '' }) => {
    const verdict = ok ? 'OK' : 'NEEDS REVIEW';
    return `  ${step}: ${cleanup_skipped ? 'SKIPPED' : verdict} — ${message}`;
  });
  return joined(
    '\n',
    `${name}: ${message ?? ''}`,
    report_path && `Saved report: ${report_path}`,
    report_error,
    ...steps,
  );
}
