import type { EditorFileKind, EditorPrefs } from '../../src/bridges/host_records';
import type { Host } from './desktop_app';
import { HOME, nameOf } from './files';
import { type HostTable, Question, refused } from './table';

type EditorMethod =
  | 'dorvEditorUrl'
  | 'loadDorvEditorPrefs'
  | 'saveDorvEditorPrefs'
  | 'dorvEditorOpenFile'
  | 'dorvEditorReopenFile'
  | 'dorvEditorSaveFile';

const LAST_FILE = { save: 'lastSaveFile', profile: 'lastProfileFile' } as const;

/** The save editor's page, its preferences, and the files that it opens and writes. */
export function editorMethods({ pc, documents, files }: Host): Pick<HostTable, EditorMethod> {
  const prefs = () => documents.read<EditorPrefs>('editor', {});
  const remember = (changes: EditorPrefs) => {
    const data = { ...prefs(), ...changes };
    documents.write('editor', data);
    return data;
  };
  const open = (path: string, kind: EditorFileKind) => ({
    ok: true,
    ...files.open(path),
    prefs: remember({ [LAST_FILE[kind]]: path }),
  });
  return {
    dorvEditorUrl: () => ({
      ok: true,
      hosted: true,
      url: `${pc.url}desktop/editor/index.html?host=pc`,
    }),
    loadDorvEditorPrefs: () => ({ ok: true, data: prefs() }),
    saveDorvEditorPrefs: (changes) => ({ ok: true, data: remember(changes) }),
    dorvEditorOpenFile: (kind = 'save') =>
      new Question(
        kind === 'profile' ? 'Open a profile' : 'Open a save',
        files.find('.sav', '.yaml', '.yml', '.txt'),
        (path) => open(path, kind),
      ),
    dorvEditorReopenFile(kind = 'save') {
      const path = prefs()[LAST_FILE[kind]];
      return path ? open(path, kind) : refused('No file was opened yet.');
    },
    dorvEditorSaveFile({ base64, suggestedName, overwritePath = '', overwrite, kind = 'save' }) {
      const write = (path: string) => {
        files.write(path, Buffer.from(base64, 'base64'));
        remember({ [LAST_FILE[kind]]: path });
        return { ok: true, path, name: nameOf(path) };
      };
      if (overwrite) return write(overwritePath);
      const proposal = `${HOME}Documents\\${suggestedName || 'save_encrypted.sav'}`;
      return new Question('Save as', [], write, proposal);
    },
  };
}
