import { publish } from '../../../../shared/publish';
import { errorText } from '../../../../shared/text';
import { delay } from '../../../../shared/time';
import { updateDataStatusIndicator } from '../../shell/data_status';
import { runsInHost } from '../addresses';
import { LOAD_LIST } from './file_set';
import { loadGameData, nextLoadNumber, watchForOtherLoad } from './loading';
import { showError, showLoadingBlock } from './messages';
import { setApplicationMode } from './modes';
import { type DataSource, filesFrom, findSource, lackingFile } from './sources';

let source: DataSource | null = null;

/** The source that the last automatic load took. */
export const lastSource = () => source;

let automaticLoad: Promise<void> | undefined;

/** Waits for the automatic load, if one is under way. */
export const automaticLoadEnded = () => automaticLoad;

/** Finds the nearest source of the game's files and loads them all. */
function autoLoadRavorData(): Promise<void> {
  automaticLoad = findAndLoad();
  return automaticLoad;
}

async function findAndLoad(): Promise<void> {
  const number = nextLoadNumber();
  const isOvertaken = watchForOtherLoad();
  try {
    const found = await findSource();
    if (found) source = { address: found.address, isProxy: found.isProxy };
    // The search can take long, and files that the user picked meanwhile are the ones they want.
    if (isOvertaken()) return;
    if (!found) {
      console.error(
        '[Trueforge] No local Ravor proxy or VuzedItems/ JSON found, and ALLOW_REMOTE_RAVOR_FALLBACK is false. Load Ravor via folder picker or serve VuzedItems next to the app.',
      );
      const lacking = await lackingFile();
      if (isOvertaken()) return;
      updateDataStatusIndicator(
        lacking ? `Ravor JSON not loaded (${lacking} is missing)` : 'Ravor JSON not loaded (no local source)',
        'error',
      );
      showLoadingBlock(
        lacking
          ? `Ravor data not loaded: ${lacking} is missing beside the game's other files.`
          : 'Ravor data not loaded: no bundled VuzedItems/ and remote fallback disabled.',
        'warning',
      );
      return;
    }
    const files = filesFrom(found, LOAD_LIST).map((file) => ({
      ...file,
      answer: found.answers.get(file.name),
    }));
    const isWholeSet = location.protocol.startsWith('http');
    if (await loadGameData(files, { isWholeSet, number })) setApplicationMode('simple');
  } catch (error) {
    console.error('Auto-load failed:', error);
    showError(`Auto-load failed: ${errorText(error)}. Please load files manually.`);
    updateDataStatusIndicator('Ravor data auto-load failed', 'error');
  }
}

const HOST_TICK = 50;
const HOST_TICKS = 200;

/** Starts the automatic load. A page opened from a file first waits for the host that may be opening it. */
export async function scheduleTrueforgeRavorAutoLoad(): Promise<void> {
  publish({ runVuzedRavorAutoLoadFromNetwork: autoLoadRavorData });
  for (let ticks = 0; location.protocol === 'file:' && !runsInHost(); ticks++) {
    if (ticks === HOST_TICKS) {
      console.warn(
        'Auto-load disabled: file:// protocol detected. Please use a web server or manually load files.',
      );
      return;
    }
    await delay(HOST_TICK);
  }
  await autoLoadRavorData();
}
