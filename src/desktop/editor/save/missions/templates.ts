import { addressOf } from '../../../../shared/addresses';
import { runsInHost } from '../../gamedata/addresses';
import { gameManifests } from '../../gamedata/game_data';
import { tryParse } from '../../yaml/kept_parse';
import { isRecord } from '../../yaml/yaml_document';
import {
  augmentMissionTemplatesWithRavorStubs,
  type MissionSources,
  type MissionTemplates,
  templateMissionsetKeys,
} from './merges';
import embedded from './missions.yaml?raw';

/** A hosted copy with fewer sets is taken for a broken one. */
const FEWEST_HOSTED_SETS = 30;
const TIME_LIMIT = 10_000;
const TEMPLATE_FILE = ['VuzedItems', 'data', 'missions.yaml'];
/** Where the desktop host keeps the files that it does not pack. */
const UNPACKED_FOLDER = 'app.unpacked';

/** File access that the app around the page may offer. */
interface HostFiles {
  getAppPath(): Promise<string>;
  getResourcesPath(): Promise<string>;
  fileExists(path: string): Promise<boolean>;
  readFile(path: string): Promise<string>;
}

type Loading = Promise<MissionTemplates | null>;

/** The embedded copy, or the last sound hosted one. Shared, so never changed. */
let MISSIONSETS: MissionTemplates | null = null;

/** The missions of the loaded game data. */
export const gameMissions = () => gameManifests()?.RAVOR_MISSION_MANIFEST ?? null;

/** The newest templates and the game's missions, for an operation that completes missions. Never fails. */
export async function loadMissionSources(): Promise<MissionSources> {
  const templates = await getMissionTemplateDataForMerge();
  const manifest = gameMissions();
  return { templates: augmentMissionTemplatesWithRavorStubs(templates, manifest), manifest };
}

async function getMissionTemplateDataForMerge(): Loading {
  const address = addressOf('missionTemplates');
  const fresh = await fetchCopy(address && `${address}?cb=${Date.now()}`, 'no-store');
  if (templateMissionsetKeys(fresh).length >= FEWEST_HOSTED_SETS) MISSIONSETS = fresh;
  // A host that has just kept the user waiting is not asked again.
  return loadMissionData(async () => fresh);
}

/** The templates from the nearest source that has some. */
export async function loadMissionData(hosted = () => fetchCopy(addressOf('missionTemplates'))): Loading {
  MISSIONSETS ??= readTemplates(embedded);
  if (MISSIONSETS) return MISSIONSETS;
  const folders = location.protocol === 'file:' ? [] : ['/', '../', ''];
  const onSite = folders.map((folder) => () => fetchCopy(folder + TEMPLATE_FILE.join('/')));
  for (const source of [readHostFile, hosted, ...onSite]) {
    const templates = await source().catch(() => null);
    if (templates) return templates;
  }
  console.warn('[Preset] Could not load missions.yaml from any path');
  return null;
}

/** Null for a text that holds no mission set, such as a server's error page. */
function readTemplates(text: string): MissionTemplates | null {
  const parsed = tryParse(text);
  const templates = parsed.ok && isRecord(parsed.document) ? parsed.document : null;
  return templateMissionsetKeys(templates).length ? templates : null;
}

async function fetchCopy(address: string, cache: RequestCache = 'default'): Loading {
  if (!address) return null;
  try {
    const reply = await fetch(address, { cache, signal: AbortSignal.timeout(TIME_LIMIT) });
    return reply.ok ? readTemplates(await reply.text()) : null;
  } catch {
    return null;
  }
}

async function readHostFile(): Loading {
  const host = (globalThis as { electronAPI?: HostFiles }).electronAPI;
  if (!runsInHost() || !host?.fileExists) return null;
  const app = await host.getAppPath();
  const resources = await host.getResourcesPath();
  const separator = `${app}${resources}`.includes('\\') ? '\\' : '/';
  for (const folder of [[resources, UNPACKED_FOLDER], [app], [app, '..']]) {
    const path = [...folder, ...TEMPLATE_FILE].join(separator);
    const text = folder[0] && (await host.fileExists(path)) && (await host.readFile(path));
    if (text) return readTemplates(text);
  }
  return null;
}
