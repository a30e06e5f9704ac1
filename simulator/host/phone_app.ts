import type { Pc } from '../pc';
import { bundledFile, bundledManifest } from './data_files';
import { hostOf } from './desktop_app';

const NEWEST = '2.12.0';

/** What the app puts into the page: two objects, with the number of arguments that each method takes. */
const OBJECTS = {
  QELTAssets: {
    readText: 1,
    hasCachedCatalog: 1,
    getDataCatalogStatus: 0,
    refreshDataCatalogs: 0,
    getAppVersion: 0,
    checkForUpdate: 0,
    downloadAndInstallUpdate: 1,
    openExternalUrl: 1,
    scanQrCode: 0,
    hasCameraPermission: 0,
    requestCameraPermission: 0,
  },
  QELTFiles: { saveDocument: 4, openExternal: 1 },
};

/** Where a method answers that takes longer: a callback of the page. */
const CALLBACKS: Record<string, string> = {
  refreshDataCatalogs: '__qeltDataCatalogRefresh',
  checkForUpdate: '__qeltUpdateCheck',
  downloadAndInstallUpdate: '__qeltUpdateProgress',
  scanQrCode: '__qeltNativeQr',
  requestCameraPermission: '__qeltCameraPermission',
  saveDocument: '__qeltDocumentSaved',
};

interface PhoneAnswer {
  answer?: unknown;
  error?: string;
  /** What the method's callback gets, each time after so many milliseconds. */
  late?: { payload: unknown; after: number }[];
  /** Texts of the QR codes that the user can scan now, by what the codes are on. */
  scan?: Record<string, string>;
}

type Method = (pc: Pc, ...args: unknown[]) => PhoneAnswer;

const OFFLINE = { ok: false, offline: true };

const later = (payload: unknown, after = 300): PhoneAnswer => ({ late: [{ payload, after }] });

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
    asset(() => JSON.stringify({ dataVersion: bundledManifest().data_version_label })),
  refreshDataCatalogs(pc) {
    if (pc.faults.active.has('internet.off')) return later(OFFLINE, 1200);
    keep(pc, { downloaded: true });
    return later({ ok: true }, 1200);
  },
  getAppVersion: (pc) => ({ answer: settingsOf(pc).version }),
  checkForUpdate(pc) {
    if (pc.faults.active.has('internet.off')) return later(OFFLINE, 600);
    if (settingsOf(pc).version === NEWEST) return later({ ok: true, updateAvailable: false }, 600);
    const apkUrl = `${pc.url}simulator/app-${NEWEST}.apk`;
    return later({ ok: true, updateAvailable: true, availableVersion: NEWEST, apkUrl }, 600);
  },
  downloadAndInstallUpdate(pc) {
    if (pc.faults.strike('phone.update-error'))
      return later({ phase: 'error', message: 'The download broke off.' }, 800);
    keep(pc, { version: NEWEST });
    return {
      late: [
        { payload: { phase: 'download', message: 'Downloading… 40%' }, after: 400 },
        { payload: { phase: 'download', message: 'Downloading… 100%' }, after: 1000 },
        { payload: { phase: 'install', message: 'Opening the installer…' }, after: 1400 },
      ],
    };
  },
  hasCameraPermission: (pc) => ({ answer: !pc.faults.active.has('phone.no-camera') }),
  requestCameraPermission: (pc) => later(!pc.faults.active.has('phone.no-camera')),
  scanQrCode: (pc) =>
    pc.faults.active.has('phone.no-camera')
      ? later({ denied: true })
      : {
          scan: {
            'Phone pairing, in the game': pc.pairing.gameCode(pc.host),
            'Mobile gateway, in the desktop app': pc.pairing.gatewayCode(pc.host),
            'Remote link, in the desktop app': pc.pairing.relayCode(`${pc.url}relay`),
            'Install page of the phone app': `${pc.url}simulator/`,
            'A code of something else': 'Table 12',
          },
        },
  saveDocument: (_pc, id) => later({ id, ok: true }),
};

/** An older app lacks methods, or a whole object. */
function offeredObjects({ faults }: Pc) {
  const offered = ([name]: [string, unknown]) => !faults.active.has(`phone.${name}.absent`);
  const objects = Object.entries(OBJECTS).filter(offered);
  return Object.fromEntries(
    objects.map(([name, methods]) => [name, Object.fromEntries(Object.entries(methods).filter(offered))]),
  );
}

/**
 * Answers the phone app's objects, with no more than a page may rely on. `$objects` tells what there is.
 *
 * Faults: `phone.no-camera`, `phone.update-error`, `phone.silent` (no callback ever comes), `internet.off`;
 * for one method, such as `phone.saveDocument.answer`: `absent`, `answer` (value: what it answers, or calls back with).
 */
export function callPhoneApp(pc: Pc, method: string, args: readonly unknown[]) {
  if (method === '$objects') return { answer: offeredObjects(pc) };
  if (!Object.hasOwn(METHODS, method)) return { error: `Unknown method: ${method}` };
  const callback = CALLBACKS[method];
  const instead = pc.faults.strike(`phone.${method}.answer`);
  if (instead && !callback) return { answer: instead.value };
  const reply = METHODS[method]!(pc, ...args);
  if (pc.faults.active.has('phone.silent')) return { answer: reply.answer };
  if (!instead) return { ...reply, callback };
  // The page knows by its id which of its documents is meant.
  const payload = method === 'saveDocument' ? { id: args[0], ...Object(instead.value) } : instead.value;
  return { ...later(payload), callback };
}
