import { byId } from '../../../shared/dom/elements';
import { fieldsOf } from '../../../shared/loose_data';
import { editorFrame, onEditorLoad, onEditorMessage } from './editor_frame';

/** On a phone the editor hides its own tabs and leaves the choice to this page. */
export function wireEditorTabChoice(): void {
  const choice = byId<HTMLSelectElement>('editorTabChoice');
  onEditorLoad(() => {
    choice.hidden = !tabSelector();
  });
  choice.addEventListener('change', () => tabSelector()?.(choice.value));
  // The editor also changes its tab by itself, when it hands an item to a builder.
  onEditorMessage(({ qeltEditorCard }) => {
    const { tab } = fieldsOf(qeltEditorCard);
    if (typeof tab === 'string') choice.value = tab;
  });
}

function tabSelector(): ((tabId: string) => boolean) | undefined {
  // There is no document for a page of another origin.
  const editor = editorFrame().contentDocument?.defaultView;
  return (editor as { QELT_SELECT_EDITOR_TAB?: (tabId: string) => boolean } | null)?.QELT_SELECT_EDITOR_TAB;
}
