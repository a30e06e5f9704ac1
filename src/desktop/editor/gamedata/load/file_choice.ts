import { errorText } from '../../../../shared/text';
import { isCancel } from '../../save/file/file_pickers';
import { loadGameData, type PickedFile } from './loading';
import { hideError, showError } from './messages';
import { setApplicationMode } from './modes';

const NO_FILES = 'No JSON files found in selected folder';

const isJson = ({ name }: { name: string }) => /\.json$/i.test(name);

/** Loads the files of a file input. All must be sound. */
export async function loadPickedFiles(input: HTMLInputElement): Promise<void> {
  const files = [...(input.files ?? [])].map((file): PickedFile => ({ file }));
  // The same files can be picked again, after they were mended.
  input.value = '';
  if (files.length && (await loadGameData(files, { allOrNothing: true }))) setApplicationMode('simple');
}

/** Loads the files of a folder input, for browsers without a chooser of folders. */
export async function loadPickedFolder(input: HTMLInputElement): Promise<void> {
  const files = [...(input.files ?? [])].filter(isJson);
  const isPicked = Boolean(input.files?.length);
  input.value = '';
  if (!isPicked) return;
  if (!files.length) {
    showError(NO_FILES);
    return;
  }
  const picked = files.map((file): PickedFile => ({ file, path: file.webkitRelativePath }));
  if (await loadGameData(picked, { allOrNothing: true })) setApplicationMode('simple');
}

interface FolderPicker {
  showDirectoryPicker?(): Promise<FileSystemDirectoryHandle>;
}

/** Lets the user choose a folder and loads what it holds; files that can't be read are left out. */
export async function chooseFolder(input: HTMLInputElement): Promise<void> {
  const { showDirectoryPicker } = window as FolderPicker;
  if (!showDirectoryPicker) {
    input.click();
    return;
  }
  try {
    const files = await filesIn(await showDirectoryPicker());
    hideError();
    if (files.length) await loadGameData(files, { isFolder: true });
    else showError(NO_FILES);
  } catch (error) {
    if (!isCancel(error)) showError(`Error selecting folder: ${errorText(error)}`);
  }
}

async function filesIn(folder: FileSystemDirectoryHandle, path = ''): Promise<PickedFile[]> {
  const files: PickedFile[] = [];
  for await (const entry of folder.values()) {
    const place = `${path}${entry.name}`;
    if (entry.kind === 'directory')
      files.push(...(await filesIn(entry as FileSystemDirectoryHandle, `${place}/`)));
    else if (isJson(entry))
      files.push({ file: await (entry as FileSystemFileHandle).getFile(), path: place });
  }
  return files;
}
