/** Records that the PC's host keeps or answers. The page copes with every field that may be absent. */

/** Saved Items: the user's own item codes, kept whole in one document. */
export interface SavedItemsFile {
  version: 1;
  bookmarks: SavedItem[];
  /** Folder paths such as "Weapons / Shotguns", also of empty folders. */
  folders: string[];
}

interface SavedItem {
  id: string;
  name: string;
  /** The item's folder path. */
  group: string;
  /** One serial a line. */
  serial: string;
  source: string;
  listing: string;
  type: string;
  manufacturer: string;
  rarity: string;
  creator: string;
  classification: string;
  url: string;
  tags: string[];
  notes: string;
  dorvane_validator: string;
  dorvane_validator_detail: string;
  image_url: string;
  image_source: string;
  image_serial_hash: string;
  source_name: string;
  name_source: string;
  decoded_identity: Record<string, unknown>;
  created_at: string;
  updated_at: string;
}

/** One row of the merged item-code catalogue. */
export interface CatalogEntry {
  id: string;
  name?: string;
  serial?: string;
  base85?: string;
  code?: string;
  source?: string;
  sources?: string[];
  listing?: string;
  classification?: string;
  dorvane_validator?: string;
  dorvane_validator_detail?: string;
  type?: string;
  category?: string;
  manufacturer?: string;
  rarity?: string;
  character_class?: string;
  element?: string;
  damage_type?: string;
  creator?: string;
  item_level?: number | string;
  tags?: string[] | string;
  red_text?: string[];
  perk_lines?: string[];
  url?: string;
  image_url?: string;
  notes?: string;
  catalog_parameters?: Record<string, unknown>;
  votes?: number;
  dlc?: string | string[];
  content?: string | string[];
  decoded_identity?: Record<string, string>;
  deserialized?: string;
}

export interface Catalog {
  entries: CatalogEntry[];
  filters?: Partial<
    Record<'types' | 'manufacturers' | 'rarities' | 'dlcs' | 'creators' | 'levels', (string | number)[]>
  >;
  counts?: Partial<Record<'merged' | 'lootlemon' | 'custom' | 'ryx' | 'duplicatesCollapsed', number>>;
  warnings?: string[];
}

/** One item of a player's inventory as the game reports it. */
export interface InventoryEntry {
  serial?: string;
  origin?: string;
  slot?: number;
  backpack_index?: number;
  label?: string;
  display_name?: string;
  summary?: string;
  category?: string;
  item_type?: string;
  character_class?: string;
  manufacturer?: string;
  rarity?: string;
  set?: string;
  level?: number;
  damage_type?: string;
  element?: string;
  red_text?: string[];
  perk_lines?: string[];
  description_lines?: string[];
  meta_source?: string;
  card_ok?: boolean;
  card_name?: string;
}

export interface InventorySnapshot {
  version: 1;
  saved_at: string;
  reading: string;
  truncated: boolean;
  equipped: InventoryEntry[];
  backpack: InventoryEntry[];
}

export interface FavoriteActors {
  version: 1;
  /** By actor key, in the order in which they were added. */
  favorites: Record<string, { label: string; note: string; created_at: string; updated_at: string }>;
}

export interface TravelFavorites {
  version: 1;
  /** By "map:ID" or "station:ID". */
  favorites: Record<
    string,
    {
      kind: string;
      id: string;
      world: string;
      label: string;
      note: string;
      created_at: string;
      updated_at: string;
    }
  >;
}

export interface WalkthroughSettings {
  dismissed?: boolean;
  appVersion?: string;
  dontShowAgain?: boolean;
}

/** Preferences of the editor; the desktop tools keep their game folder in the same record. */
export interface EditorPrefs {
  steamId?: string;
  lastSaveFile?: string;
  lastProfileFile?: string;
  sdkModsPath?: string;
}

export type EditorFileKind = 'save' | 'profile';

/** A file that the host opened for the editor. */
export interface EditorFile {
  name: string;
  path: string;
  base64: string;
  steamId?: string;
  prefs?: EditorPrefs;
  canceled?: boolean;
}

export interface UpdateState {
  status?: 'idle' | 'available' | 'progress' | 'downloaded' | 'error' | 'none' | (string & {});
  message?: string;
  error?: string;
  progress?: { percent?: number };
}

interface InstalledMod {
  status?: 'current' | 'different' | 'missing' | 'not_detected' | (string & {});
  available?: boolean;
  message?: string;
  path?: string;
  matchesBundled?: boolean;
}

/** What the host found of the mod loader and the mods that need it. */
interface ModLoaderFacts {
  hasRez2?: boolean;
  rez2Present?: boolean;
  sdkPresent?: boolean;
  rez2?: { ok?: boolean; present?: boolean; message?: string; displayVersion?: string };
  requiredMods?: { mods?: { moduleName: string; installed: boolean; enabled: boolean }[] };
}

export interface ModDetection extends ModLoaderFacts {
  /** The game's sdk_mods folder. */
  path?: string;
  installedSdkmod?: InstalledMod;
  /** The mod is in that folder; hosts say it by either name. */
  qeltInstalled?: boolean;
  hasQelt?: boolean;
  canceled?: boolean;
}

interface ReleaseManifest {
  package_version?: string;
  sdkmod_version?: string;
  desktop_version?: string;
  app_version?: string;
  manual_zip_download_url?: string;
}

interface Check {
  ok?: boolean;
  message?: string;
}

export interface VersionInfo extends ModLoaderFacts {
  appVersion?: string;
  packageVersion?: string;
  sdkmodVersion?: string;
  resourcesVersion?: string;
  sdkRequired?: string;
  sdkRequiredUrl?: string;
  bundledSdkmod?: { available?: boolean; sha256?: string; sha?: string };
  installedSdkmod?: InstalledMod;
  localManifest?: ReleaseManifest;
  local?: ReleaseManifest;
  remote?: ReleaseManifest;
  remoteManifest?: ReleaseManifest;
  updateState?: UpdateState;
  updater?: UpdateState;
  desktopUpdateAvailable?: boolean;
  /** The same by the name that some hosts use. */
  electronUpdateAvailable?: boolean;
  packageUpdateAvailable?: boolean;
  updateAvailable?: boolean;
  packageBuildChanged?: boolean;
  loadedSdk?: { status?: string; message?: string };
  shiftIntegration?: Check & { conflicts?: string[] };
  desktopPriority?: { pak?: Check; runtime?: Check };
  sdkTarget?: { path?: string; running?: boolean };
  platform?: string;
  osRelease?: string;
  packaged?: boolean;
  runtimeVersion?: string;
}

export interface UpdateCheck extends VersionInfo {
  latestUrl?: string;
  desktopInstallerUrl?: string;
  electronInstallerUrl?: string;
  manualZipUrl?: string;
}

export interface DataRefresh {
  soft?: boolean;
  offline?: boolean;
  statusLine?: string;
  dataVersion?: string;
  publishedAt?: string;
  checkedAt?: string;
  manifestUrl?: string;
  updated?: string[];
  skipped?: string[];
  failed?: string[];
  warnings?: string[];
  updatedCount?: number;
  skippedCount?: number;
  failedCount?: number;
  cacheDir?: string;
  /** The host's own refresh at start-up. */
  quiet?: boolean;
}

export interface DataStatus extends DataRefresh {
  lastRefresh?: DataRefresh;
  cachedManifest?: { data_version_label?: string };
  bundledManifest?: { data_version_label?: string };
  cachedCount?: number;
  knownFileCount?: number;
}

export interface CacheInfo {
  path?: string;
  fileCount?: number;
  bytes?: number;
}

export interface MobileGatewayInfo {
  enabled: boolean;
  port: number;
  pairingCode: string;
  /** IPv4 addresses of the PC in its own network, best first. */
  lanAddresses: string[];
  lastError: string;
  computerName?: string;
}

export interface RemoteLink {
  enabled: boolean;
  connected: boolean;
  lastError: string;
}

export interface FailureReporting {
  enabled: boolean;
  includeDumps: boolean;
}

/** The host's answer about a replay that is set up by editing the save. */
export interface SaveReplayStatus {
  state?: string;
  active?: boolean;
  mission?: string;
  checkpoint?: number;
  backupAvailable?: boolean;
  bookmarks?: { id: string; name: string; mission: string; world: string; exactLocation: boolean }[];
}

/** The item code that a user sends to the outside catalogue. */
export interface CodeSubmission {
  listing: string;
  dlc: string;
  name: string;
  creator: string;
  type: string;
  category: string;
  rarity: string;
  base85: string;
  deserialized: string;
  notes: string;
  imagePath?: string;
  imageBase64?: string;
  imageName?: string;
  imageType?: string;
  imageSize?: number;
}
