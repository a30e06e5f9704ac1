import { NotSent, wasNotSent } from '../shared/outcome';
import { errorText } from '../shared/text';
import type { EditorFile } from './host_records';

/** Begins the path of a file that lies on the phone. */
export const ON_PHONE = 'mobile:';

/** Whether a path is one of the PC's. Phones have names of their own for where a file lies. */
export const isPcPath = (path: string) => /^([a-z]:[\\/]|\\\\)/i.test(path);

/** A save or profile with its contents, from the phone or from the PC. */
export type ChosenFile = Partial<EditorFile> & { ok?: boolean; message?: string; folder?: string };

/** How the saving of a document on the phone ended. */
export interface SavedDocument {
  ok?: boolean;
  path?: string;
  /** The browser took it as a download: it may lie under another name, and has replaced no file. */
  downloaded?: boolean;
  message?: string;
  canceled?: boolean;
  cancelled?: boolean;
}

/** `mobileDesktopBridge`: what the phone controller offers the desktop tools and the editor inside it. */
export interface MobileDesktopBridge {
  /** Runs a method on the PC. */
  call(method: string, args?: readonly unknown[]): Promise<unknown>;
  on(channel: string, callback: (payload: unknown) => void): () => void;
  /** `contents` is a text, or Base64 when it is `encoded`. */
  saveDocument(name: string, contents: string, type?: string, encoded?: boolean): Promise<SavedDocument>;
  /** Nothing when the user cancels. */
  chooseFile(): Promise<ChosenFile | undefined>;
  /** Keeps the last file of a kind; without a record, answers the one that is kept. */
  rememberFile(kind: string | undefined, record?: ChosenFile): Promise<ChosenFile | undefined>;
  openExternal(address: string): void;
  /** Whether the tools are in sight. */
  isOpen(): boolean;
  close(): void;
}

/** The bridge of the phone controller in a view, if that is one. */
export function phoneBridgeOf(view: Window): MobileDesktopBridge | undefined {
  try {
    return (view as { mobileDesktopBridge?: MobileDesktopBridge }).mobileDesktopBridge;
  } catch {
    // A page of another origin can't be read, and is no phone of ours.
    return undefined;
  }
}

/** What would be lost with the desktop tools in a view, in whole sentences. */
export function lossesWith(view: Window | null): string[] {
  try {
    return (view as { lossesNow?(): string[] } | null)?.lossesNow?.() ?? [];
  } catch {
    // Tools that can't be read could not reach the phone either, and so hold nothing.
    return [];
  }
}

/** Runs a method on the PC from an inner page. Its failure is made anew: another page's is no `Error` here. */
export async function callPc<Answer>(
  phone: Pick<MobileDesktopBridge, 'call'>,
  method: string,
  ...args: unknown[]
): Promise<Answer> {
  try {
    // JSON would turn an argument that was left out into null.
    return (await phone.call(
      method,
      args.slice(0, args.findLastIndex((arg) => arg !== undefined) + 1),
    )) as Answer;
  } catch (error) {
    const message = errorText((error as Error | undefined)?.message);
    throw wasNotSent(error) ? new NotSent(message) : new Error(message);
  }
}
