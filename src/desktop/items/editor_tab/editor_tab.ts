import { callHost } from '../../../bridges/desktop_contract';
import { confirmAction } from '../../../shared/dom/dialogs';
import { byId } from '../../../shared/dom/elements';
import { type LineKind, setLine } from '../../../shared/dom/status_text';
import { errorText } from '../../../shared/text';
import { whenLeaving } from '../../shell/leaving';
import { wouldBeLost } from '../../shell/page_losses';
import { whenTabShown } from '../../shell/tabs';
import { editorFrame } from './editor_frame';
import { editorHasUnwrittenEdits, installDorvEditorPrefsBridge } from './editor_requests';
import { wireLiveCard } from './live_card';
import { wireEditorTabChoice } from './tab_choice';

let loading = false;

function setEditorTabStatus(message: string, kind?: LineKind): void {
  setLine(byId('editorTabStatus'), message, kind);
}

const loadButton = () => byId<HTMLButtonElement>('loadEditorBtn');

function showEditor(address: string): void {
  editorFrame().src = address;
  editorFrame().hidden = false;
  loadButton().disabled = true;
}

/** Whether an address leads to a page. Apps may have a scheme of their own; others could run a text as a script. */
function isPage(address: string): boolean {
  const { protocol } = new URL(address, location.href);
  return ['http:', 'https:', 'file:', location.protocol].includes(protocol);
}

/** Puts the editor into its frame, once. Answers false when it is worth another try. */
async function loadEditor(): Promise<boolean> {
  if (loading || editorFrame().getAttribute('src')) return true;
  loading = true;
  installDorvEditorPrefsBridge();
  setEditorTabStatus('Starting bundled Dorv editor...', 'warning');
  try {
    const { url, hosted = false, message } = await callHost('dorvEditorUrl');
    if (!url || !isPage(url)) throw new Error(message || 'Dorv editor did not return a page URL.');
    showEditor(url);
    const loaded = hosted ? 'Bundled Dorv editor loaded.' : 'Editor loaded.';
    setEditorTabStatus(message || loaded, hosted ? 'ok' : 'warning');
    return true;
  } catch (error) {
    setEditorTabStatus(`Dorv editor failed to load: ${errorText(error)}`, 'bad');
    return false;
  } finally {
    loading = false;
  }
}

/** Closes the editor before it is loaded anew; false when the user would rather keep its unwritten edits. */
async function closeEditor(): Promise<boolean> {
  const message = '⚠ Your changes in the editor are not written yet. Reloading discards them.';
  const question = { message, action: 'Discard changes', danger: true, careful: true };
  if (editorHasUnwrittenEdits() && !(await confirmAction(question))) return false;
  takeEditorOut();
  return true;
}

/** A page that is taken out with its frame cannot have the browser ask a second time. */
function takeEditorOut(): void {
  const empty = editorFrame().cloneNode() as HTMLIFrameElement;
  empty.removeAttribute('src');
  editorFrame().replaceWith(empty);
  loadButton().disabled = false;
}

async function reloadEditor(): Promise<void> {
  const address = editorFrame().getAttribute('src');
  if (!address) return void loadEditor();
  if (!(await closeEditor())) return;
  setEditorTabStatus('Reloading Dorv editor…', 'warning');
  editorFrame().addEventListener('load', () => setEditorTabStatus('Editor loaded.', 'ok'), { once: true });
  showEditor(address);
}

/** Opens the editor with its tab. */
export function wireEditorTab(): void {
  whenTabShown({ name: 'editor', tabs: ['dorv-editor'], run: loadEditor });
  loadButton().addEventListener('click', loadEditor);
  byId('reloadEditorBtn').addEventListener('click', reloadEditor);
  wouldBeLost(() => (editorHasUnwrittenEdits() ? 'Your changes in the editor are not written yet.' : ''));
  whenLeaving(takeEditorOut);
  wireEditorTabChoice();
  wireLiveCard();
}
