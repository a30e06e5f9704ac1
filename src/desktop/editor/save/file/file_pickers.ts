/** A kind of file as the browser's file dialogs list it. */
export interface FileType {
  description: string;
  accept: Record<string, string[]>;
}

/** The file dialogs that some browsers offer; through their handles a page can write a file back. */
interface FilePickers {
  showOpenFilePicker?(options: { types: FileType[] }): Promise<FileSystemFileHandle[]>;
  showSaveFilePicker?(options: { suggestedName: string; types: FileType[] }): Promise<FileSystemFileHandle>;
}

export function filePickers(): FilePickers {
  return window as FilePickers;
}

/**
 * Asks for leave to write a file that was opened to be read. Browsers only ask soon after a click,
 * so this comes before long work. A refusal shows in the writing itself.
 */
export async function askToWrite(handle: FileSystemFileHandle): Promise<void> {
  const { requestPermission } = handle as { requestPermission?(options: { mode: string }): Promise<string> };
  await requestPermission?.call(handle, { mode: 'readwrite' }).catch(() => undefined);
}

export function isCancel(error: unknown): boolean {
  return (error as Error).name === 'AbortError';
}
