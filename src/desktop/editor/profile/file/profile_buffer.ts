import type { Text } from '@codemirror/state';
import { byId } from '../../../../shared/dom/elements';
import { OpenedDocument } from '../../save/file/opened_document';
import { PendingChanges } from '../../save/file/pending_changes';
import type { FileState } from '../../save/file/save_state';
import { KeptParse, type Parsed } from '../../yaml/kept_parse';
import { type ChangeCause, YamlEditor } from '../../yaml/yaml_editor';

/** Why the text is another: a change of it, or another file or none in its place. */
type ProfileEvent = ChangeCause | 'replaced';

export const profileState: FileState = { opened: null, chosen: null };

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

/** The open profile. */
export const profileDocument = new OpenedDocument({
  kind: 'profile',
  state: profileState,
  changes: profileChanges,
  read: getProfileYamlEditorValue,
});

/** Shows the text of another profile, or none. */
export function replaceProfileText(text: string, doc?: Text): void {
  profileEditor().open(text, doc);
  profileChanges.clear();
  tell('replaced');
}
