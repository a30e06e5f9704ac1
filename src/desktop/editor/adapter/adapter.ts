import { byId } from '../../../shared/dom/elements';
import { publish } from '../../../shared/publish';
import { switchTab } from '../shell/tabs';
import { startCardFeed } from './card_feed';
import { installPanel } from './delivery/delivery_panel';

/** The second switch wins over whatever the editor's own start still does. */
const SWITCH_DELAYS_MS = [0, 250];

/** In a smaller window or frame (px) the page's notes wait until they are asked for. */
const ROOM_FOR_NOTES = 700;

/**
 * Fits the editor to where it runs. In shell mode its host has the header and chooses the tab;
 * anywhere else the editor keeps both and gets the delivery panel.
 */
export function startAdapter(): void {
  publish({ QELT_DORV_EDITOR_ADAPTER_VERSION: 'deliver-7-copies' });
  if (window.parent !== window) startCardFeed();
  byId<HTMLDetailsElement>('headerNotes').open = Math.min(innerWidth, innerHeight) >= ROOM_FOR_NOTES;
  if (isEmbeddedShellMode()) enterShellMode();
  else installPanel();
}

const isEmbeddedShellMode = () => new URLSearchParams(location.search).get('qeltShell') === '1';

function enterShellMode(): void {
  document.body.classList.add('qelt-shell-embedded');
  queueHashTabSwitch();
  window.addEventListener('hashchange', queueHashTabSwitch);
}

function queueHashTabSwitch(): void {
  for (const wait of SWITCH_DELAYS_MS) setTimeout(switchToHashTab, wait);
}

function switchToHashTab(): void {
  const tabId = decoded(location.hash.slice(1));
  if (tabId) switchTab(tabId);
}

function decoded(fragment: string): string {
  try {
    return decodeURIComponent(fragment);
  } catch {
    return fragment;
  }
}
