import { byId, maybeById } from '../../../../shared/dom/elements';
import { YamlEditor } from '../../yaml/yaml_editor';
import { OpenedDocument } from './opened_document';
import { saveChanges } from './save_busy';
import { tellSaveFollowers } from './save_events';
import { saveEditorState } from './save_state';

const SMALLEST_HEIGHT = 200;

let editor: YamlEditor | null = null;

/** The editor that holds the text of the opened save. */
export function yamlEditor(): YamlEditor {
  editor ??= new YamlEditor(byId('save-yaml-textarea'), 'Decrypted YAML', (cause) => {
    // The editor takes no change while it reports one, and a follower may answer with one.
    queueMicrotask(() => void tellSaveFollowers((follower) => follower.changed?.(cause)));
  });
  return editor;
}

/** The text of the opened save; empty without one. */
export function getYamlTextareaValue(): string {
  return editor?.getValue() ?? '';
}

/** Rewrites the text of the opened save. */
export function setYamlTextareaValue(text: string): void {
  yamlEditor().setValue(text);
}

let completing = false;

/** Lets every held-back change land in the text. Comes before each change and each writing of the save. */
export function completePendingWrites(): void {
  // A change that lands comes here too.
  if (completing) return;
  completing = true;
  void tellSaveFollowers((follower) => follower.flush?.());
  completing = false;
}

/** The open save. */
export const saveDocument = new OpenedDocument({
  kind: 'save',
  state: saveEditorState,
  changes: saveChanges,
  read: getYamlTextareaValue,
  complete: completePendingWrites,
});

/** Prepares the YAML editor before a save is opened, once the page has settled. */
export function wireYamlEditor(): void {
  initYamlEditorResize();
  setTimeout(yamlEditor, 500);
}

/** Lets the user drag the lower right corner of the YAML editor. */
function initYamlEditorResize(): void {
  const place = maybeById('save-yaml-textarea');
  const handle = maybeById('yaml-editor-resize-handle');
  if (!place || !handle) return;
  const resize = (height: number) => {
    if (height < SMALLEST_HEIGHT || height > window.innerHeight * 0.9) return;
    place.style.height = `${height}px`;
    editor?.layout();
  };
  handle.addEventListener('pointerdown', (start) => {
    start.preventDefault();
    const height = place.offsetHeight;
    const drag = ({ clientY }: PointerEvent) => resize(height + clientY - start.clientY);
    handle.setPointerCapture(start.pointerId);
    handle.addEventListener('pointermove', drag);
    handle.addEventListener('lostpointercapture', () => handle.removeEventListener('pointermove', drag), {
      once: true,
    });
  });
  handle.addEventListener('keydown', ({ key }) => {
    if (key === 'ArrowDown') resize(place.offsetHeight + 40);
    if (key === 'ArrowUp') resize(place.offsetHeight - 40);
  });
}
