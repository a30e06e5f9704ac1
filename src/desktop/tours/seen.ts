import { callHost } from '../../bridges/desktop_contract';
import { isUnknown } from '../../shared/outcome';
import { readStoredText, writeStoredText } from '../../shared/platform/storage';
import { state } from '../state';

/** Each holds the version for which the user wants no automatic tour. */
const SEEN_KEYS = ['qelt.lastSeenVersion', 'qelt.tutorial.mainSeen'];

function currentAppVersionString(): string {
  const { appVersion, packageVersion } = state.versionInfo ?? {};
  return (appVersion || packageVersion || '').trim() || '0.0.0';
}

/** Notes in the page's own storage whether the automatic tour is off for this version. */
export function markMainTutorialSeen(seen: boolean): void {
  for (const key of SEEN_KEYS) writeStoredText(key, seen ? currentAppVersionString() : null);
}

/** Whether the user has turned the automatic tour off for this version, as far as the page knows. */
export const isOptedOut = () =>
  SEEN_KEYS.every((key) => readStoredText(key)?.trim() === currentAppVersionString());

/** The same with the PC's record, which holds over the page's. */
export async function loadOptOut(): Promise<boolean> {
  const version = currentAppVersionString();
  const reply = await callHost('loadWalkthroughSettings');
  if (reply.ok && reply.data) {
    const { dontShowAgain, appVersion } = reply.data;
    if (!dontShowAgain) markMainTutorialSeen(false);
    else if (!appVersion || appVersion === version) markMainTutorialSeen(true);
  }
  return isOptedOut();
}

/** Keeps the main tour away until the next update, or lets it come at every start. */
export async function saveOptOut(dontShowAgain: boolean): Promise<void> {
  markMainTutorialSeen(dontShowAgain);
  // A record without a version would hold for none, and take the place of one that does.
  if (!state.versionInfo) return;
  const settings = { dismissed: true, appVersion: currentAppVersionString(), dontShowAgain };
  const reply = await callHost('saveWalkthroughSettings', settings);
  if (isUnknown(reply)) console.warn('[QELT] tour settings perhaps not saved:', reply.reason);
  else if (!reply.ok && reply.failure !== 'missing')
    console.warn('[QELT] tour settings not saved:', reply.message);
}
