import { callHost, onHost, wasSilent } from '../../../bridges/desktop_contract';
import { addressOf } from '../../../shared/addresses';
import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { isUnknown, type Unknown, unknownText } from '../../../shared/outcome';
import { textOf } from '../../../shared/text';
import { report } from '../../shell/activity';
import { mayLeave, stay } from '../../shell/leaving';
import { openLink } from '../../shell/links';
import { state } from '../../state';
import { workspace } from '../../workspace/workspace';
import { showReply, unsaid, wentUnanswered } from '../host_results';
import {
  modFolder,
  publishedIn,
  refreshVersionInfo,
  renderUpdateState,
  renderVersionInfo,
  tellOfUpdates,
} from './versions_view';

/** Binds the desktop app's own updates: its lane, the strip and the start-up dialog. */
export function wireUpdates(): void {
  const bind = (work: () => unknown, ...ids: string[]) => {
    for (const id of ids) onPress(byId(id), work);
  };
  const openInstaller = () => openLink(state.latestInstallerUrl || addressOf('download'));
  const openTab = () => workspace.open('updates');
  bind(() => checkUpdates(), 'updateBtn', 'checkUpdatesBtn');
  bind(downloadUpdate, 'updateDownloadBtn', 'boostUpdateDownloadBtn');
  bind(installUpdate, 'updateInstallBtn', 'boostUpdateInstallBtn', 'startupUpdateInstallBtn');
  bind(openInstaller, 'downloadBtn', 'boostUpdateOpenInstallerBtn', 'startupUpdateInstallerBtn');
  bind(openTab, 'boostUpdateOpenUpdatesBtn', 'startupUpdateUpdatesTabBtn', 'startupRez2UpdatesTabBtn');
  // The dialog is gone by then. The download's progress, and the way on, stand on the Updates tab.
  onPress(byId('startupUpdateDownloadBtn'), () => {
    openTab();
    return downloadUpdate();
  });
  bind(() => openLink(state.manualZipDownloadUrl || addressOf('download')), 'manualZipBtn');
  bind(
    () => openLink(textOf(state.versionInfo?.sdkRequiredUrl) || addressOf('requiredSdk')),
    'sdkRequiredLink',
  );
  onHost('onUpdateState', renderUpdateState);
}

/** Looks for updates. Only the check at the start may lead to a dialog. Answers false when the host was silent. */
export async function checkUpdates({ startup = false } = {}): Promise<boolean> {
  tellOfUpdates(['Checking GitHub Releases...', 'warning']);
  await refreshVersionInfo();
  const known = state.versionInfo;
  const reply = await callHost('checkUpdates', modFolder());
  showReply(reply);
  const remote = reply.remote ?? reply.remoteManifest;
  const installer = reply.desktopInstallerUrl || reply.electronInstallerUrl || reply.latestUrl;
  state.latestInstallerUrl = installer || state.latestInstallerUrl;
  state.manualZipDownloadUrl =
    reply.manualZipUrl || remote?.manual_zip_download_url || state.manualZipDownloadUrl;
  // A failed check says nothing against what is known already.
  const versions = { ...(!reply.ok && state.versionInfo), ...reply };
  // What was read meanwhile is newer, be it of another folder or after an installation.
  if (state.versionInfo !== known) renderVersionInfo({ ...state.versionInfo, ...publishedIn(versions) });
  else if (reply.ok || versions.appVersion) renderVersionInfo(versions);
  // The updater's own word is newer than its kept state.
  const updater = reply.updater ?? reply.updateState;
  if (updater) renderUpdateState(updater);
  if (startup) state.deferredStartupUpdateInfo = versions;
  tellOfUpdates(reply.ok ? undefined : [reply.message || 'Update check failed.', 'bad']);
  return !wasSilent(reply);
}

async function downloadUpdate(): Promise<void> {
  tellOfUpdates(['Requesting the desktop app update download...', 'warning']);
  const known = state.latestUpdateState;
  const reply = await callHost('downloadUpdate');
  showReply(reply);
  // An event that overtook the reply is newer than it.
  if (!isUnknown(reply) && reply.state && state.latestUpdateState === known) renderUpdateState(reply.state);
  // A download that has begun is told by its progress, over which the outcome of the press would stand to the end.
  const hasBegun = ['progress', 'downloaded', 'error'].includes(state.latestUpdateState?.status ?? '');
  if (hasBegun && (reply.ok || isUnknown(reply))) return tellOfUpdates();
  if (isUnknown(reply)) return conclude(reply, 'The download may have been started.');
  conclude(reply, unsaid(reply, 'Download request finished.'));
}

async function installUpdate(): Promise<void> {
  const question = 'Restart Varnokit now and install the downloaded update?';
  if (!(await mayLeave({ question, action: 'Restart and Install' }))) return;
  const reply = await callHost('installDownloadedUpdate', modFolder());
  showReply(reply);
  if (isUnknown(reply)) return conclude(reply, 'The installer may have been started.');
  if (!reply.ok) stay();
  const unasked = { ...reply, message: `Could not start the installer: ${reply.message}` };
  conclude(wentUnanswered(reply) ? unasked : reply, unsaid(reply, 'Install request finished.'));
}

/** The strip and the dialog stand on other pages than the summary, so a failure goes to the status bar too. */
function conclude(reply: { ok: boolean; message: string } | Unknown, fallback: string): void {
  const text = isUnknown(reply) ? unknownText(fallback, reply) : reply.message || fallback;
  const problem = isUnknown(reply) ? 'warning' : 'bad';
  tellOfUpdates([text, reply.ok ? 'ok' : problem]);
  if (!reply.ok) report(text, problem);
}
