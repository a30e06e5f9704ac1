import { addressOf } from '../../shared/addresses';
import { showMessage, withdrawMessage } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { type LineKind, setLine, setText } from '../../shared/dom/status_text';
import { readStored, writeStored } from '../../shared/platform/storage';
import { publish } from '../../shared/publish';
import { errorText, textOf } from '../../shared/text';
import { logActivity } from '../frame/activity';
import { appVersionFromNative, hostAssets, openOutside } from '../frame/android_host';
import { whenShown } from '../frame/screens';
import { showResult } from '../live/result_line';
import { after } from '../operations';

const DISMISSED = 'qelt.mobile.updateDismiss.v1';
/** A check that the app never answers must not stand in the way of later ones. A late answer still counts. */
const CHECK_LIMIT_MS = 60_000;

/** What the Android app answers to a check. */
interface CheckResult {
  ok?: boolean;
  offline?: boolean;
  message?: string;
  availableVersion?: string;
  apkVersionedUrl?: string;
  apkUrl?: string;
  updateAvailable?: boolean;
}

/** What the last successful check found. */
let newest = { version: '', apkUrl: '' };
/** The check that waits for the app. One that the user `asked` for also shows a version that was put off. */
let check: { asked: boolean; limit: ReturnType<typeof setTimeout> } | undefined;

const setAboutUpdateStatus = (text: string, kind?: LineKind) =>
  setLine(byId('aboutUpdateStatus'), text, kind);

/** Binds the update banner and the About panel. */
export function wireUpdate(): void {
  const ask = () => requestUpdateCheck({ asked: true });
  publish({ __qeltUpdateCheck: takeCheckResult, __qeltUpdateProgress: showInstallProgress });
  after('connected', () => requestUpdateCheck());
  whenShown('aboutPanel', ask);
  byId('checkForUpdates').addEventListener('click', ask);
  for (const id of ['updateNow', 'aboutInstallUpdate']) onPress(byId(id), startUpdateInstall);
  byId('updateLater').addEventListener('click', putOff);
  byId('officialDownloads').addEventListener('click', () => openOutside(addressOf('phoneDownloads')));
}

/** Shows the installed version and has the Android app look for a newer one; quietly, unless the user asked. */
export function requestUpdateCheck({ asked = false } = {}): void {
  const host = hostAssets();
  syncAboutVersion();
  if (asked)
    setAboutUpdateStatus(
      host.checkForUpdate ? 'Checking for updates…' : 'Update checks need the Android app build.',
    );
  if (!host.checkForUpdate || check) return;
  check = {
    asked,
    limit: setTimeout(() => takeCheckResult({ message: 'Update check timed out.' }), CHECK_LIMIT_MS),
  };
  try {
    host.checkForUpdate();
  } catch (error) {
    endCheck();
    if (asked) setAboutUpdateStatus(errorText(error), 'bad');
  }
}

function syncAboutVersion(): string {
  const version = appVersionFromNative();
  setText(byId('aboutVersion'), version);
  return version;
}

function endCheck(): void {
  clearTimeout(check?.limit);
  check = undefined;
}

function takeCheckResult(result?: CheckResult | null): void {
  const asked = check?.asked ?? false;
  endCheck();
  if (!result?.ok) {
    const failure = textOf(result?.message) || 'Update check failed.';
    setAboutUpdateStatus(
      result?.offline ? 'Update check skipped (offline or unreachable).' : failure,
      'warning',
    );
    return;
  }
  newest = {
    version: textOf(result.availableVersion),
    apkUrl: textOf(result.apkVersionedUrl) || textOf(result.apkUrl),
  };
  renderUpdateUi(Boolean(result.updateAvailable), asked);
  if (result.updateAvailable && asked) logActivity(`Update available: ${newest.version}`);
}

function renderUpdateUi(available: boolean, forceBanner: boolean): void {
  const current = syncAboutVersion();
  const { version } = newest;
  const dismissed = textOf(readStored<{ version?: string }>(DISMISSED, {}).version) === version;
  byId('aboutInstallUpdate').hidden = !available;
  // Whoever looks at a version that was put off keeps it in sight when the app speaks of it again.
  if (!available || !dismissed || forceBanner) byId('updateBanner').hidden = !available;
  setText(byId('updateBannerText'), `Varnokit Mobile ${version} is available (you have ${current}).`);
  if (available) setAboutUpdateStatus(`Update available: ${version} (current ${current}).`);
  else setAboutUpdateStatus(`You are on the latest app (${current}).`, 'ok');
}

function putOff(): void {
  if (newest.version) writeStored(DISMISSED, { version: newest.version, at: new Date().toISOString() });
  byId('updateBanner').hidden = true;
}

/** The button that installs, as messages name it. */
const INSTALL = 'Download & install';

async function startUpdateInstall(): Promise<void> {
  withdrawMessage(INSTALL);
  const host = hostAssets();
  if (!host.downloadAndInstallUpdate) {
    if (newest.apkUrl && host.openExternalUrl) return openOutside(newest.apkUrl);
    return showMessage('In-app install is only available in the Android APK build.', INSTALL);
  }
  tell('Starting download…');
  try {
    host.downloadAndInstallUpdate(newest.apkUrl);
  } catch (error) {
    tell(errorText(error), 'bad');
  }
}

/** The phases of an installation that need the user, and how they look. */
const TROUBLE: Record<string, LineKind> = { error: 'bad', need_permission: 'warning' };

function showInstallProgress(progress?: { phase?: string; message?: string } | null): void {
  const phase = textOf(progress?.phase);
  const message = textOf(progress?.message) || phase || 'Update progress';
  tell(message, TROUBLE[phase]);
  if (TROUBLE[phase]) logActivity(`Update: ${message}`);
  if (phase === 'error') showMessage(message, INSTALL);
}

/** An installation begun on the banner is followed on whichever screen the user is. */
function tell(message: string, kind?: LineKind): void {
  setAboutUpdateStatus(message, kind);
  showResult(message, kind);
}
