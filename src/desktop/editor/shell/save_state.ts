/** A file that the user picked, and where it can be written back to. */
export interface ChosenFile {
  file: File;
  name: string;
  /** Where it lies on the PC, when a host opened it. */
  path: string;
  /** What the browser's own file dialog gives for writing back. */
  handle: FileSystemFileHandle | null;
}

/** The save whose text the editor holds. Name, path and handle belong to that text and to no other. */
export interface OpenedSave {
  name: string;
  path: string;
  handle: FileSystemFileHandle | null;
  /** False for a text export: encrypted bytes never replace one. */
  encrypted: boolean;
}

export const saveEditorState: {
  opened: OpenedSave | null;
  /** What "Decrypt" opens next; it stays, so that the same file can be opened again. */
  chosen: ChosenFile | null;
  /** A long operation that rewrites the save; others wait for its end. */
  isProcessing: boolean;
} = { opened: null, chosen: null, isProcessing: false };
