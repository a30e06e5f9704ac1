import { randomUUID } from 'node:crypto';
import { parseYaml } from '../../src/desktop/editor/yaml/yaml_document';
import { findSerials } from '../../src/shared/serial_text';
import { decryptSave } from '../services/save_format';
import type { Host } from './desktop_app';
import { savedItems } from './document_methods';
import { nameOf } from './files';
import { type HostTable, Question, refused } from './table';

type SaveMethod = 'previewSaveItems' | 'commitSaveItems';

interface Preview {
  name: string;
  level: number;
  backpack: string[];
  equipped: string[];
}

/** Items out of a save file into Saved Items. */
export function saveMethods({ documents, files }: Host): Pick<HostTable, SaveMethod> {
  let chosen: { name: string; path: string; base64: string; steamId?: string } | undefined;
  let preview: Preview | undefined;

  const read = (account: string) => {
    if (!chosen) return refused('Choose a save first.');
    const { name, base64, steamId } = chosen;
    const bytes = Buffer.from(base64, 'base64');
    const id = account || steamId;
    const encrypted = name.toLowerCase().endsWith('.sav');
    if (encrypted && !id)
      return { ...refused('Enter the account id of the save’s owner.'), needsAccount: true };
    try {
      preview = readSave(encrypted ? decryptSave(bytes, id!) : bytes.toString('utf8'));
    } catch {
      return { ...refused('The save can’t be read with this account id.'), needsAccount: true };
    }
    return {
      ok: true,
      name: preview.name,
      level: preview.level,
      backpack: preview.backpack.length,
      equipped: preview.equipped.length,
      suggestedFolder: `${preview.name} level ${preview.level}`,
    };
  };

  return {
    previewSaveItems({ retry, account, file }) {
      if (retry) return read(account.trim());
      preview = undefined;
      if (file) {
        chosen = file;
        return read('');
      }
      return new Question('Import items from a save', files.find('.sav', '.yaml'), (path) => {
        chosen = files.open(path);
        return read('');
      });
    },
    commitSaveItems({ mode, folder, skipDuplicates }) {
      if (!preview) return refused('Preview a save first.');
      const document = savedItems(documents);
      const destination = folder.trim();
      if (!destination) return refused('Enter a folder name.');
      if (mode === 'new' && document.folders.includes(destination))
        return refused('This folder exists already.');
      const known = new Set(document.bookmarks.map(({ serial }) => serial));
      const serials = [...preview.equipped, ...preview.backpack];
      const wanted = skipDuplicates ? [...new Set(serials)].filter((serial) => !known.has(serial)) : serials;
      const now = new Date().toISOString();
      const items = wanted.map((serial, at) => ({
        id: randomUUID(),
        name: `${preview!.name} ${at + 1}`,
        group: destination,
        serial,
        source: `Save: ${chosen ? nameOf(chosen.path || chosen.name) : ''}`,
        created_at: now,
        updated_at: now,
      }));
      documents.write('bookmarks', {
        ...document,
        bookmarks: [...document.bookmarks, ...items],
        folders: [...new Set([...document.folders, destination])],
      });
      return { ok: true, destination, imported: items.length, skipped: serials.length - items.length };
    },
  };
}

/** What a save tells of its character, and the items it wears and carries. */
function readSave(yaml: string): Preview {
  const { state } = Object(parseYaml(yaml)) as {
    state?: {
      char_name?: string;
      experience?: { type: string; level: number }[];
      inventory?: { items?: { backpack?: unknown }; equipped_inventory?: unknown };
    };
  };
  if (!state?.char_name) throw new Error('This is no character save.');
  return {
    name: state.char_name,
    level: state.experience?.find(({ type }) => type === 'Character')?.level ?? 1,
    backpack: serialsIn(state.inventory?.items?.backpack),
    equipped: serialsIn(state.inventory?.equipped_inventory),
  };
}

const serialsIn = (block: unknown) => findSerials(JSON.stringify(block ?? {}));
