import { updateDataStatusIndicator } from '../../shell/data_status';
import { gameData, loadedFileNames } from '../game_data';
import { automaticLoadEnded, lastSource, loadMissingData } from './auto_load';
import { isFileOfKey, PACK4_FILES } from './file_set';
import { addGameData, missingFiles, showDataStatus, watchForOtherLoad } from './loading';
import { hasPack4 } from './pack4_roots';
import { filesFrom } from './sources';

const NAMES = ['classmod_robodealer', 'char_robodealer', 'classmod_corpohacker', 'char_corpohacker'];
/** As the type of a part, `{404:12}`, or of the item with which a line begins. */
const NUMBERS = /(?<![a-z\d_])40[24]\s*:|^\s*"?40[24]"?\s*,/m;

/** Whether a text, such as an item code, may speak of one of these class mods. */
export function textMightReferencePack4ClassMod(text: unknown): boolean {
  const lower = String(text ?? '').toLowerCase();
  return (
    NAMES.some((name) => lower.includes(name)) ||
    (lower.includes('robo_dealer') && lower.includes('classmod')) ||
    NUMBERS.test(lower)
  );
}

/** Whether the game data hold the add-on's class mods. */
export const isPack4Loaded = () => hasPack4(gameData());

let loading: Promise<boolean> | undefined;

/** Loads the add-on's files unless they are there already; answers whether they are. */
export function ensurePack4RavorLoaded(): Promise<boolean> {
  if (isPack4Loaded()) return Promise.resolve(true);
  loading ??= loadPack4().finally(() => {
    loading = undefined;
  });
  return loading;
}

async function loadPack4(): Promise<boolean> {
  await automaticLoadEnded();
  if (isPack4Loaded()) return true;
  const source = lastSource();
  if (!source) {
    console.warn('Pack4 Ravor load skipped: proxy base URL not set (load core Ravor from network first).');
    return false;
  }
  // The automatic load comes back for what it lacks.
  if (missingFiles()?.length !== 0) return loadMissingData().then(isPack4Loaded);
  updateDataStatusIndicator('Loading DLC (pak 4) Ravor data…', 'loading');
  const isThere = (key: string) => loadedFileNames().some((name) => isFileOfKey(name, key));
  // An inventory of the add-on that is there already lacks these class mods, so it comes anew.
  const missing = PACK4_FILES.filter(({ key }) => key === 'inv4' || !isThere(key));
  const files = filesFrom(source, missing).map((file) => ({
    ...file,
    isNeeded: isFileOfKey(file.name, 'inv4'),
  }));
  const isOvertaken = watchForOtherLoad();
  await addGameData(files).catch((error) => console.error('ensurePack4RavorLoaded:', error));
  const isLoaded = isPack4Loaded();
  if (isOvertaken()) return isLoaded;
  if (isLoaded) showDataStatus();
  else updateDataStatusIndicator('Pack4 Ravor load failed', 'error');
  return isLoaded;
}
