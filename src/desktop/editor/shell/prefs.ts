import type { EditorPrefs } from '../../../bridges/host_records';
import { storedSteamId, storeSteamId } from '../save/file/platform_id';
import { inQeltFrame, requestParent } from './host_bridge';

/** The remembered account id and files; alone in a browser there is only the id. Nothing when the host fails. */
export async function loadPrefs(): Promise<EditorPrefs | undefined> {
  const local = { steamId: storedSteamId() };
  if (!inQeltFrame()) return local;
  try {
    const prefs = (await requestParent('loadPrefs', {}))?.data ?? {};
    storeSteamId(prefs.steamId ?? '');
    return { ...local, ...prefs };
  } catch (error) {
    console.warn('[QELT] preferences not loaded:', error);
    return undefined;
  }
}

/** Remembers the account id here and with the host. */
export function rememberSteamId(steamId: string): void {
  if (!steamId.trim()) return;
  storeSteamId(steamId);
  if (!inQeltFrame()) return;
  requestParent('savePrefs', { steamId: steamId.trim() }).catch((error) =>
    console.warn('[QELT] account id not remembered:', error),
  );
}
