import type { ModDetection, UpdateState, VersionInfo } from '../../../bridges/desktop_contract';
import type { LineKind } from '../../../shared/dom/status_text';
import { textOf } from '../../../shared/text';
import { sdkModNeedsAttention } from '../../shell/versions';
import { latestOf, percentOf, updaterOf } from './update_notice';

/** A status line's text and colour. */
export type Line = readonly [text: string, kind?: LineKind];

const HASH_SHOWN = 10;
const UPDATER_KINDS: Record<string, LineKind> = {
  available: 'warning',
  progress: 'warning',
  error: 'bad',
  downloaded: 'ok',
  none: 'ok',
};

/** A version as it is shown. */
export const versionValue = (value: unknown) => textOf(value) || 'unavailable';

const words = (...texts: (string | false | undefined)[]) => texts.filter(Boolean).join(' ');
const manifestOf = (info: VersionInfo) => info.localManifest ?? info.local ?? {};
const runningModIsFine = ({ loadedSdk }: VersionInfo) =>
  ['current', 'not_running'].includes(loadedSdk?.status ?? '');

/** The version lines of the app's lane and the game mod's, by element id. */
export function laneLines(info: VersionInfo): Record<string, Line> {
  const { app, pack } = latestOf(info);
  const { status = 'idle', message, error } = updaterOf(info);
  const news = words(message || 'Installer updater has not checked yet.', status === 'error' && error);
  const newer = info.desktopUpdateAvailable || info.packageUpdateAvailable || info.updateAvailable;
  const localPackage = versionValue(info.packageVersion || manifestOf(info).package_version);
  const hash = info.bundledSdkmod?.sha256?.slice(0, HASH_SHOWN) || 'no hash';
  const path = info.installedSdkmod?.path;
  return {
    desktopAppCurrent: [`Current: app ${versionValue(info.appVersion)} | package ${localPackage}`],
    desktopAppLatest: [
      app ? words(`Latest app: ${app}`, pack && `| package ${pack}`) : 'Latest app: not checked yet.',
      newer ? 'warning' : undefined,
    ],
    desktopAppInstaller: [`Installer updater: ${news}`, UPDATER_KINDS[status]],
    bundledSdkVersion: [
      `Bundled version: ${versionValue(info.sdkmodVersion || manifestOf(info).sdkmod_version)}`,
    ],
    bundledSdkStatus: info.bundledSdkmod?.available
      ? [`Bundled file: ready (${hash})`, 'ok']
      : ['Bundled file: missing from this app build.', 'bad'],
    installedSdkStatus: installedLine(info),
    installedSdkPath: path ? [`Path: ${path}`] : ['Path: not detected yet.', 'warning'],
  };
}

function installedLine(info: VersionInfo): Line {
  const { installedSdkmod: installed, loadedSdk, shiftIntegration: shift } = info;
  const { pak, runtime } = info.desktopPriority ?? {};
  const text = words(
    installed?.message || 'Installed file: not detected yet.',
    loadedSdk?.message || 'Loaded game SDK has not been checked.',
    shift?.message,
    ...(shift?.conflicts ?? []),
    pak?.ok === false && pak.message,
    info.sdkTarget?.running && runtime?.ok === false && runtime.message,
  );
  const troubled = shift?.ok === false || pak?.ok === false || (loadedSdk && !runningModIsFine(info));
  const fileIsFine = installed?.status === 'current' || (!sdkModNeedsAttention(info) && installed?.available);
  return [text, !troubled && fileIsFine ? 'ok' : 'warning'];
}

/** What the updater has to say above the lanes; nothing while it is idle. */
export function updaterLine(updater: UpdateState): Line | undefined {
  const message = updater.message || 'No installer update check has run yet.';
  const percent = percentOf(updater);
  const lines: Record<string, Line> = {
    available: [`${message} Click Download Desktop App Update when ready.`, 'warning'],
    downloaded: [`${message} Click Restart and Install when ready.`, 'ok'],
    error: [words(message, updater.error), 'bad'],
    progress: [words(message, percent && `(${percent})`), 'warning'],
  };
  return lines[updater.status ?? 'idle'];
}

/** The outcome of a check that worked. */
export function checkLine(info: VersionInfo): Line {
  const fromUpdater = updaterLine(info.updater ?? {});
  if (fromUpdater) return fromUpdater;
  const app = info.appVersion || 'unknown';
  if (info.desktopUpdateAvailable)
    return [`Desktop app update available: ${app} -> ${latestOf(info).app || 'unknown'}`, 'warning'];
  if (info.packageUpdateAvailable) {
    const [local, remote] = [info.local?.package_version || 'unknown', latestOf(info).pack || 'unknown'];
    return info.packageBuildChanged && local === remote
      ? [`Desktop package rebuild available for ${local}`, 'warning']
      : [`SDK/resources update available: ${local} -> ${remote}`, 'warning'];
  }
  const current = `Desktop app is current: ${app}.`;
  if (info.installedSdkmod?.matchesBundled !== true)
    return [`${current} Selected game SDK still needs updating or checking.`, 'warning'];
  return runningModIsFine(info)
    ? [words(current, info.loadedSdk?.message), 'ok']
    : [words(current, info.loadedSdk?.message || 'Running game SDK is not verified.'), 'warning'];
}

/** Whether the game has the mod loader. */
export const hasLoader = (found: ModDetection) =>
  Boolean(found.hasRez2 || found.sdkPresent || found.rez2?.ok);

/** The two lines about the mod loader, by element id. */
export function loaderLines(found: ModDetection): Record<string, Line> {
  const { rez2, rez2Present, requiredMods } = found;
  const absent =
    rez2Present || rez2?.present
      ? 'Partial rez2 install detected.'
      : 'rez2-mod-manager v0.3 not found. Use Install SDK Manager.';
  const mods = (requiredMods?.mods ?? []).map(
    ({ moduleName, installed, enabled }) =>
      `${moduleName}: ${installed ? 'installed' : 'missing'}/${enabled ? 'enabled' : 'disabled'}`,
  );
  const listed = mods.join(' · ') || 'Required mod enablement not checked yet.';
  return {
    rez2StatusSummary: hasLoader(found)
      ? [rez2?.message || 'rez2-mod-manager v0.3 detected.', 'ok']
      : [rez2?.message || absent, 'warning'],
    rez2StatusDetail: [`display_version=${rez2?.displayVersion || 'unknown'} · ${listed}`],
  };
}
