import type { EditorFileKind } from '../../../../bridges/host_records';
import { byId } from '../../../../shared/dom/elements';
import { inQeltFrame } from '../../shell/host_bridge';
import { tryParse } from '../../yaml/kept_parse';
import { writeYaml } from '../../yaml/yaml_document';
import { type FileType, filePickers } from './file_pickers';
import { askHostForFile, reasonUnread } from './host_files';
import { decryptSave } from './save_crypt';
import type { SaveFile } from './save_state';

// How saves and profiles alike are picked and read.

/** Asks the user for a file, through the host or the browser's dialog. Throws where there is neither. */
export async function pickFile(
  kind: EditorFileKind,
  type: FileType,
  withoutDialog: string,
): Promise<SaveFile | null> {
  if (inQeltFrame()) return askHostForFile('openFile', kind);
  const dialogs = filePickers();
  if (!dialogs.showOpenFilePicker) throw new Error(withoutDialog);
  const [handle] = await dialogs.showOpenFilePicker({ types: [type] });
  return handle ? { kind, file: await handle.getFile(), path: '', handle } : null;
}

/** Binds a tab's file input; inside a host, the host's dialog takes the place of the browser's. */
export function wireFileChoice(
  kind: EditorFileKind,
  openFrom: (pick: () => Promise<SaveFile | null>) => unknown,
): void {
  const input = byId<HTMLInputElement>(`${kind}-file-input`);
  input.addEventListener('click', (event) => {
    if (!inQeltFrame()) return;
    event.preventDefault();
    openFrom(() => askHostForFile('openFile', kind));
  });
  input.addEventListener('change', () => {
    const file = input.files?.[0];
    // The same file can be chosen again after a change on the disk.
    input.value = '';
    if (file) openFrom(async () => ({ kind, file, path: '', handle: null }));
  });
}

const WRONG_ID =
  'The file was not opened: it does not belong to this Steam or Epic ID, or it is damaged. Check the ID.';

/** With another account's id, the service unpacks nothing but noise. */
export const isWrongId = (message: string) => message.includes('Zlib decompression failed');

/** Why a file was not opened, in words for the user. */
export const reasonNotOpened = (message: string) => (isWrongId(message) ? WRONG_ID : message);

/** The same for a status line. */
export const failedOpening = (message: string) =>
  isWrongId(message) ? `❌ ${WRONG_ID}` : `❌ Error: ${message}`;

/** Some tools write a save as JSON. Whatever shows and changes it here looks for each key on a line of its own. */
function inLines(text: string): string {
  if (!/^\s*\{/.test(text)) return text;
  const parsed = tryParse(text, { keepsQuotes: false });
  return parsed.ok ? writeYaml(parsed.document) : text;
}

const EMPTY = 'The file is empty.';
const NO_SAVE = 'The file holds no save.';
const NO_TEXT = 'The file holds no text in UTF-8. The name of an encrypted file has to end in .sav.';

/** A name with a value, as every save has them, also one that is written as JSON. */
const A_NAME = /^[ \t{]*(["']?)\w+\1\s*:/m;

/** The text in a file's bytes; nothing when they are something else, as a picture is. */
function textIn(bytes: Uint8Array): string | undefined {
  try {
    const text = new TextDecoder('utf-8', { fatal: true }).decode(bytes);
    return text.includes('\0') ? undefined : text;
  } catch {
    return undefined;
  }
}

type Read = { ok: true; text: string; bytes: Uint8Array } | { ok: false; message: string };

/** The text of a file; without an account id it is a text export. */
export async function readSave({ file, kind }: SaveFile, id: string): Promise<Read> {
  try {
    const bytes = new Uint8Array(await file.arrayBuffer());
    if (!bytes.length) return { ok: false, message: EMPTY };
    if (!id) {
      const text = textIn(bytes);
      if (text === undefined) return { ok: false, message: NO_TEXT };
      // One that has errors can be opened and put right.
      return A_NAME.test(text) ? { ok: true, bytes, text: inLines(text) } : { ok: false, message: NO_SAVE };
    }
    const reply = await decryptSave(bytes, id, kind);
    return reply.ok ? { ok: true, bytes, text: inLines(reply.text) } : reply;
  } catch (error) {
    return { ok: false, message: reasonUnread(error) };
  }
}
