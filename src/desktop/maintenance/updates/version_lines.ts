/*
 * Words and colours the status lines for the app, its package, the game mod and the mod loader.
 * The functions only compute: laneLines and loaderLines return lines keyed by element id for a
 * caller to show, while updaterLine and checkLine give the single summary line. The host's own
 * message mostly comes first, and the tables here supply words by status when it sent none. Facts
 * that are missing get a neutral or cautious text, so a partial answer from the host can still be
 * drawn.
 */
import type { ModDetection, UpdateState, VersionInfo } from '../../../bridges/desktop_contract';
import type { LineKind } from '../../../shared/dom/status_text';
import { textOf } from '../../../shared/text';
import { sdkModNeedsAttention } from '../../shell/versions';
import { appIsOutdated, latestOf, percentOf, updaterOf } from './update_notice';

/** A status line's text and colour. */
export type Line = readonly [text: string, kind?: LineKind];

const HASH_SHOWN = 10;
/**
 * A status not listed here, such as "idle", leaves the installer line without a colour.
 */
const UPDATER_KINDS: Record<string, LineKind> = {
  available: 'warning',
  progress: 'warning',
  error: 'bad',
  downloaded: 'ok',
  none: 'ok',
};

/** A version as it is shown. */
export const versionValue = (value: unknown) => textOf(value) || 'unavailable';

/** What is said of the mod's file, of the mod that runs and of the updater when the host has no words for it. */
const FILE_TEXTS: Record<string, string> = {
  current: 'Installed file: the same as in this app.',
  different: 'Installed file: another version than in this app.',
  missing: 'Installed file: none in this folder.',
};
/**
 * Only these two statuses have words here. Any other without a host message ends as "not verified"
 * in runningText.
 */
const RUNNING_TEXTS: Record<string, string> = {
  current: 'The running game has this app’s mod.',
  not_running: 'The game is not running.',
};
const UPDATER_TEXTS: Record<string, string> = {
  available: 'A newer desktop app is out.',
  progress: 'The desktop app update is downloading.',
  downloaded: 'The desktop app update has downloaded.',
  error: 'The updater reports an error.',
  none: 'The desktop app is up to date.',
};

/**
 * Drops empty, false and undefined parts, so callers can write `condition && text` without leaving
 * stray spaces.
 */
const words = (...texts: (string | false | undefined)[]) => texts.filter(Boolean).join(' ');
const manifestOf = (info: VersionInfo) => info.localManifest ?? info.local ?? {};
/**
 * A game that is not running counts as fine, since no outdated mod can be loaded in it. A missing
 * status does not.
 */
const runningModIsFine = ({ loadedSdk }: VersionInfo) =>
  ['current', 'not_running'].includes(loadedSdk?.status ?? '');

/** The version lines of the app's lane and the game mod's, by element id. */
export function laneLines(info: VersionInfo): Record<string, Line> {
  const { app, pack } = latestOf(info);
  const { status = 'idle', message, error } = updaterOf(info);
  const said = message || UPDATER_TEXTS[status] || 'Installer updater has not checked yet.';
  // The error detail is added only for the "error" status, so one left over beside another status
  // stays hidden.
  const news = words(said, status === 'error' && error);
  // A package update colours the latest-app line too, because that line also names the package.
  const newer = appIsOutdated(info) || info.packageUpdateAvailable || info.updateAvailable;
  const localPackage = versionValue(info.packageVersion || manifestOf(info).package_version);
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
    bundledSdkStatus: bundledLine(info),
    installedSdkStatus: installedLine(info),
    installedSdkPath: path ? [`Path: ${path}`] : ['Path: not detected yet.', 'warning'],
  };
}

function bundledLine({ bundledSdkmod: bundled }: VersionInfo): Line {
  if (!bundled) return ['Bundled file: not checked.'];
  // An empty hash is passed over like a missing one: sha256 first, then sha, then "no hash".
  const hash = (bundled.sha256 || bundled.sha)?.slice(0, HASH_SHOWN) || 'no hash';
  return bundled.available
    ? [`Bundled file: ready (${hash})`, 'ok']
    : ['Bundled file: missing from this app build.', 'bad'];
}

function runningText({ loadedSdk: running }: VersionInfo): string {
  if (!running) return 'Loaded game SDK has not been checked.';
  return running.message || RUNNING_TEXTS[running.status ?? ''] || 'Running game SDK is not verified.';
}

function installedLine(info: VersionInfo): Line {
  const { installedSdkmod: installed, loadedSdk, shiftIntegration: shift } = info;
  const { pak, runtime } = info.desktopPriority ?? {};
  // Several problems can stand side by side in this one line, file first, then the running game,
  // integration and conflicts. The runtime message is added only while the target is reported as
  // running.
  const text = words(
    installed?.message || FILE_TEXTS[installed?.status ?? ''] || 'Installed file: not detected yet.',
    runningText(info),
    shift?.message,
    ...(shift?.conflicts ?? []),
    pak?.ok === false && pak.message,
    info.sdkTarget?.running && runtime?.ok === false && runtime.message,
  );
  // An integration or pak that was not reported is no trouble, and neither is a running mod that
  // was never checked. Once loadedSdk is there, its status must be one that runningModIsFine
  // accepts.
  const troubled = shift?.ok === false || pak?.ok === false || (loadedSdk && !runningModIsFine(info));
  // A file without the status "current" still passes if it is available and sdkModNeedsAttention
  // has no objection. With no facts about the file at all, the line stays a warning.
  const fileIsFine = installed?.status === 'current' || (!sdkModNeedsAttention(info) && installed?.available);
  return [text, !troubled && fileIsFine ? 'ok' : 'warning'];
}

/** What the updater has to say above the lanes; nothing while it is idle. */
export function updaterLine(updater: UpdateState): Line | undefined {
  const message = updater.message || UPDATER_TEXTS[updater.status ?? ''];
  const percent = percentOf(updater);
  // All four entries are built on each call, but only the one for the status is returned. Each of
  // these statuses has a default text above, so the chosen line has words even without a host
  // message.
  const lines: Record<string, Line> = {
    available: [`${message} Click Download Desktop App Update when ready.`, 'warning'],
    downloaded: [`${message} Click Restart and Install when ready.`, 'ok'],
    error: [words(message, updater.error), 'bad'],
    progress: [words(message, percent && `(${percent})`), 'warning'],
  };
  // "none" has no entry either, so checkLine goes on to compare versions instead of stopping at
  // the updater.
  return lines[updater.status ?? 'idle'];
}

/** The outcome of a check that worked. */
export function checkLine(info: VersionInfo): Line {
  // The order sets the priority: updater news, then a newer app, then a newer package, and the
  // state of the game mod last.
  const fromUpdater = updaterLine(updaterOf(info));
  if (fromUpdater) return fromUpdater;
  const app = info.appVersion || 'unknown';
  if (appIsOutdated(info))
    return [`Desktop app update available: ${app} -> ${latestOf(info).app || 'unknown'}`, 'warning'];
  if (info.packageUpdateAvailable) {
    const [local, remote] = [info.local?.package_version || 'unknown', latestOf(info).pack || 'unknown'];
    return info.packageBuildChanged && local === remote
      ? [`Desktop package rebuild available for ${local}`, 'warning']
      : [`SDK/resources update available: ${local} -> ${remote}`, 'warning'];
  }
  const current = `Desktop app is current: ${app}.`;
  const { matchesBundled, status } = info.installedSdkmod ?? {};
  // matchesBundled decides whenever it is given, so false outweighs a status of "current". The
  // status is used only when matchesBundled is null or undefined, and with no mod facts at all the
  // result is a warning.
  if (!(matchesBundled ?? status === 'current'))
    return [`${current} Selected game SDK still needs updating or checking.`, 'warning'];
  // Even a matching file gives a warning if the running game reports "different" or nothing, since
  // a replaced file does not show what the game has loaded.
  return runningModIsFine(info)
    ? [words(current, info.loadedSdk?.message), 'ok']
    : [words(current, info.loadedSdk?.message || 'Running game SDK is not verified.'), 'warning'];
}

/** Whether the game has the mod loader. */
export const hasLoader = (found: ModDetection) =>
  Boolean(found.hasRez2 || found.sdkPresent || found.rez2?.ok);

/** Whether the host looked for the mod loader at all. */
export const toldOfLoader = ({ rez2, requiredMods, hasRez2, rez2Present, sdkPresent }: ModDetection) =>
  [rez2, requiredMods, hasRez2, rez2Present, sdkPresent].some((fact) => fact !== undefined);

/** The two lines about the mod loader, by element id. */
export function loaderLines(found: ModDetection): Record<string, Line> {
  const { rez2, rez2Present, requiredMods } = found;
  // Used only when hasLoader finds nothing and the host sent no message. It tells a partial
  // install from none at all.
  const absent =
    rez2Present || rez2?.present
      ? 'Partial rez2 install detected.'
      : 'rez2-mod-manager v0.3 not found. Use Install SDK Manager.';
  // A mod that is installed but switched off reads "name: installed/disabled". An absent or empty
  // list falls back to the "not checked yet" text.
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
