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
  let updater: UpdateState = { status: 'idle', message: 'Not checked yet.' };
  const report = (state: UpdateState) => {
    updater = state;
    host.send('onUpdateState', state);
    return state;
  };

  const detect = (path = ''): ModDetection & { ok: true; message: string } => {
    const hasRez2 = !active('mods.no-loader');
    const status = active('mods.missing') ? 'missing' : active('mods.old') ? 'different' : 'current';
    const installed = status !== 'missing';
    const message = {
      current: 'The installed mod is up to date.',
      different: 'The installed mod is another version than this app’s.',
      missing: 'Qeltmod is not installed.',
    }[status];
    return {
      ok: true,
      message,
      path: path || SDK_MODS,
      hasRez2,
      rez2Present: hasRez2,
      sdkPresent: hasRez2,
      qeltInstalled: installed,
      rez2: {
        ok: hasRez2,
        present: hasRez2,
        displayVersion: hasRez2 ? 'v0.3' : '',
        message: hasRez2 ? 'The mod loader is installed.' : 'The mod loader is missing.',
      },
      requiredMods: {
        mods: ['Qeltmod', 'Morvath'].map((moduleName) => ({ moduleName, installed, enabled: installed })),
      },
      installedSdkmod: {
        status,
        available: installed,
        matchesBundled: status === 'current',
        message,
        path: `${path || SDK_MODS}\\Qeltmod.sdkmod`,
      },
    };
  };
  const install = (path: string, ...mended: string[]) => {
    for (const fault of mended) pc.faults.set(fault, null);
    return detect(path);
  };

  const versions = (path: string): VersionInfo => {
    const { ok: _ok, message: _message, ...mods } = detect(path);
    const gameRuns = !active('game.off');
    const current = version();
    const manifest = { package_version: current, sdkmod_version: MOD_VERSION };
    return {
      ...mods,
      appVersion: current,
      packageVersion: current,
      sdkmodVersion: MOD_VERSION,
      resourcesVersion: '1.1.1',
      sdkRequired: 'rez2-mod-manager v0.3',
      sdkRequiredUrl: `${pc.url}simulator/`,
      bundledSdkmod: { available: true, sha256: 'c6516558330844fc7f2b691f7be563d0' },
      localManifest: manifest,
      local: manifest,
      updateState: updater,
      loadedSdk: gameRuns
        ? { status: 'current', message: 'The running game has the current mod.' }
        : { status: 'not_running', message: 'The game is not running.' },
      shiftIntegration: { ok: true, message: 'SHiFT integration is ready.', conflicts: [] },
      desktopPriority: { pak: { ok: true, message: '' }, runtime: { ok: true, message: '' } },
      sdkTarget: { path: mods.path, running: gameRuns },
      platform: 'win32',
      osRelease: '10.0.22631',
      packaged: true,
      runtimeVersion: '38.1.0',
    };
  };

  return {
    detectSdkMods: () => detect(),
    browseSdkMods: (folder) =>
      folder
        ? detect(folder)
        : new Question('Where is the game?', [SDK_MODS, OTHER_GAME], (path) => ({ ...detect(path) })),
    detectRez2: detect,
    recheckSdkStack: detect,
    installSdkMod: (path) =>
      active('mods.no-loader')
        ? refused('Install the mod loader first.')
        : {
            ...install(path, 'mods.missing', 'mods.old'),
            message: 'Qeltmod and Morvath are installed and enabled.',
          },
    installRez2: (path) => ({
      ok: true,
      message: 'The mod loader and the game’s mods are installed.',
      detection: install(path, 'mods.no-loader', 'mods.missing', 'mods.old'),
    }),
    enableRequiredSdkMods: detect,
    getVersionInfo: versions,
    checkUpdates(path) {
      if (active('internet.off'))
        return { ...versions(path), ...refused('The update server can’t be reached.') };
      const newer = active('update.available') && version() !== NEWEST;
      const desktop_version = newer ? NEWEST : version();
      report(
        newer
          ? { status: 'available', message: `Version ${NEWEST} is available.` }
          : { status: 'none', message: 'The app is up to date.' },
      );
      return {
        ...versions(path),
        ok: true,
        message: updater.message,
        remote: { package_version: desktop_version, desktop_version },
        desktopUpdateAvailable: newer,
        packageUpdateAvailable: newer,
        latestUrl: `${pc.url}simulator/`,
        desktopInstallerUrl: `${pc.url}simulator/`,
        manualZipUrl: `${pc.url}simulator/`,
        updater,
      };
    },
    downloadUpdate() {
      if (updater.status !== 'available') return refused('There is no update to download.');
      const step = (percent: number) => {
        if (percent > 100)
          return void report({ status: 'downloaded', message: 'The update is ready to install.' });
        report({ status: 'progress', message: 'Downloading the update.', progress: { percent } });
        setTimeout(step, 150, percent + 12.5).unref();
      };
      step(0);
      return { ok: true, message: 'The download has started.', state: updater };
    },
    installDownloadedUpdate() {
      if (updater.status !== 'downloaded') return refused('Download the update first.');
      documents.write('app', { version: NEWEST });
      pc.faults.set('update.available', null);
      report({ status: 'none', message: 'The app is up to date.' });
      return { ok: true, message: 'The app restarts with the new version.' };
    },
    readSdkLogTail({ lines }) {
      const log = pc.game.sdkLog.slice(-lines);
      return { ok: true, path: `${SDK_MODS}\\unrealsdk.log`, text: log.join('\n'), lines: log };
    },
  };
}
