/*
 * Turns the facts in a VersionInfo into at most one notice, with its text and the buttons it
 * offers. The app is asked about first, then the package, then the game mod, and the first that
 * answers hides the rest until it is settled. Nothing is stored here, so the same facts give the
 * same notice. The small readers for updater state, latest versions and percentage also serve the
 * status lines, which keeps both in agreement.
 */
import type { UpdateState, VersionInfo } from '../../../bridges/desktop_contract';
import { sdkModNeedsAttention } from '../../shell/versions';

const RESTART_NOTE =
  'If the SDK mod is updated, close and restart Borderlands 4 before testing live actions.';

/** What the user should hear about updates, and what can be done about it besides opening the Updates tab. */
export interface UpdateNotice {
  kind: 'downloaded' | 'progress' | 'app' | 'package' | 'sdk';
  title: string;
  message: string;
  showDownload?: boolean;
  showInstall?: boolean;
  showInstaller?: boolean;
}

/** The state of the installer's own updater. */
export const updaterOf = (info: VersionInfo): UpdateState => info.updateState ?? info.updater ?? {};

/** Whether a newer desktop app is out. */
export const appIsOutdated = (info: VersionInfo) =>
  Boolean(info.desktopUpdateAvailable || info.electronUpdateAvailable);

/** The newest published versions; empty until they were asked for. */
export function latestOf(info: VersionInfo): { app: string; pack: string } {
  // One manifest is taken whole; fields missing from remote are not filled from remoteManifest.
  // With only package_version "3" known, both app and pack become "3".
  const { desktop_version, app_version, package_version = '' } = info.remote ?? info.remoteManifest ?? {};
  return { app: desktop_version || app_version || package_version, pack: package_version };
}

/** How far a download is, as "42.3%"; empty when that is unknown. */
export function percentOf({ progress }: UpdateState): string {
  // The check also turns away NaN and infinity, while a download at 0 still shows as "0.0%".
  return Number.isFinite(progress?.percent) ? `${progress?.percent?.toFixed(1)}%` : '';
}

/** The most pressing notice, if any. */
export function updateNoticeInfo(info: VersionInfo): UpdateNotice | undefined {
  return appNotice(info) ?? packageNotice(info) ?? modNotice(info);
}

function appNotice(info: VersionInfo): UpdateNotice | undefined {
  // The updater's status comes before the version flags, because a download that runs or has
  // finished needs no offer to download. A status such as "error" falls through, so an outdated
  // app still leads to the installer link.
  const updater = updaterOf(info);
  if (updater.status === 'downloaded')
    return {
      kind: 'downloaded',
      title: 'Desktop App Update Ready',
      message: `The desktop app update has downloaded. Restart the desktop app to install it. ${RESTART_NOTE}`,
      showInstall: true,
    };
  if (updater.status === 'progress')
    return {
      kind: 'progress',
      title: 'Downloading Desktop App Update',
      message: `The desktop app update is downloading. ${percentOf(updater)}`.trim(),
    };
  // The updater can fetch the update itself only when it reports "available"; a version flag alone
  // offers just the installer.
  const showDownload = updater.status === 'available';
  if (!showDownload && !appIsOutdated(info)) return undefined;
  const [local, remote] = [info.appVersion || 'current', latestOf(info).app || 'latest'];
  const news = `A newer desktop app is available: ${local} → ${remote}.`;
  const advice = showDownload
    ? `Download it here, then restart and install when it is ready. ${RESTART_NOTE}`
    : 'Open the installer download to update.';
  return {
    kind: 'app',
    title: 'Desktop App Update Available',
    message: `${news} ${advice}`,
    showDownload,
    showInstaller: true,
  };
}

function packageNotice(info: VersionInfo): UpdateNotice | undefined {
  if (!info.packageUpdateAvailable && !info.updateAvailable) return undefined;
  const local = info.packageVersion || info.localManifest?.package_version || 'current';
  const remote = latestOf(info).pack || 'latest';
  const news =
    info.packageBuildChanged && local === remote
      ? `A newer rebuild of Varnokit ${local} is available.`
      : `A newer Varnokit package is available: ${local} → ${remote}.`;
  return {
    kind: 'package',
    title: 'Varnokit Update Available',
    message: `${news} Update the Desktop App and Game SDK Mod together. ${RESTART_NOTE}`,
    showInstaller: true,
  };
}

function modNotice(info: VersionInfo): UpdateNotice | undefined {
  // Only an explicit false counts as broken; an integration that was not reported raises no
  // notice. When both are in trouble, the integration's message is shown instead of the mod
  // file's.
  const shiftBroken = info.shiftIntegration?.ok === false;
  if (!shiftBroken && !sdkModNeedsAttention(info)) return undefined;
  const problem = shiftBroken
    ? (info.shiftIntegration?.message ?? '')
    : info.installedSdkmod?.message || 'Installed SDK mod does not match this app build.';
  return {
    kind: 'sdk',
    title: shiftBroken ? 'SHiFT Integration Needs Attention' : 'SDK Mod Needs Attention',
    message: `${problem} Open Updates to repair the complete game integration. Restart Borderlands 4 after changing game files.`,
  };
}
