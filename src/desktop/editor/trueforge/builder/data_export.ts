import { download } from '../../../../shared/dom/download';
import { setLine } from '../../../../shared/dom/status_text';
import { errorText } from '../../../../shared/text';
import { breather, delay } from '../../../../shared/time';
import { gameData, loadedFileNames } from '../../gamedata/game_data';
import { showError } from '../../gamedata/load/messages';
import { builderEl, type TrueforgeInstance } from '../instances';
import { parsedDataFile } from './parsed_data';

const MESSAGE_TIME = 3000;

/** Hands the user the loaded game data as one file. */
export async function exportParsedData(instance: TrueforgeInstance): Promise<void> {
  const data = gameData();
  if (!data?.rootDefinitions.length) {
    showError('No data to export. Please load JSON files first.');
    return;
  }
  try {
    const { name, pieces } = parsedDataFile(data, loadedFileNames(), new Date());
    download(name, await blobOf(pieces), 'application/json');
    void confirm(
      instance,
      `✅ Data exported successfully! (${data.rootDefinitions.length} root definitions)`,
    );
  } catch (error) {
    console.error('Export error:', error);
    showError(`Error exporting data: ${errorText(error)}`);
  }
}

async function blobOf(pieces: Iterable<string>): Promise<Blob> {
  const breathe = breather();
  const done: Blob[] = [];
  let text = '';
  for (const piece of pieces) {
    text += piece;
    const pause = breathe();
    if (!pause) continue;
    done.push(new Blob([text]));
    text = '';
    await pause;
  }
  return new Blob([...done, text]);
}

async function confirm(instance: TrueforgeInstance, message: string): Promise<void> {
  const box = builderEl(instance, 'errorMessage');
  setLine(box, message, 'ok');
  box.hidden = false;
  await delay(MESSAGE_TIME);
  // An error may have taken its place.
  if (box.classList.contains('ok')) box.hidden = true;
}
