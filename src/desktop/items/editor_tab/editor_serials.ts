import { serialsFromText } from '../../../shared/serial_text';
import { editorFrame } from './editor_frame';

const OUTPUTS = ['finalOutputBase85', 'mi_finalOutputBase85', 'bulk-serial-output'];

/** The serials that the editor shows as its results. Its hidden tabs may still hold earlier items, and don't count. */
export function collectEditorSerials(): string[] {
  // There is none for a page of another origin.
  const page = editorFrame().contentDocument;
  const tab = page?.querySelector('.tab-content.active') ?? page;
  const outputs = OUTPUTS.map((id) => tab?.querySelector<HTMLTextAreaElement>(`#${id}`));
  return serialsFromText(outputs.map((output) => output?.value ?? output?.textContent ?? '').join('\n'));
}
