import type { Text } from '@codemirror/state';
import { withdrawMessage } from '../../../../shared/dom/dialogs';
import { byId } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { errorText } from '../../../../shared/text';
import { delay, nextFrame } from '../../../../shared/time';
import { showSaveStatus } from '../../shell/status_line';
import { reportUnwrittenEdits } from '../../shell/unwritten_edits';
import { lineEndOf, withLineEnd } from '../../yaml/line_ends';
import { documentOf } from '../../yaml/yaml_editor';
import { type FileType, isCancel } from './file_pickers';
import { askHostForFile, lookAtFile, rememberOpened } from './host_files';
import type { OpenedDocument } from './opened_document';
import { failedOpening, pickFile, readSave, reasonNotOpened, wireFileChoice } from './read_file';
import type { OpenedSave, SaveFile } from './save_state';

/** Heads what is told of a wrong account id. */
export const ID_ERROR = 'Steam/Epic ID Error';

/** A text made ready for the tools of a tab, and what keeps them from working with it; or why it is refused. */
export type Prepared = { text: string; problem?: string } | { refusal: string };

/** What a tab does in its own way as a file is opened. */
interface OpeningTab {
  readonly document: OpenedDocument;
  readonly types: FileType;
  /** The names of files that hold a text as it is; all others are encrypted. */
  readonly textExports: RegExp;
  readonly words: {
    /** Asks for a file where there is no dialog for it. */
    readonly request: string;
    readonly reading: string;
    readonly read: string;
    readonly decrypting: string;
    readonly decrypted: string;
    readonly hint?: string;
  };
  /** The account of a file; nothing when the user has to enter it first, which he was told. */
  accountFor(source: SaveFile, isEncrypted: boolean): string | undefined;
  prepare?(text: string): Prepared;
  /** Shows the text of the file that has just become the open one. The opening waits for a promise. */
  show(text: string, doc: Text): unknown;
  begun?(): void;
  refused?(reason: string, message: string): void;
  /** The user has kept the open file after all. */
  dropped?(): void;
  done?(source: SaveFile): void;
}

/** The way of a file from the disk into a tab. Every failure ends in the tab's status line and leaves the open file alone. */
export class Opening {
  /** Counts openings: only the newest one may still change the page. */
  private newest = 0;

  constructor(private readonly tab: OpeningTab) {}

  /** Binds the controls that open a file. `decrypt` opens the chosen one. */
  wire(decrypt: () => unknown): void {
    const { kind } = this.tab.document;
    wireFileChoice(kind, (choose) => this.openFrom(choose));
    onPress(byId(`decrypt-${kind}-btn`), () => void decrypt());
    onPress(
      byId(`${kind}-reopen-last-btn`),
      () => void this.openFrom(() => askHostForFile('reopenFile', kind)),
    );
  }

  /** Opens the chosen file as it is on the disk now, or asks for one. */
  openChosen(): Promise<void> {
    const { document, textExports, types, words } = this.tab;
    const { chosen } = document.state;
    return this.openFrom(async () => {
      if (!chosen) return pickFile(document.kind, types, words.request);
      const { newest } = this;
      this.tell(textExports.test(chosen.file.name) ? words.reading : words.decrypting);
      const found = await lookAtFile(chosen);
      // The user has opened another file meanwhile, or closed this one.
      if (newest !== this.newest) return null;
      if (found.state === 'read') return { ...chosen, file: found.file };
      // What was read before is older than what the game may have saved since.
      throw new Error(
        found.state === 'gone' ? 'The file is no longer there. Choose another.' : found.message,
      );
    });
  }

  /** Drops an opening that is under way. */
  drop(): void {
    this.newest++;
    this.tab.dropped?.();
  }

  /** Says why no file was opened. */
  refuse(line: string, reason: string, message = reason): void {
    this.tell(line, false);
    this.tab.refused?.(reason, message);
  }

  /** Opens what the user picks; a choice that is cancelled changes nothing. */
  private async openFrom(choose: () => Promise<SaveFile | null>): Promise<void> {
    try {
      const source = await choose();
      if (source) await this.open(source);
    } catch (error) {
      if (!isCancel(error)) this.refuse(`❌ ${errorText(error)}`, errorText(error));
    }
  }

  private async open(source: SaveFile): Promise<void> {
    const { tab } = this;
    const { document, words } = tab;
    withdrawMessage(ID_ERROR);
    if (!(await document.mayReplace())) return this.tell('');
    const givenUp = document.text();
    document.state.chosen = source;
    document.showNames();
    const isEncrypted = !tab.textExports.test(source.file.name);
    const account = tab.accountFor(source, isEncrypted);
    if (account === undefined) return;
    const id = isEncrypted ? account : '';
    const opening = ++this.newest;
    tab.begun?.();
    this.tell(id ? words.decrypting : words.reading, true, words.hint);
    // Shows that before the heavy work begins.
    await nextFrame();
    await nextFrame();
    const read = await readSave(source, id);
    // Reading a large reply, splitting it into lines and showing them would be one long pause.
    await delay(0);
    const text = read.ok ? withLineEnd(read.text, '\n') : '';
    const prepared = text.trim() && tab.prepare ? tab.prepare(text) : { text };
    const doc = documentOf('text' in prepared ? prepared.text : '');
    await delay(0);
    if (opening !== this.newest) return;
    if (!read.ok) return this.fail(read.message);
    if (!text.trim()) return this.fail('Decrypt succeeded, but no YAML content was returned.');
    if ('refusal' in prepared) return this.refuse(prepared.refusal, prepared.refusal);
    // The user may have gone on typing meanwhile.
    const mayReplace = await document.mayReplace(givenUp);
    if (opening !== this.newest) return;
    if (!mayReplace) {
      this.drop();
      return this.tell('');
    }
    const lineEnd = lineEndOf(read.text);
    const storedText = prepared.text.trim();
    this.become({ source, origin: source, id, known: [read.bytes], lineEnd, storedText });
    rememberOpened(source);
    const shown = tab.show(prepared.text, doc);
    reportUnwrittenEdits();
    await shown;
    if (opening !== this.newest) return;
    const done = id ? words.decrypted : words.read;
    this.tell(prepared.problem || done, !prepared.problem);
    tab.done?.(source);
  }

  /** File and account of the text that is shown next become the open file. */
  private become(save: OpenedSave): void {
    const { kind, state } = this.tab.document;
    state.opened = save;
    this.tab.document.showNames();
    byId(`${kind}-yaml-content`).hidden = false;
    showSaveStatus(`${kind}-encrypt-status`, '', true);
  }

  private fail(message: string): void {
    console.warn('[QELT] file not opened:', message);
    this.refuse(failedOpening(message), reasonNotOpened(message), message);
  }

  private tell(line: string, success = true, hint?: string): void {
    showSaveStatus(`${this.tab.document.kind}-decrypt-status`, line, success, hint);
  }
}
