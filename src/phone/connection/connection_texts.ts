import type { PhoneState } from '../state';
import { hasSavedPairing, type MobileConnection, portOf } from './record';

type Link = Pick<
  PhoneState,
  'connection' | 'online' | 'bridgeOnline' | 'remoteCommandsSupported' | 'players'
>;

/** Why no command can run although the PC answers. */
export const GAME_AWAY = 'The game is not running, or still loading.';

/** What the page says about the connection, by element id. */
export function connectionTexts(link: Link) {
  const { connection, online, bridgeOnline } = link;
  const saved = hasSavedPairing(connection);
  return {
    connectionBadge: online ? 'ONLINE' : saved ? 'SAVED' : 'OFFLINE',
    pcSummary: connection.name || connection.address || 'Not paired',
    desktopStatus: connection.remote
      ? 'Required for remote controls'
      : online && connection.viaGateway
        ? 'Desktop gateway'
        : 'Optional',
    bridgeStatus: bridgeOnline ? 'Online' : online ? 'Waiting for game' : 'Offline',
    linkNotice: linkNotice(link, saved),
    homeStatusTitle: homeTitle(link, saved),
    homeStatusText: homeText(link),
  };
}

/** What keeps a paired phone from the game, short enough for the strip above every screen. */
function linkNotice({ connection, online, bridgeOnline }: Link, saved: boolean): string {
  if (online) return bridgeOnline ? '' : GAME_AWAY;
  // The relay is tried again by itself, also for a game that is off.
  if (connection.remote) return 'No remote link to the game.';
  return saved ? 'No connection. Tap Connect on Home.' : '';
}

function homeTitle({ connection, online, bridgeOnline }: Link, saved: boolean): string {
  if (!online) return saved ? 'Saved — tap Connect' : 'Game not paired';
  if (bridgeOnline) return 'Connected to game';
  return connection.viaGateway
    ? 'Gateway online — start Borderlands 4'
    : 'Game reachable — waiting for live status';
}

function homeText({ connection, online, bridgeOnline, remoteCommandsSupported }: Link): string {
  // Nothing is ready, and what the desktop app can do is unknown, while it does not answer.
  if (connection.remote && online) {
    return remoteCommandsSupported
      ? 'Remote controls are ready. You can use other commands while AFK runs. Keep the desktop app and Borderlands 4 running.'
      : 'This desktop supports remote AFK only. Update the desktop app to use other phone commands remotely.';
  }
  if (!online)
    return 'Offline tools stay usable. Scan the in-game Pair QR (qelt_mobile_pair) or the desktop Mobile Gateway QR.';
  return bridgeOnline
    ? 'Live actions are enabled. The desktop app is optional.'
    : 'Reachable on this Wi‑Fi. Launch Borderlands 4 with the QELT SDK mod for live game actions.';
}

/** A PC's address and port as people read them. */
export const placeOf = (connection: MobileConnection) => `${connection.address}:${portOf(connection)}`;

/** What a connect has reached, and what is left to do. */
export function reachedText({ connection, bridgeOnline, players, remoteCommandsSupported }: Link): string {
  if (connection.remote) {
    if (!bridgeOnline) return GAME_AWAY;
    return remoteCommandsSupported
      ? 'Remote controls connected. Other commands stay available while AFK runs.'
      : 'Remote AFK connected. Update the desktop app for other remote commands.';
  }
  const place = placeOf(connection);
  const app = connection.standInPort ? 'Windows tools need the desktop app.' : 'Desktop app optional.';
  if (bridgeOnline) return `Connected to game at ${place} (${players.length} player(s)). ${app}`;
  return connection.viaGateway
    ? `Desktop gateway reachable at ${place}. Start Borderlands 4 with QELT for live actions.`
    : `Game port reachable at ${place}. Waiting for live status.`;
}
