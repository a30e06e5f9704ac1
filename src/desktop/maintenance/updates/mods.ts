import { callHost, hostOffers, type ModDetection, wasSilent } from '../../../bridges/desktop_contract';
import { addressOf } from '../../../shared/addresses';
import { confirmAction } from '../../../shared/dom/dialogs';
import { byId } from '../../../shared/dom/elements';
import { leadTo } from '../../../shared/dom/focus';
import { onPress } from '../../../shared/dom/press';
import { isUnknown, type Unknown } from '../../../shared/outcome';
import { openLink } from '../../shell/links';
import { state } from '../../state';
import { workspace } from '../../workspace/workspace';
import { say, sayOutcome, sayUnknown, showReply, unsaid, wentUnanswered } from '../host_results';
import { hasLoader, toldOfLoader } from './version_lines';
import { modFolder, refreshVersionInfo, renderRez2Status, renderVersionInfo } from './versions_view';

const SUMMARY = 'sdkInstallSummary';

const folderField = () => byId<HTMLInputElement>('sdkModsPath');

/** How often the user has begun to name a folder, by typing or browsing. What was looked for before doesn't take its place. */
let choices = 0;

/** Binds the lane that finds the game's mod folder and installs the mods and their loader. */
export function wireModInstall(): void {
  const buttons = {
    detectSdkModsBtn: detectSdkModsFolder,
    browseSdkModsBtn: browseSdkModsFolder,
    recheckSdkStackBtn: recheckSdkStack,
    installRez2Btn: installRez2SdkManagerFromUi,
    installSdkModBtn: installBundledSdkMod,
    rez2RepoLink: () => openLink(addressOf('modLoader')),
    // The install's progress and result stand on the Updates tab.
    startupRez2InstallBtn: () => {
      workspace.open('updates');
      leadTo(byId(SUMMARY));
      return installRez2SdkManagerFromUi();
    },
  };
  for (const [id, work] of Object.entries(buttons)) onPress(byId(id), work);
  folderField().addEventListener('input', () => choices++);
  folderField().addEventListener('change', followTypedFolder);
}

/** Puts the folder of the last run into the field, unless the user was quicker. Answers false when the host was silent. */
export async function restoreRememberedUserPaths(): Promise<boolean> {
  const prefs = await callHost('loadDorvEditorPrefs');
  if (wasSilent(prefs)) return false;
  state.rememberedFolderRead = true;
  if (!modFolder()) folderField().value = prefs.data?.sdkModsPath ?? '';
  // What is shown by now is of the folder that the host has chosen.
  if (state.versionInfo) await refreshVersionInfo();
  return true;
}

async function rememberUserPaths(sdkModsPath: string): Promise<void> {
  const reply = await callHost('saveDorvEditorPrefs', { sdkModsPath });
  if (isUnknown(reply)) console.warn('[QELT] remember paths perhaps failed:', reply.reason);
  else if (!reply.ok && reply.failure !== 'missing')
    console.warn('[QELT] remember paths failed:', reply.message);
}

async function followTypedFolder(): Promise<void> {
  const folder = modFolder();
  if (folder) void rememberUserPaths(folder);
  say('installedSdkStatus', 'Checking the selected installation…', 'warning');
  say('installedSdkPath', folder ? `Selected folder: ${folder}` : 'No folder selected.');
  await readFolder();
}

/**
 * Reads anew what the chosen folder holds. The answer to a choice or an installation leaves out some of it, such as the
 * SHiFT integration or the mods' loader.
 */
async function readFolder(): Promise<void> {
  await refreshVersionInfo();
  const folder = modFolder();
  const found = await callHost('detectRez2', folder);
  if (folder === modFolder() && toldOfLoader(found)) renderRez2Status(found);
}

function takeFolder({ path }: ModDetection): void {
  if (!path) return;
  folderField().value = path;
  void rememberUserPaths(path);
}

/** Takes over what the host found, unless the user has named another folder since. */
function takeFindings(found: ModDetection, choicesBefore: number): void {
  if (choices !== choicesBefore) return;
  takeFolder(found);
  showFindings(found);
}

/** Shows what the host found. An answer without facts, such as a cancelled choice, leaves the lines alone. */
function showFindings(found: ModDetection): void {
  const { installedSdkmod } = found;
  if (installedSdkmod) renderVersionInfo({ ...state.versionInfo, installedSdkmod });
  if (toldOfLoader(found)) renderRez2Status(found);
}

async function look(
  pending: string,
  call: () => Promise<ModDetection & { ok: boolean; message: string }>,
  finished: string,
): Promise<void> {
  say(SUMMARY, pending, 'warning');
  const before = choices;
  const reply = await call();
  showReply(reply);
  takeFindings(reply, before);
  sayOutcome(SUMMARY, reply, finished, 'warning');
  await readFolder();
}

function detectSdkModsFolder(): Promise<void> {
  const call = () => callHost('detectSdkMods');
  return look('Detecting Borderlands 4 sdk_mods folder...', call, 'sdk_mods detection finished.');
}

function browseSdkModsFolder(): Promise<void> {
  choices++;
  const call = () => callHost('browseSdkMods');
  return look('Choose the Borderlands 4 sdk_mods folder...', call, 'sdk_mods folder selection finished.');
}

function recheckSdkStack(): Promise<void> {
  const call = () => callHost(hostOffers('recheckSdkStack') ? 'recheckSdkStack' : 'detectRez2', modFolder());
  return look('Re-checking rez2 + QELT SDK stack...', call, 'SDK stack re-check finished.');
}

/** An installation whose answer was lost shows in the folder. */
async function lookAgain(what: string, lost: Unknown): Promise<void> {
  await recheckSdkStack();
  sayUnknown(SUMMARY, what, lost);
}

async function installBundledSdkMod(): Promise<void> {
  const message =
    'Install or replace Qeltmod.sdkmod and Morvath in the selected sdk_mods folder, and mark them enabled? Borderlands 4 must be closed.';
  if (!(await confirmAction({ message, action: 'Install' }))) return;
  say(SUMMARY, 'Installing bundled SDK mod files...', 'warning');
  const reply = await callHost('installSdkMod', modFolder());
  showReply(reply);
  if (isUnknown(reply)) return lookAgain('The SDK mod may have been installed.', reply);
  showFindings(reply);
  sayOutcome(SUMMARY, reply, unsaid(reply, 'SDK mod install/update finished.'));
  await readFolder();
}

async function installRez2SdkManagerFromUi(): Promise<void> {
  const message = [
    'Download and install official rez2-mod-manager v0.3 into your Borderlands 4 folder, then install/enable QELT + Morvath?',
    'Close Borderlands 4 first. Program Files installs may prompt for admin. rez2 is LGPL-3.0 (rez2/rez2-mod-manager).',
  ].join('\n\n');
  if (!(await confirmAction({ message, action: 'Install' }))) return;
  say(SUMMARY, 'Downloading/installing rez2-mod-manager v0.3...', 'warning');
  const before = choices;
  const reply = await callHost('installRez2', modFolder(), { installQelt: true });
  showReply(reply);
  if (isUnknown(reply)) return lookAgain('The SDK manager may have been installed.', reply);
  takeFindings(reply.detection ?? {}, before);
  sayOutcome(SUMMARY, reply, unsaid(reply, 'rez2 install finished.'));
  await readFolder();
}

/**
 * Looks for the mod loader at the start. A missing one is told with the other notices. Answers false when it is worth
 * another try.
 */
export async function checkRez2OnStartup(): Promise<boolean> {
  if (!hostOffers('detectRez2')) return true;
  if (!state.rememberedFolderRead) return false;
  const folder = modFolder();
  const reply = await callHost('detectRez2', folder);
  if (wentUnanswered(reply)) {
    console.warn('[QELT] rez2 detect failed:', reply.message);
    return false;
  }
  // The page is in use by now, and the user may have named another folder.
  if (folder !== modFolder()) return false;
  takeFolder(reply);
  renderRez2Status(reply);
  // The game may have moved since the folder was remembered.
  if (folder !== modFolder()) await refreshVersionInfo();
  if (!hasLoader(reply)) state.deferredStartupRez2Info = reply;
  return true;
}
