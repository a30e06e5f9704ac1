import { download } from '../../../../shared/dom/download';
import { toBase64 } from '../../../../shared/platform/bytes';
import { phoneAround } from '../../shell/host_bridge';

/**
 * Gives the user a file of his own. A phone's app may ignore the browser's download, and has a way of its own.
 * Answers whether he took it.
 */
export async function handOut(
  name: string,
  content: Uint8Array<ArrayBuffer>,
  type?: string,
): Promise<boolean> {
  const phone = phoneAround();
  if (!phone) {
    download(name, content, type);
    return true;
  }
  const saved = await phone.saveDocument(name, toBase64(content), type, true);
  if (!saved.ok && !saved.canceled) throw new Error(saved.message || 'The phone did not save the file.');
  return saved.ok === true;
}
