import { askText } from '../../shared/dom/dialogs';
import { openObjectStore } from '../../shared/platform/object_store';
import { type ModDetection, QeltDesktopContract, type QeltHost } from '../desktop_contract';
import { callPc, type MobileDesktopBridge } from '../phone_bridge';
import { CANCELED, fileMethods } from './file_methods';
import { gameRequests } from './game_requests';
import { StatusTexts } from './status_texts';

/** The host of the desktop tools on a phone: everything goes to the PC but what only the phone can do. */
export function phoneHost(phone: MobileDesktopBridge, developerPortal: string): QeltHost {
  const texts = new StatusTexts(openObjectStore('qelt-status-texts', 'texts', 'hash'));

  const openExternal = async (address: string) => {
    const { protocol, href } = new URL(address);
    if (protocol !== 'https:' && protocol !== 'http:') throw new Error('Unsupported link');
    phone.openExternal(href);
    return { ok: true };
  };

  return {
    ...carriedToPc(phone),
    ...fileMethods(phone),
    bridgeRequest: gameRequests(phone, texts),
    getPathForFile: () => '',
    focusMainWindow: async () => ({ ok: true }),
    getWindowSettings: async () => ({ ok: true, opacity: 1 }),
    setWindowOpacity: async () => ({ ok: true, opacity: 1, message: 'Phone display stays fully visible.' }),
    dorvEditorUrl: async () => ({
      ok: true,
      hosted: true,
      url: new URL('editor/index.html?qeltShell=1', location.href).href,
    }),
    browseSdkMods: () => askForModsFolder(phone),
    openExternal,
    openDeveloperPortal: () => openExternal(developerPortal),
  };
}

function carriedToPc(phone: MobileDesktopBridge): QeltHost {
  const { methods, events } = QeltDesktopContract;
  return Object.fromEntries([
    ...Object.keys(methods).map((name) => [name, (...args: unknown[]) => callPc(phone, name, ...args)]),
    ...Object.entries(events).map(([name, channel]) => [
      name,
      (callback: (payload: unknown) => void) => phone.on(channel, callback),
    ]),
  ]);
}

/** Nobody sits at the PC to use its folder chooser, so the folder is typed. */
async function askForModsFolder(phone: MobileDesktopBridge): Promise<unknown> {
  const found = await callPc<ModDetection | undefined>(phone, 'detectSdkMods');
  const folder = (
    await askText({ message: 'PC game folder or sdk_mods folder', value: found?.path })
  )?.trim();
  return folder ? callPc(phone, 'browseSdkMods', folder) : CANCELED;
}
