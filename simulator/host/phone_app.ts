import type { Pc } from '../pc';
import { bundledFile, bundledManifest } from './data_files';
import { hostOf } from './desktop_app';

const NEWEST = '2.12.0';

interface Late {
  callback: string;
  payload: unknown;
  after: number;
}

interface PhoneAnswer {
  answer?: unknown;
  error?: string;
  /** Callbacks of the page that follow, each after so many milliseconds. */
  late?: Late[];
  /** Texts of the QR codes that the user can scan now, by what the codes are on. */
  scan?: Record<string, string>;
}

type Method = (pc: Pc, ...args: unknown[]) => PhoneAnswer;

/** What the phone app keeps: which version is installed, and whether it has downloaded data files. */
const settingsOf = (pc: Pc) =>
  hostOf(pc).documents.read('phone_app', { version: '2.11.0', downloaded: false });
const keep = (pc: Pc, changes: object) =>
  hostOf(pc).documents.write('phone_app', { ...settingsOf(pc), ...changes });

/** An asset as the app hands it over: its text, or a record that tells what is wrong. */
function asset(read: () => string): PhoneAnswer {
  try {
    return { answer: read() };
  } catch (error) {
    return { answer: JSON.stringify({ __qeltAssetError: true, message: (error as Error).message }) };
  }
}

const METHODS: Record<string, Method> = {
  readText: (_pc, file) => asset(() => bundledFile(String(file))),
  hasCachedCatalog: (pc) => ({ answer: settingsOf(pc).downloaded }),
  getDataCatalogStatus: () =>
    asset(() => JSON.stringify({ ok: true, dataVersion: bundledManifest().data_version_label })),
  refreshDataCatalogs(pc) {
    const offline = pc.faults.active.has('internet.off');
    if (!offline) keep(pc, { downloaded: true });
    const message = offline ? 'The phone is offline.' : 'The data files are up to date.';
    return {
      late: [
        { callback: '__qeltDataCatalogRefresh', payload: { ok: !offline, offline, message }, after: 1200 },
      ],
    };
  },
  getAppVersion: (pc) => ({ answer: settingsOf(pc).version }),
  checkForUpdate(pc) {
    const offline = pc.faults.active.has('internet.off');
    const payload = offline
      ? { ok: false, offline, message: 'The phone is offline.' }
      : {
          ok: true,
          availableVersion: NEWEST,
          apkUrl: `${pc.url}simulator/app.apk`,
          apkVersionedUrl: `${pc.url}simulator/app-${NEWEST}.apk`,
          updateAvailable: settingsOf(pc).version !== NEWEST,
        };
    return { late: [{ callback: '__qeltUpdateCheck', payload, after: 600 }] };
  },
  downloadAndInstallUpdate(pc) {
    const callback = '__qeltUpdateProgress';
    if (pc.faults.strike('phone.update-error'))
      return {
        late: [{ callback, payload: { phase: 'error', message: 'The download broke off.' }, after: 800 }],
      };
    keep(pc, { version: NEWEST });
    return {
      late: [
        { callback, payload: { phase: 'download', message: 'Downloading… 40%' }, after: 400 },
        { callback, payload: { phase: 'download', message: 'Downloading… 100%' }, after: 1000 },
        { callback, payload: { phase: 'install', message: 'Opening the installer…' }, after: 1400 },
      ],
    };
  },
  hasCameraPermission: (pc) => ({ answer: !pc.faults.active.has('phone.no-camera') }),
  requestCameraPermission: (pc) => ({
    late: [
      { callback: '__qeltCameraPermission', payload: !pc.faults.active.has('phone.no-camera'), after: 300 },
    ],
  }),
  scanQrCode: (pc) =>
    pc.faults.active.has('phone.no-camera')
      ? { late: [{ callback: '__qeltNativeQr', payload: { denied: true }, after: 300 }] }
      : {
          scan: {
            'Phone pairing, in the game': pc.pairing.gameCode(pc.host),
            'Mobile gateway, in the desktop app': pc.pairing.gatewayCode(pc.host),
            'Remote link, in the desktop app': pc.pairing.relayCode(`${pc.url}relay`),
            'Install page of the phone app': `${pc.url}simulator/`,
            'A code of something else': 'Table 12',
          },
        },
};

/**
 * Answers the phone app's objects. Faults: `phone.no-camera`, `phone.update-error`,
 * `phone.silent` (no callback ever comes), `internet.off`.
 */
export function callPhoneApp(pc: Pc, method: string, args: readonly unknown[]): PhoneAnswer {
  if (!Object.hasOwn(METHODS, method)) return { error: `Unknown method: ${method}` };
  const reply = METHODS[method]!(pc, ...args);
  return pc.faults.active.has('phone.silent') ? { ...reply, late: [], scan: undefined } : reply;
}
