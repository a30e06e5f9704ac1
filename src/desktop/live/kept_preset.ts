import { createDocumentStore, type Loaded, type Stored } from '../../shared/document_store';
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { isUnknown, type Refused, type Unknown, unknownText } from '../../shared/outcome';

/** The values of a form, by the names of its fields. */
type Preset = Record<string, unknown>;

/** What the PC keeps of a form. */
interface Kept {
  preset?: Preset;
  /** The user wants it used when the page starts. */
  atStart: boolean;
}

/** The host's answer to a load. */
type FileReply = { ok: true } | (Refused & { failure: string });

/** The texts of a form's status line. */
type Situation =
  | 'unavailable'
  | 'loadFailed'
  | 'saveFailed'
  | 'saved'
  | 'savedAndTicked'
  | 'savedAndUnticked'
  | 'nothingToLoad'
  | 'loaded';

/** A form with one saved preset, "Save" and "Load" buttons, and a check box for using it at the start. */
interface PresetForm {
  ids: Record<'line' | 'save' | 'load' | 'atStart', string>;
  texts: Record<Situation, string>;
  read(): Preset;
  fill(preset: Preset): void;
  loadFile(): Promise<readonly [FileReply, Kept]>;
  saveFile(kept: Kept): Promise<readonly [FileReply | Unknown, Kept]>;
}

/** A stored value as a preset; none unless it is a record with a field. */
export function presetOf(value: unknown): Preset | undefined {
  return value && typeof value === 'object' && Object.keys(value).length ? (value as Preset) : undefined;
}

/** Keeps the preset of a form on the PC. It is never saved over a file that could not be read. */
export function keepPreset(form: PresetForm) {
  const { ids, texts } = form;
  const box = () => byId<HTMLInputElement>(ids.atStart);
  const say = (text: string, kind: LineKind) => setLine(byId(ids.line), text, kind);
  let saveRevision = 0;

  function outcome([reply, document]: readonly [FileReply, Kept], failed: string): Loaded<Kept> {
    if (reply.ok) return { ok: true, document };
    return { ok: false, message: reply.failure === 'missing' ? texts.unavailable : reply.message || failed };
  }

  const store = createDocumentStore<Kept>({
    empty: { atStart: false },
    read: async () => outcome(await form.loadFile(), texts.loadFailed),
    async write(kept): Promise<Stored<Kept>> {
      const [reply, { preset = kept.preset, atStart }] = await form.saveFile(kept);
      return isUnknown(reply) ? reply : outcome([reply, { preset, atStart }], texts.saveFailed);
    },
  });

  /** Reads the file; answers nothing, and says why, when that fails. */
  async function load(): Promise<Kept | undefined> {
    const result = await store.load();
    if (!result.ok) {
      say(result.message, 'warning');
      return undefined;
    }
    box().checked = result.document.atStart;
    return result.document;
  }

  async function save(success: string): Promise<void> {
    const revision = ++saveRevision;
    const kept = { preset: form.read(), atStart: box().checked };
    const result = await store.change(() => kept);
    if (revision !== saveRevision) return;
    box().checked = store.current().atStart;
    if (result.ok) say(success, 'ok');
    else if (result.unknown) say(unknownText('The preset may have been saved.', result), 'warning');
    else say(result.message, result.message === texts.unavailable ? 'warning' : 'bad');
  }

  async function fillFromSaved(): Promise<void> {
    if (!store.isLoaded() && !(await load())) return;
    const { preset } = store.current();
    if (!preset) return say(texts.nothingToLoad, 'warning');
    form.fill(preset);
    say(texts.loaded, 'ok');
  }

  function wire(): void {
    onPress(byId(ids.save), () => save(texts.saved));
    onPress(byId(ids.load), fillFromSaved);
    box().addEventListener('change', () =>
      save(box().checked ? texts.savedAndTicked : texts.savedAndUnticked),
    );
  }

  /** The saved preset, if the user wants it used at the start. */
  const forStart = () => (store.current().atStart ? store.current().preset : undefined);

  return { wire, load, forStart, say };
}
