import type { ModDetection, UpdateState, VersionInfo } from '../../src/bridges/host_records';
import { MOD_VERSION } from '../game/status';
import type { Host } from './desktop_app';
import { type HostTable, Question, refused } from './table';

type UpdateMethod =
  | 'detectSdkMods'
  | 'browseSdkMods'
  | 'detectRez2'
  | 'recheckSdkStack'
  | 'installSdkMod'
  | 'installRez2'
  | 'enableRequiredSdkMods'
  | 'getVersionInfo'
  | 'checkUpdates'
  | 'downloadUpdate'
  | 'installDownloadedUpdate'
  | 'readSdkLogTail';

const SDK_MODS = 'C:\\Program Files (x86)\\Steam\\steamapps\\common\\Borderlands 4\\sdk_mods';
const OTHER_GAME = 'D:\\Games\\Borderlands 4\\sdk_mods';
const PACKAGE = '3.4.0';
const NEWEST = '3.5.0';

/** The desktop app's own updates, and the mods that the game needs for it. */
export function updateMethods(host: Host): Pick<HostTable, UpdateMethod> {
  const { pc, documents } = host;
  const active = (fault: string) => pc.faults.active.has(fault);
  const version = () => documents.read('app', { version: PACKAGE }).version;
  let updater: UpdateState = {};
  const report = (state: UpdateState) => {
    updater = state;
    host.send('onUpdateState', state);
    return state;
  };

  const installedMod = (folder: string) => {
    const status = active('mods.missing') ? 'missing' : active('mods.old') ? 'different' : 'current';
    return { status, available: status !== 'missing', path: `${folder}\\Qeltmod.sdkmod` };
  };
  const findMod = (path = '') => {
    const folder = path || SDK_MODS;
    return { ok: true, path: folder, installedSdkmod: installedMod(folder) };
  };
  /** The same with the mod loader, and the mods that need it. */
  const findLoader = (path = ''): ModDetection & { ok: true } => {
    const hasRez2 = !active('mods.no-loader');
    const installed = !active('mods.missing');
    return {
      ...findMod(path),
      ok: true,
      hasRez2,
      rez2: { ok: hasRez2, present: hasRez2, ...(hasRez2 && { displayVersion: 'v0.3' }) },
      sdkPresent: hasRez2,
      requiredMods: {
        mods: ['Qeltmod', 'Morvath'].map((moduleName) => ({ moduleName, installed, enabled: installed })),
      },
    };
  };
  const mend = (...faults: string[]) => {
    for (const fault of faults) pc.faults.set(fault, null);
  };

  const versions = (path: string): VersionInfo => {
    const current = version();
    const { path: folder, installedSdkmod } = findMod(path);
    return {
      appVersion: current,
      packageVersion: current,
      sdkmodVersion: MOD_VERSION,
      resourcesVersion: '1.1.1',
      bundledSdkmod: { available: true, sha256: 'c6516558330844fc7f2b691f7be563d0' },
      installedSdkmod,
      loadedSdk: { status: active('game.off') ? 'not_running' : 'current' },
      sdkTarget: { path: folder },
      updateState: updater,
    };
  };

  return {
    detectSdkMods: () => findMod(),
    browseSdkMods: (folder) =>
      folder ? findMod(folder) : new Question('Where is the game?', [SDK_MODS, OTHER_GAME], findMod),
    detectRez2: findLoader,
    recheckSdkStack: findLoader,
    installSdkMod(path) {
      if (active('mods.no-loader')) return refused('Install the mod loader first.');
      mend('mods.missing', 'mods.old');
      return findMod(path);
    },
    installRez2(path) {
      mend('mods.no-loader', 'mods.missing', 'mods.old');
      return { ok: true, detection: findLoader(path) };
    },
    enableRequiredSdkMods: findLoader,
    getVersionInfo: versions,
    checkUpdates(path) {
      if (active('internet.off')) return refused('The update server can’t be reached.');
      const newer = active('update.available') && version() !== NEWEST;
      const newest = newer ? NEWEST : version();
      report({ status: newer ? 'available' : 'none' });
      return {
        ok: true,
        ...versions(path),
        remote: {
          package_version: newest,
          desktop_version: newest,
          manual_zip_download_url: `${pc.url}simulator/`,
        },
        desktopUpdateAvailable: newer,
        packageUpdateAvailable: newer,
        desktopInstallerUrl: `${pc.url}simulator/`,
      };
    },
    downloadUpdate() {
      if (updater.status !== 'available') return refused('There is no update to download.');
      const step = (percent: number) => {
        if (percent > 100) return void report({ status: 'downloaded' });
        report({ status: 'progress', progress: { percent } });
        setTimeout(step, 150, percent + 12.5).unref();
      };
      step(0);
      return { ok: true };
    },
    installDownloadedUpdate() {
      if (updater.status !== 'downloaded') return refused('Download the update first.');
      documents.write('app', { version: NEWEST });
      pc.faults.set('update.available', null);
      report({ status: 'none' });
      return { ok: true };
    },
    readSdkLogTail: ({ lines }) => ({ ok: true, text: pc.game.sdkLog.slice(-lines).join('\n') }),
  };
}
