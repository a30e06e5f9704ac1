import { byId, make } from '../../../../shared/dom/elements';
import { setText } from '../../../../shared/dom/status_text';
import { BUILDERS, elementsOfBuilders } from '../builders';
import { loadedFileNames, onGameData } from '../game_data';
import { chooseFolder, loadPickedFiles, loadPickedFolder } from './file_choice';
import { onApplicationMode } from './modes';

/** Puts the mode buttons and the card for loading files by hand on top of both builders. */
export function showDataControls(): void {
  for (const { tab, prefix } of BUILDERS) {
    const files = filesCard(prefix);
    byId(tab).prepend(modeButtons(prefix), files);
    onApplicationMode((mode) => {
      files.hidden = mode === 'simple';
    });
  }
  onGameData(updateFileList);
}

function modeButtons(prefix: string): HTMLElement {
  return make(
    'div',
    { class: 'actions mode-selector-toggles', role: 'group', 'aria-label': 'Mode', hidden: true },
    make('button', { id: `${prefix}simpleModeBtn`, type: 'button', text: 'Simple Mode' }),
    make('button', { id: `${prefix}advancedModeBtn`, type: 'button', text: 'Advanced Mode' }),
  );
}

function filesCard(prefix: string): HTMLElement {
  const id = (name: string) => prefix + name;
  const button = (text: string, attributes = {}) => make('button', { type: 'button', text, ...attributes });
  const input = { type: 'file', hidden: true };
  const fileButton = button('📁 Load JSON Files (Multiple)');
  const fileInput = make('input', { id: id('fileInput'), accept: '.json', multiple: true, ...input });
  const folderButton = button('📂 Load Folder (Recursive)', { id: id('folderButton') });
  const folderInput = make('input', { id: id('folderInput'), webkitdirectory: true, ...input });
  fileButton.addEventListener('click', () => fileInput.click());
  fileInput.addEventListener('change', () => void loadPickedFiles(fileInput));
  folderButton.addEventListener('click', () => void chooseFolder(folderInput));
  folderInput.addEventListener('change', () => void loadPickedFolder(folderInput));
  return make(
    'section',
    { class: 'card advanced-only', 'aria-label': 'Game data', hidden: true },
    make('div', { class: 'actions' }, fileButton, fileInput, folderButton, folderInput),
    make('p', { id: id('errorMessage'), class: 'bad', role: 'alert', hidden: true }),
    make(
      'details',
      { id: id('loadedFiles'), class: 'muted', hidden: true },
      make(
        'summary',
        {},
        make('span', { text: 'Loaded files:' }),
        ' ',
        make('span', { id: id('fileCount') }),
      ),
      make('p', { id: id('fileList'), 'data-i18n-skip': true }),
    ),
  );
}

/** Names the loaded files in both builders. */
function updateFileList(): void {
  const names = loadedFileNames();
  for (const count of elementsOfBuilders('fileCount')) setText(count, String(names.length));
  for (const list of elementsOfBuilders('fileList')) setText(list, names.join(', '));
  for (const box of elementsOfBuilders('loadedFiles')) box.hidden = !names.length;
}
