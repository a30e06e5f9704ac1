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
  | 'ticked'
  | 'unticked'
  | 'nothingToLoad'
  | 'loaded';

/** A form with one saved preset, "Save" and "Load" buttons, and a check box for using it at the start. */
interface PresetForm {
  ids: Record<'line' | 'save' | 'load' | 'atStart', string>;
  texts: Record<Situation, string>;
  fields: () => HTMLInputElement[];
  read(): Preset;
  fill(preset: Preset): void;
  loadFile(): Promise<readonly [FileReply, Kept]>;
  saveFile(kept: Kept): Promise<readonly [FileReply | Unknown, Kept]>;
}

/** The same with the preset as one text, empty for none: when two windows save one each, neither becomes a mixture. */
interface Whole {
  preset: string;
  atStart: boolean;
}

const textOfPreset = (preset?: Preset) => (preset ? JSON.stringify(preset) : '');
const presetIn = (text: string): Preset | undefined => (text ? JSON.parse(text) : undefined);

/** A stored value as a preset; none unless it is a record with a field. */
export function presetOf(value: unknown): Preset | undefined {
  return value && typeof value === 'object' && Object.keys(value).length ? (value as Preset) : undefined;
}

/** Keeps the preset of a form on the PC. It is never saved over a file that could not be read. */
export function keepPreset(form: PresetForm) {
  const { ids, texts } = form;
  const box = () => byId<HTMLInputElement>(ids.atStart);
  let said = '';
  const say = (text: string, kind: LineKind) => {
    said = text;
    setLine(byId(ids.line), text, kind);
  };
  let saveRevision = 0;
  /** What the user has edited. A preset that comes by itself leaves it alone. */
  const edited = new Set<HTMLInputElement>();

  function outcome([reply, { preset, atStart }]: readonly [FileReply, Kept], failed: string): Loaded<Whole> {
    if (reply.ok) return { ok: true, document: { preset: textOfPreset(preset), atStart } };
    return { ok: false, message: reply.failure === 'missing' ? texts.unavailable : reply.message || failed };
  }

  const store = createDocumentStore<Whole>({
    empty: { preset: '', atStart: false },
    hasOtherWriters: () => true,
    read: async () => outcome(await form.loadFile(), texts.loadFailed),
    async write({ preset: text, atStart }): Promise<Stored<Whole>> {
      const sent = { preset: presetIn(text), atStart };
      const [reply, { preset = sent.preset, ...kept }] = await form.saveFile(sent);
      return isUnknown(reply) ? reply : outcome([reply, { preset, ...kept }], texts.saveFailed);
    },
    onChange: ({ atStart }) => {
      box().checked = atStart;
    },
  });

  const current = (): Kept => ({ ...store.current(), preset: presetIn(store.current().preset) });

  /** Reads the file; answers nothing, and says why, when that fails. */
  async function load(): Promise<Kept | undefined> {
    const result = await store.load();
    if (result.ok) return current();
    // The page tries again by itself, which must not make light of a save that has failed for the same reason.
    if (said !== result.message) say(result.message, 'warning');
    return undefined;
  }

  async function save(edit: (kept: Whole) => Whole, success: () => string): Promise<void> {
    const revision = ++saveRevision;
    const result = await store.change(edit);
    if (revision !== saveRevision) return;
    box().checked = store.current().atStart;
    if (result.ok) say(success(), 'ok');
    else if (result.unknown) say(unknownText('The preset may have been saved.', result), 'warning');
    else say(result.message, result.message === texts.unavailable ? 'warning' : 'bad');
  }

  async function saveForm(): Promise<void> {
    const preset = textOfPreset(form.read());
    await save(
      (kept) => ({ ...kept, preset }),
      () => texts.saved,
    );
  }

  /** Whether the preset is used at the start. Only where there is none yet, the form becomes one. */
  async function saveBox(): Promise<void> {
    const atStart = box().checked;
    let isNew = false;
    await save(
      ({ preset }) => {
        isNew = !preset;
        return { preset: preset || textOfPreset(form.read()), atStart };
      },
      () => {
        if (isNew) return atStart ? texts.savedAndTicked : texts.savedAndUnticked;
        return atStart ? texts.ticked : texts.unticked;
      },
    );
  }

  /** Puts a preset that nobody asked for just now into the fields that the user has not edited. */
  function fillUnedited(preset: Preset): void {
    const typed = [...edited].map((field) => ({ field, value: field.value, checked: field.checked }));
    form.fill(preset);
    for (const { field, ...was } of typed) {
      Object.assign(field, was);
      field.dispatchEvent(new Event('input'));
    }
  }

  async function fillFromSaved(): Promise<void> {
    const kept = await load();
    if (!kept) return;
    if (!kept.preset) return say(texts.nothingToLoad, 'warning');
    form.fill(kept.preset);
    edited.clear();
    say(texts.loaded, 'ok');
  }

  function wire(): void {
    onPress(byId(ids.save), saveForm);
    onPress(byId(ids.load), fillFromSaved);
    box().addEventListener('change', saveBox);
    // A list that stands for another one tells only that this has changed.
    for (const field of form.fields())
      for (const kind of ['input', 'change']) field.addEventListener(kind, () => edited.add(field));
  }

  /** The saved preset, if the user wants it used at the start. */
  const forStart = () => (store.current().atStart ? current().preset : undefined);

  return { wire, load, fillUnedited, forStart, say };
}
