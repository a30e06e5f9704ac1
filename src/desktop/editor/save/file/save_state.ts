import type { EditorFileKind } from '../../../../bridges/host_records';
import type { LineEnd } from '../../yaml/line_ends';

/** A file that the user picked, and where it can be written back to. */
export interface SaveFile {
  kind: EditorFileKind;
  file: File;
  /** Where it lies on the PC, when a host opened it. */
  path: string;
  /** What the browser's own file dialog gives for writing back. */
  handle: FileSystemFileHandle | null;
}

/** The files that a tab works with. */
export interface FileState {
  opened: OpenedSave | null;
  /** What "Decrypt" opens next; it stays, so that the same file can be opened again. */
  chosen: SaveFile | null;
}

/** The save whose text the editor holds. File and account belong to that text and to no other. */
export interface OpenedSave {
  source: SaveFile;
  /** The save's own file, which the user has chosen. Once the text is written elsewhere, `source` is that place. */
  origin: SaveFile;
  /** The account the file is encrypted for; empty for a text export, which encrypted bytes never replace. */
  id: string;
  /**
   * What was read, written and handed out here, also what a host was to write and gave no answer about. Anything else
   * in the file is by the game.
   */
  known: Uint8Array[];
  /** When it was last handed out as a download, which the user puts in the file's place (ms). */
  downloadedAt?: number;
  /** What ends the file's lines. On the page it is always a line feed. */
  lineEnd: LineEnd;
  /** The text, without blank ends, as it was last opened or written. */
  storedText: string;
}

/** Whether the text is written to another place than the file that was opened. */
export const isMoved = ({ source, origin }: OpenedSave) =>
  source.path !== origin.path || source.handle !== origin.handle;

/** An encrypted save on its way to the disk. */
export interface Writing {
  bytes: Uint8Array<ArrayBuffer>;
  /** The account it is encrypted for. */
  id: string;
  /** The save whose text was encrypted; another one may be open by now. */
  save: OpenedSave;
  /** What the file is to be called. */
  name: string;
}

export const saveEditorState: FileState & {
  /** A long operation that rewrites the save; others wait for its end. */
  isProcessing: boolean;
} = { opened: null, chosen: null, isProcessing: false };
