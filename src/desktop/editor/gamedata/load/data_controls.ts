import { byId } from '../../../../shared/dom/elements';
import { setText } from '../../../../shared/dom/status_text';
import { BUILDERS, elementsOfBuilders } from '../builders';
import { loadedFileNames, onGameData } from '../game_data';
import { chooseFolder, loadPickedFiles, loadPickedFolder } from './file_choice';

/** Binds the controls by which both builders load files that the user picks. */
export function wireDataControls(): void {
  for (const { prefix } of BUILDERS) {
    const fileInput = byId<HTMLInputElement>(`${prefix}fileInput`);
    const folderInput = byId<HTMLInputElement>(`${prefix}folderInput`);
    byId(`${prefix}fileButton`).addEventListener('click', () => fileInput.click());
    fileInput.addEventListener('change', () => void loadPickedFiles(fileInput));
    byId(`${prefix}folderButton`).addEventListener('click', () => void chooseFolder(folderInput));
    folderInput.addEventListener('change', () => void loadPickedFolder(folderInput));
  }
  onGameData(updateFileList);
}

/** Names the loaded files in both builders. */
function updateFileList(): void {
  const names = loadedFileNames();
  for (const count of elementsOfBuilders('fileCount')) setText(count, String(names.length));
  for (const list of elementsOfBuilders('fileList')) setText(list, names.join(', '));
  for (const box of elementsOfBuilders('loadedFiles')) box.hidden = !names.length;
}
