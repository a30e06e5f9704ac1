import { publish } from '../../../../shared/publish';
import { errorText } from '../../../../shared/text';
import { delay } from '../../../../shared/time';
import { updateDataStatusIndicator } from '../../shell/data_status';
import { runsInHost } from '../addresses';
import { LOAD_LIST } from './file_set';
import {
  addGameData,
  loadGameData,
  missingFiles,
  nextLoadNumber,
  showDataStatus,
  watchForOtherLoad,
} from './loading';
import { showError, showLoadingBlock } from './messages';
import { showMissingData } from './missing_notice';
import { type DataSource, filesFrom, findSource, lackingFile } from './sources';

let source: DataSource | null = null;

/** The source that the last automatic load took. */
export const lastSource = () => source;

/** Pauses before the next tries, in seconds. After the last one only the user asks again, or a line that is back. */
const PAUSES = [1, 2, 4, 8, 15, 30, 60, 60, 60];

/** Until so many tries have failed, the page only says in its header that something is missing. */
const QUIET_TRIES = 2;

let loading: Promise<void> | undefined;
let tries = 0;
let nextTry: ReturnType<typeof setTimeout> | undefined;
/** The automatic load's place among all loads: whatever the user picks after its beginning stays. */
let number = 0;

/** Whether the page has all the data that it looked for, or those that the user picked in their place. */
const isWhole = () => missingFiles()?.length === 0;

/** Waits for the automatic load, if one is under way. */
export const automaticLoadEnded = () => loading;

/** Loads what is not there: all the game's files, or those that have not come. Answers whether they are whole then. */
export async function loadMissingData(): Promise<boolean> {
  tries = 0;
  await tryAgain();
  return isWhole();
}

const tryAgain = () =>
  loading ?? (isWhole() ? undefined : run(missingFiles() ? addMissingFiles : findAndLoad));

/** Does one try, and plans the next one as long as something is missing. */
function run(attempt: () => Promise<void>): Promise<void> {
  clearTimeout(nextTry);
  const current = attempt().finally(() => {
    if (loading !== current) return;
    loading = undefined;
    if (isWhole()) return;
    const pause = PAUSES[tries++];
    if (pause) nextTry = setTimeout(tryAgain, pause * 1000);
    if (tries > QUIET_TRIES) showMissingData();
  });
  loading = current;
  return current;
}

async function addMissingFiles(): Promise<void> {
  await addGameData(missingFiles() ?? []).catch((error) => console.error('Missing game data:', error));
  showDataStatus();
}

/** Finds the nearest source of the game's files and loads them all. */
function autoLoadRavorData(): Promise<void> {
  number = nextLoadNumber();
  tries = 0;
  return run(findAndLoad);
}

async function findAndLoad(): Promise<void> {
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
    await loadGameData(files, { isWholeSet, number });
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
  addEventListener('online', loadMissingData);
  document.addEventListener('visibilitychange', () => document.hidden || loadMissingData());
  for (let ticks = 0; location.protocol === 'file:' && !runsInHost(); ticks++) {
    if (ticks === HOST_TICKS) {
      console.warn(
        'Auto-load disabled: file:// protocol detected. Please use a web server or manually load files.',
      );
      showMissingData();
      return;
    }
    await delay(HOST_TICK);
  }
  await autoLoadRavorData();
}
