import { byId } from '../../../../shared/dom/elements';
import { PendingChanges } from '../../save/file/pending_changes';
import type { OpenedSave, SaveFile } from '../../save/file/save_state';
import { KeptParse, type Parsed } from '../../yaml/kept_parse';
import { type ChangeCause, YamlEditor } from '../../yaml/yaml_editor';

/** Why the text is another: a change of it, or another file or none in its place. */
type ProfileEvent = ChangeCause | 'replaced';

export const profileState: {
  opened: OpenedSave | null;
  /** What "Decrypt" opens next. */
  chosen: SaveFile | null;
} = { opened: null, chosen: null };

/** The changes of the profile's text that wait for a service. */
export const profileChanges = new PendingChanges();

const kept = new KeptParse();
const listeners: ((event: ProfileEvent) => void)[] = [];
let editor: YamlEditor | null = null;

/** Calls back after every change of the profile's text. */
export function onProfileChange(listener: (event: ProfileEvent) => void): void {
  listeners.push(listener);
}

function tell(event: ProfileEvent): void {
  for (const listener of listeners) listener(event);
}

/** The editor that holds the text of the opened profile. */
export function profileEditor(): YamlEditor {
  // The editor takes no change while it reports one.
  editor ??= new YamlEditor(byId('profile-yaml-textarea'), 'Profile YAML', (cause) =>
    queueMicrotask(() => tell(cause)),
  );
  return editor;
}

/** The text of the opened profile; empty without one. */
export const getProfileYamlEditorValue = () => editor?.getValue() ?? '';

/** The text's parse, to be read only. */
export const parsedProfile = (): Parsed => kept.read(getProfileYamlEditorValue());

/** Replaces the text by that of a document, which must not be changed any more. */
export const writeProfileDocument = (document: unknown) => profileEditor().setValue(kept.write(document));

/** Text, file and account become the open profile together; without a file the profile is closed. */
export function replaceProfile(opened: OpenedSave | null): void {
  profileState.opened = opened;
  byId('profile-yaml-content').hidden = !opened;
  profileEditor().open(opened ? `${opened.storedText}\n` : '');
  profileChanges.clear();
  tell('replaced');
}

/** Whether the text differs from what was last opened or downloaded, or is about to. */
export function hasUnwrittenProfileEdits(): boolean {
  const { opened } = profileState;
  return (
    opened !== null && (profileChanges.any() || getProfileYamlEditorValue().trim() !== opened.storedText)
  );
}
