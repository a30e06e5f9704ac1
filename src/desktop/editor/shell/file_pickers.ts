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

export function isCancel(error: unknown): boolean {
  return (error as Error).name === 'AbortError';
}
