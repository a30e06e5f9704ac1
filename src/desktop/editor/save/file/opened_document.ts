import type { EditorFileKind } from '../../../../bridges/host_records';
import { confirmAction } from '../../../../shared/dom/dialogs';
import { all, byId, maybeById } from '../../../../shared/dom/elements';
import { setText } from '../../../../shared/dom/status_text';
import { showSaveStatus } from '../../shell/status_line';
import type { PendingChanges } from './pending_changes';
import type { FileState } from './save_state';

const WAITING = '⏳ Waiting for your last change of the open file...';

/** What a tab brings along for the file whose text it holds. */
interface DocumentTab {
  readonly kind: EditorFileKind;
  readonly state: FileState;
  /** The changes of the text that wait for a service. */
  readonly changes: PendingChanges;
  read(): string;
  /** Lets every change that is held back land in the text. */
  complete?(): void;
}

/**
 * The file whose text a tab holds: a save or a profile. Both are opened by an `Opening`, written by `writeOut`, and
 * guarded here.
 */
export class OpenedDocument {
  readonly kind: EditorFileKind;
  readonly state: FileState;

  constructor(private readonly tab: DocumentTab) {
    this.kind = tab.kind;
    this.state = tab.state;
  }

  /** The text as it stands; empty without a file. */
  text(): string {
    return this.tab.read();
  }

  /** The text as the user means it: with what is held back, and what still waits for a service. */
  async landedText(): Promise<string> {
    await this.tab.changes.landed();
    this.tab.complete?.();
    return this.text();
  }

  /**
   * Whether the text differs from what was last opened or written, or is about to. A code that was refused counts too:
   * it may be the work of minutes.
   */
  hasUnwrittenEdits(): boolean {
    const { opened } = this.state;
    if (!opened) return false;
    const holdsCode = all(`#${this.kind}-editor-tab [data-unwritten]`).length > 0;
    return this.tab.changes.any() || holdsCode || this.text().trim() !== opened.storedText;
  }

  /**
   * Asks before changes get lost that were never written, unless the user has given up this very text. What still waits
   * for a service belongs to that text too.
   */
  async mayReplace(givenUp?: string): Promise<boolean> {
    if (this.tab.changes.any()) showSaveStatus(`${this.kind}-decrypt-status`, WAITING, true);
    const text = await this.landedText();
    if (!this.hasUnwrittenEdits() || text === givenUp) return true;
    const message = '⚠ Your changes to the open file are not written yet. Opening a file discards them.';
    return confirmAction({ message, action: 'Discard changes', danger: true });
  }

  /** Shows which file "Decrypt" opens next, and whose text stands in the editor. */
  showNames(): void {
    const { chosen, opened } = this.state;
    setText(maybeById(`${this.kind}-file-name-text`), chosen?.file.name ?? '');
    byId(`${this.kind}-file-selected-name`).hidden = !chosen;
    setText(maybeById(`${this.kind}-opened-name`), opened?.source.file.name ?? '');
  }
}
