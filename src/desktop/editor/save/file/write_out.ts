import type { EditorFileKind } from '../../../../bridges/host_records';
import { copyToClipboard } from '../../../../shared/dom/clipboard';
import { byId, fieldText } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { errorText } from '../../../../shared/text';
import { showWriteStatus } from '../../shell/status_line';
import type { Inventory } from '../text/inventory';
import { downloadText, type Order } from './checked_write';
import { doubtsOfTab } from './doubts_of_tab';
import type { OpenedDocument } from './opened_document';
import type { OpenedSave } from './save_state';
import type { Outcome } from './save_writers';

export const FILE_GONE = '❌ The file was closed meanwhile, so nothing was written.';

/** What a tab brings along for the writing of its file. */
export interface WritingTab {
  readonly document: OpenedDocument;
  readonly inventory: Inventory;
  readonly words: { readonly copied: string; readonly notCopied: string };
  /** What a text export is called. */
  exportName(save: OpenedSave): string;
}

/** A way of the text to the disk. */
export interface Way {
  /** What is said while it is under way. */
  readonly status: string;
  write(order: Order): Promise<Outcome>;
  /** Keeps others waiting meanwhile. */
  whileBusy?(work: () => Promise<Outcome>): Promise<Outcome>;
}

/** Tells in the line below a tab's buttons how a writing goes. */
export const tellWriting = (kind: EditorFileKind, message: string, ok: boolean, hint?: string) =>
  showWriteStatus(`${kind}-encrypt-status`, message, ok, hint);

const doubts = ({ document, inventory }: WritingTab) => doubtsOfTab(`${document.kind}-editor-tab`, inventory);

/** Writes the file that is open now, together with the changes of it that are under way. */
export async function writeOut(tab: WritingTab, { status, write, whileBusy = (work) => work() }: Way) {
  const { document, inventory } = tab;
  const { kind, state } = document;
  const refuse = (message: string) => tellWriting(kind, message, false);
  const typedId = fieldText(`${kind}-steamid`);
  const save = state.opened;
  if (!typedId) return refuse('❌ Please enter your Steam ID or Epic ID first.');
  if (!save || !document.text().trim()) return refuse('❌ No YAML content to encrypt.');
  tellWriting(kind, status, true);
  const work = async (): Promise<Outcome> => {
    const text = (await document.landedText()).trim();
    if (state.opened !== save) return { message: FILE_GONE, ok: false };
    // What has just landed has made the line one of the past.
    tellWriting(kind, status, true);
    const written = inventory.beginWriting();
    const outcome = await write({ text, typedId, save, doubts: doubts(tab) });
    if (outcome.ok && state.opened === save) written();
    return outcome;
  };
  try {
    const { message, ok, hint } = await whileBusy(work);
    document.showNames();
    tellWriting(kind, message, ok, hint);
  } catch (error) {
    console.warn('[QELT] file not written:', error);
    refuse(`❌ Error: ${errorText(error)}`);
  }
}

async function copyText({ document, words }: WritingTab): Promise<void> {
  const text = await document.landedText();
  if (!text.trim()) return tellWriting(document.kind, 'No YAML content to copy.', false);
  const isCopied = await copyToClipboard(text);
  tellWriting(document.kind, isCopied ? words.copied : words.notCopied, isCopied);
}

async function exportText(tab: WritingTab): Promise<void> {
  const { kind, state } = tab.document;
  const text = await tab.document.landedText();
  const { opened } = state;
  if (!text.trim() || !opened) return tellWriting(kind, '❌ No YAML content to download.', false);
  try {
    const order = { name: tab.exportName(opened), text, save: opened, doubts: doubts(tab) };
    const { message, ok, hint } = await downloadText(order);
    tellWriting(kind, message, ok, hint);
  } catch (error) {
    tellWriting(kind, `❌ Error: ${errorText(error)}`, false);
  }
}

/** Binds the buttons that hand out the text as it is. */
export function wireTextExport(tab: WritingTab, ids: { copy: string; download: string }): void {
  onPress(byId(ids.copy), () => copyText(tab));
  onPress(byId(ids.download), () => exportText(tab));
}
