import { type Refused, type Unknown, unknownOutcome, wasNotSent } from '../shared/outcome';
import { errorText, textOf } from '../shared/text';
import { withTimeLimit } from '../shared/time';
import type { ActionRequest } from './game_contract';
import type {
  CacheInfo,
  Catalog,
  CodeSubmission,
  DataRefresh,
  DataStatus,
  EditorFile,
  EditorFileKind,
  EditorPrefs,
  FailureReporting,
  FavoriteActors,
  InventorySnapshot,
  MobileGatewayInfo,
  ModDetection,
  RemoteLink,
  SavedItemsFile,
  SaveReplayStatus,
  TravelFavorites,
  UpdateCheck,
  UpdateState,
  VersionInfo,
  WalkthroughSettings,
} from './host_records';

export type * from './host_records';

/** A request to the running game, by way of the PC's host. */
export interface BridgeRequest {
  method?: 'GET' | 'POST';
  path: '/status' | '/quick_menu' | '/action';
  payload?: ActionRequest;
  timeoutMs?: number;
  /** Hashes of the status texts that a phone holds already. */
  mobileStatusHashes?: string[];
}

interface BridgeReply {
  status?: number;
  data?: Record<string, unknown>;
}

/** A document that the host keeps, as it is stored now. */
interface Stored<Document> {
  data?: Document;
  warnings?: string[];
}

interface Verdict {
  status?: string;
  summary?: string;
  output?: string;
  total?: number;
  results?: { status?: string; message?: string }[];
}

type Values = Record<string, unknown>;

/**
 * What the desktop tools may ask of their host: arguments, and the fields of the answer beside its `ok` and
 * `message`. Promises and the forms of a failure are added by `QeltHost` and `callHost`.
 */
export interface HostMethods {
  // the running game, item cards, save replay
  bridgeRequest(request: BridgeRequest): BridgeReply;
  nativeItemPreview(
    serial: string,
    expanded?: boolean,
    layout?: 'compact',
  ): {
    offline?: boolean;
    serial?: string;
    session?: string;
    image?: { base64: string; layout?: 'expanded' | 'compact'; warnings?: string[] };
    widget?: Record<string, string | number>;
  };
  beginNativePreview(): unknown;
  itemCardImages(serials: string[]): {
    items?: { serial: string; image: string; itemCard?: { name?: string } }[];
  };
  captureNativeCard(card: Values): { base64?: string };
  saveNativeCardScreenshot(card: Values): { path?: string; cancelled?: boolean };
  serialCardResolve(request: { serials: string[]; clearCache?: boolean }): {
    cards?: { ok?: boolean; message?: string; serial?: string; card?: Values }[];
  };
  saveReplay(action: string, payload: Values): SaveReplayStatus;

  // serial tools, code catalogue, community library
  serialToolsConvert(text: string): {
    serialized?: string;
    deserialized?: string;
    breakdown?: string;
    parts_breakdown?: string;
  };
  serialDecodeCheck(request: { text: string; level: number }): {
    results?: { ok?: boolean; message?: string }[];
  };
  validatorBasic(text: string): Verdict;
  validatorBulk(text: string): Verdict;
  bl4PartsBreakdown(serial: string): { breakdown?: string };
  loadBl4Catalog(): Catalog;
  refreshRyxCatalog(): Catalog & { refreshed?: number };
  submitRyxCode(submission: CodeSubmission): {
    endpoint?: string;
    status?: number;
    editUrl?: string;
    published?: boolean;
    data?: unknown;
    rawText?: string;
  };
  communityFolders(action: string, payload?: Values): Values;
  openDeveloperPortal(): unknown;

  // documents kept on the PC
  loadSerialBookmarks(): Stored<SavedItemsFile>;
  saveSerialBookmarks(document: SavedItemsFile): Stored<SavedItemsFile>;
  previewSaveItems(request: { retry: boolean; account: string; file?: EditorFile }): {
    canceled?: boolean;
    needsAccount?: boolean;
    name?: string;
    level?: number;
    backpack?: number;
    equipped?: number;
    suggestedFolder?: string;
  };
  commitSaveItems(request: { mode: 'new' | 'existing'; folder: string; skipDuplicates: boolean }): {
    destination?: string;
    imported?: number;
    skipped?: number;
  };
  loadInventorySnapshot(): { snapshot?: InventorySnapshot | null };
  saveInventorySnapshot(snapshot: InventorySnapshot): unknown;
  readDevSpawnerCatalog(): { data?: Values };
  loadDevSpawnerFavorites(): Stored<FavoriteActors>;
  saveDevSpawnerFavorites(favorites: FavoriteActors): Stored<FavoriteActors>;
  loadTravelFavorites(): Stored<TravelFavorites>;
  saveTravelFavorites(favorites: TravelFavorites): Stored<TravelFavorites>;
  loadMovementSettings(): Stored<{ preset?: unknown; autoApplyOnStart?: boolean }>;
  saveMovementSettings(settings: { version: 1; preset: unknown; autoApplyOnStart: boolean }): Stored<{
    preset?: unknown;
    autoApplyOnStart?: boolean;
  }>;
  loadRaritySettings(): Stored<{ preset?: unknown; rememberOnStart?: boolean; updated_at?: string }>;
  saveRaritySettings(settings: { version: 1; preset: unknown; rememberOnStart: boolean }): Stored<{
    preset?: unknown;
    rememberOnStart?: boolean;
    updated_at?: string;
  }>;
  loadWalkthroughSettings(): Stored<WalkthroughSettings>;
  saveWalkthroughSettings(settings: WalkthroughSettings): unknown;
  readResourceJson(name: string): { data?: unknown };
  getTutorialCopy(): {
    source?: string;
    data?: {
      layout_revision?: number;
      layout?: 'workspace' | 'classic';
      tours?: Record<string, { index: number; title?: string; body?: string }[]>;
    };
  };

  // the editor's host
  dorvEditorUrl(): { url?: string; hosted?: boolean };
  loadDorvEditorPrefs(): Stored<EditorPrefs>;
  saveDorvEditorPrefs(changes: EditorPrefs): Stored<EditorPrefs>;
  dorvEditorOpenFile(kind?: EditorFileKind): Partial<EditorFile>;
  dorvEditorReopenFile(kind?: EditorFileKind): Partial<EditorFile>;
  dorvEditorSaveFile(file: {
    base64: string;
    suggestedName?: string;
    overwritePath?: string;
    overwrite?: boolean;
    kind?: EditorFileKind;
  }): { path?: string; name?: string; canceled?: boolean };

  // the game's mods, updates of the desktop app; `folder` is the game's sdk_mods folder or empty
  detectSdkMods(): ModDetection;
  browseSdkMods(folder?: string): ModDetection;
  detectRez2(folder: string): ModDetection;
  recheckSdkStack(folder: string): ModDetection;
  installSdkMod(folder: string): ModDetection;
  installRez2(folder: string, options: { installQelt: boolean }): { detection?: ModDetection };
  enableRequiredSdkMods(folder?: string): ModDetection;
  getVersionInfo(folder: string): VersionInfo;
  checkUpdates(folder: string): UpdateCheck;
  downloadUpdate(): { state?: UpdateState };
  installDownloadedUpdate(folder: string): unknown;
  readSdkLogTail(request: { lines: number }): { path?: string; text?: string; lines?: string[] };

  // data catalogues, caches, saved data
  refreshDataCatalogs(options: { quiet: boolean; retries: number }): DataRefresh;
  getDataCatalogStatus(): DataStatus;
  getDataCacheInfo(): CacheInfo;
  openDataCacheFolder(): CacheInfo;
  clearDataCatalogCache(): CacheInfo;
  getUserDataInfo(): {
    path?: string;
    files?: { label: string; fileName: string; exists: boolean; size: number; modifiedAt?: string }[];
  };
  openUserDataFolder(): unknown;
  exportUserDataBackup(): {
    canceled?: boolean;
    download?: { name: string; base64: string; mime: string };
  };

  // window, links, reports
  getWindowSettings(): { opacity?: number };
  setWindowOpacity(fraction: number): unknown;
  focusMainWindow(): unknown;
  openExternal(address: string): unknown;
  saveReportFile(text: string): { path?: string; canceled?: boolean };
  failureReportingGet(): FailureReporting;
  failureReportingSet(choice: FailureReporting): FailureReporting;

  // links to phones
  remoteAfkInfo(): RemoteLink;
  remoteAfkStart(): RemoteLink;
  remoteAfkStop(): RemoteLink;
  /** The image address of a pairing code. */
  remoteAfkQr(): { url?: string };
  mobileGatewayGetInfo(): MobileGatewayInfo;
  mobileGatewayStart(): MobileGatewayInfo;
  mobileGatewayStop(): MobileGatewayInfo;
  mobileGatewayRotateCode(): MobileGatewayInfo;
  mobileGatewayMakeQr(text: string): { dataUrl?: string };
}

export type HostMethod = keyof HostMethods;

/** What the host may tell the desktop tools unasked. */
export interface HostEvents {
  onUpdateState: UpdateState;
  onDataCatalogProgress: { id?: string; phase?: 'download' | 'manifest'; message?: string };
  onDataCatalogRefreshed: DataRefresh & { ok?: boolean; message?: string };
}

type HostEvent = keyof HostEvents;

/** The channels that carry the calls and events between a page and its host. */
export const QeltDesktopContract: {
  readonly methods: Readonly<Record<HostMethod, string>>;
  readonly events: Readonly<Record<HostEvent, string>>;
} = {
  methods: {
    bridgeRequest: 'bridge:request',
    nativeItemPreview: 'app:nativeItemPreview',
    beginNativePreview: 'app:beginNativePreview',
    itemCardImages: 'app:itemCardImages',
    captureNativeCard: 'app:captureNativeCard',
    saveNativeCardScreenshot: 'app:saveNativeCardScreenshot',
    serialCardResolve: 'app:serialCardResolve',
    saveReplay: 'app:saveReplay',
    serialToolsConvert: 'app:serialToolsConvert',
    serialDecodeCheck: 'app:serialDecodeCheck',
    validatorBasic: 'app:validatorBasic',
    validatorBulk: 'app:validatorBulk',
    bl4PartsBreakdown: 'app:bl4PartsBreakdown',
    loadBl4Catalog: 'app:loadBl4Catalog',
    refreshRyxCatalog: 'app:refreshRyxCatalog',
    submitRyxCode: 'app:submitRyxCode',
    communityFolders: 'app:communityFolders',
    openDeveloperPortal: 'app:openDeveloperPortal',
    loadSerialBookmarks: 'app:loadSerialBookmarks',
    saveSerialBookmarks: 'app:saveSerialBookmarks',
    previewSaveItems: 'app:previewSaveItems',
    commitSaveItems: 'app:commitSaveItems',
    loadInventorySnapshot: 'app:loadInventorySnapshot',
    saveInventorySnapshot: 'app:saveInventorySnapshot',
    readDevSpawnerCatalog: 'app:readDevSpawnerCatalog',
    loadDevSpawnerFavorites: 'app:loadDevSpawnerFavorites',
    saveDevSpawnerFavorites: 'app:saveDevSpawnerFavorites',
    loadTravelFavorites: 'app:loadTravelFavorites',
    saveTravelFavorites: 'app:saveTravelFavorites',
    loadMovementSettings: 'app:loadMovementSettings',
    saveMovementSettings: 'app:saveMovementSettings',
    loadRaritySettings: 'app:loadRaritySettings',
    saveRaritySettings: 'app:saveRaritySettings',
    loadWalkthroughSettings: 'app:loadWalkthroughSettings',
    saveWalkthroughSettings: 'app:saveWalkthroughSettings',
    readResourceJson: 'app:readResourceJson',
    getTutorialCopy: 'app:getTutorialCopy',
    dorvEditorUrl: 'app:dorvEditorUrl',
    loadDorvEditorPrefs: 'app:loadDorvEditorPrefs',
    saveDorvEditorPrefs: 'app:saveDorvEditorPrefs',
    dorvEditorOpenFile: 'app:dorvEditorOpenFile',
    dorvEditorReopenFile: 'app:dorvEditorReopenFile',
    dorvEditorSaveFile: 'app:dorvEditorSaveFile',
    detectSdkMods: 'app:detectSdkMods',
    browseSdkMods: 'app:browseSdkMods',
    detectRez2: 'app:detectRez2',
    recheckSdkStack: 'app:recheckSdkStack',
    installSdkMod: 'app:installSdkMod',
    installRez2: 'app:installRez2',
    enableRequiredSdkMods: 'app:enableRequiredSdkMods',
    getVersionInfo: 'app:getVersionInfo',
    checkUpdates: 'app:checkUpdates',
    downloadUpdate: 'app:downloadUpdate',
    installDownloadedUpdate: 'app:quitAndInstallUpdate',
    readSdkLogTail: 'app:readSdkLogTail',
    refreshDataCatalogs: 'app:refreshDataCatalogs',
    getDataCatalogStatus: 'app:getDataCatalogStatus',
    getDataCacheInfo: 'app:getDataCacheInfo',
    openDataCacheFolder: 'app:openDataCacheFolder',
    clearDataCatalogCache: 'app:clearDataCatalogCache',
    getUserDataInfo: 'app:getUserDataInfo',
    openUserDataFolder: 'app:openUserDataFolder',
    exportUserDataBackup: 'app:exportUserDataBackup',
    getWindowSettings: 'app:getWindowSettings',
    setWindowOpacity: 'app:setWindowOpacity',
    focusMainWindow: 'app:focusMainWindow',
    openExternal: 'app:openExternal',
    saveReportFile: 'app:saveReportFile',
    failureReportingGet: 'app:failureReportingGet',
    failureReportingSet: 'app:failureReportingSet',
    remoteAfkInfo: 'remoteAfk:info',
    remoteAfkStart: 'remoteAfk:start',
    remoteAfkStop: 'remoteAfk:stop',
    remoteAfkQr: 'remoteAfk:qr',
    mobileGatewayGetInfo: 'mobileGateway:getInfo',
    mobileGatewayStart: 'mobileGateway:start',
    mobileGatewayStop: 'mobileGateway:stop',
    mobileGatewayRotateCode: 'mobileGateway:rotateCode',
    mobileGatewayMakeQr: 'mobileGateway:makeQr',
  },
  events: {
    onUpdateState: 'app:updateState',
    onDataCatalogProgress: 'app:dataCatalogProgress',
    onDataCatalogRefreshed: 'app:dataCatalogRefreshed',
  },
};

/** `window.qelt`: the host as the page sees it. Older hosts lack methods, and answers come from outside. */
export type QeltHost = {
  [M in HostMethod]?: (...args: Parameters<HostMethods[M]>) => Promise<unknown>;
} & {
  /** Subscribes, and answers what ends the subscription. */
  [E in HostEvent]?: (callback: (payload: HostEvents[E]) => void) => () => void;
} & {
  /** Where a file that the user picked lies on disk; empty when unknown. */
  getPathForFile?: (file: File) => string;
};

declare global {
  interface Window {
    qelt?: QeltHost;
  }
}

type Fields<M extends HostMethod> = ReturnType<HostMethods[M]>;

/**
 * Methods that change something. When their answer is lost, nobody knows whether they did. Of the rest, which only
 * read, a lost answer is a failure like any other. Commands for the game go through `bridgeAction`, whose reply
 * tells the same in its own way.
 */
const CHANGING = [
  'clearDataCatalogCache',
  'commitSaveItems',
  'communityFolders',
  'dorvEditorSaveFile',
  'downloadUpdate',
  'enableRequiredSdkMods',
  'exportUserDataBackup',
  'failureReportingSet',
  'installDownloadedUpdate',
  'installRez2',
  'installSdkMod',
  'mobileGatewayRotateCode',
  'mobileGatewayStart',
  'mobileGatewayStop',
  'remoteAfkStart',
  'remoteAfkStop',
  'saveDevSpawnerFavorites',
  'saveDorvEditorPrefs',
  'saveInventorySnapshot',
  'saveMovementSettings',
  'saveNativeCardScreenshot',
  'saveRaritySettings',
  'saveReplay',
  'saveReportFile',
  'saveSerialBookmarks',
  'saveTravelFavorites',
  'saveWalkthroughSettings',
  'submitRyxCode',
] as const satisfies readonly HostMethod[];

type ChangingMethod = (typeof CHANGING)[number];

/** What a call does: it changes something, or it reads how the game stands or what else the PC has. */
export type CallKind = 'change' | 'game' | 'reading';

export function kindOfCall(name: string, request: unknown): CallKind {
  if (name === 'bridgeRequest')
    return (request as Partial<BridgeRequest> | undefined)?.method === 'POST' ? 'change' : 'game';
  return isChanging(name) ? 'change' : 'reading';
}

const isChanging = (name: string) => (CHANGING as readonly string[]).includes(name);

/** The host lacks the method, said no, could not be reached with the request, or gave no answer to a question. */
type Failure<M extends HostMethod> =
  'missing' | 'refused' | 'unsent' | (M extends ChangingMethod ? never : 'unanswered');

/** How a host call ended. `message` is empty when the host gave none. */
export type HostReply<M extends HostMethod> =
  | ({ ok: true; message: string } & Fields<M>)
  | (Refused & { failure: Failure<M> } & Partial<Fields<M>>)
  | (M extends ChangingMethod ? Unknown : never);

/** Whether the host was silent. On a phone that is ordinary, and the next question may be answered. */
export const wasSilent = (reply: { ok: boolean; failure?: string }) =>
  !reply.ok && (reply.failure === 'unsent' || reply.failure === 'unanswered');

/** In milliseconds. */
const LONG_WAIT = 20_000;
/** How much longer than the host the page waits for the game, so that the host's word counts. */
export const GAME_MARGIN = 30_000;

const NOT_IN_TIME = 'The PC did not answer in time.';

/** Methods that wait for the user, or show how far they are. */
const PATIENT: ReadonlySet<HostMethod> = new Set<HostMethod>([
  'browseSdkMods',
  'dorvEditorOpenFile',
  'dorvEditorReopenFile',
  'dorvEditorSaveFile',
  'downloadUpdate',
  'exportUserDataBackup',
  'previewSaveItems',
  'refreshDataCatalogs',
  'saveNativeCardScreenshot',
  'saveReportFile',
]);

/** Methods whose answer carries no `ok`, or may lack it: they failed only when it is false. */
const OK_UNSAID: ReadonlySet<HostMethod> = new Set<HostMethod>([
  'failureReportingGet',
  'failureReportingSet',
  'focusMainWindow',
  'getVersionInfo',
  'loadDorvEditorPrefs',
  'mobileGatewayGetInfo',
  'mobileGatewayRotateCode',
  'mobileGatewayStart',
  'mobileGatewayStop',
  'openExternal',
  'remoteAfkInfo',
  'remoteAfkStart',
  'remoteAfkStop',
  'saveDorvEditorPrefs',
  'saveWalkthroughSettings',
  'setWindowOpacity',
]);

/** Methods that need not answer anything. From the others, nothing confirms nothing. */
const SILENT: ReadonlySet<HostMethod> = new Set<HostMethod>([
  'focusMainWindow',
  'openExternal',
  'saveWalkthroughSettings',
  'setWindowOpacity',
]);

/** Whether the page has a host that knows this method or event. */
export function hostOffers(name: HostMethod | HostEvent): boolean {
  return typeof window.qelt?.[name] === 'function';
}

/**
 * Calls a host method. Never throws: a missing method and a rejection are replies too. The host may take as long as
 * it needs, and its answer counts whenever it comes; only the game's has a limit.
 */
export async function callHost<M extends HostMethod>(
  name: M,
  ...args: Parameters<HostMethods[M]>
): Promise<HostReply<M>> {
  const host = window.qelt;
  const method = host?.[name] as ((...args: unknown[]) => Promise<unknown>) | undefined;
  if (typeof method !== 'function') return failed('missing', 'This is not available in this app build.');
  const call = async () => readAnswer(name, await method.apply(host, args));
  try {
    if (name !== 'bridgeRequest') return await noticed(name, call());
    const { timeoutMs = 30_000 } = args[0] as BridgeRequest;
    const [start, limit] = [Date.now(), timeoutMs + GAME_MARGIN];
    const reply = await withTimeLimit(call(), limit, NOT_IN_TIME);
    // A phone's timers sleep with it. What was done is done, but nothing may follow from what was read before.
    if (kindOfCall(name, args[0]) === 'game' && Date.now() - start > limit) throw new Error(NOT_IN_TIME);
    return reply;
  } catch (error) {
    if (wasNotSent(error)) return failed('unsent', errorText(error));
    if (isChanging(name)) return unknownOutcome(errorText(error)) as HostReply<M>;
    return failed('unanswered', errorText(error));
  }
}

let longWaits = 0;
let tellLongWait = (_waiting: boolean) => {};

/** Has the page say that the PC takes long, and take that back when the last such answer has come. */
export function onLongWait(tell: (waiting: boolean) => void): void {
  tellLongWait = tell;
}

async function noticed<Answer>(name: HostMethod, answer: Promise<Answer>): Promise<Answer> {
  if (PATIENT.has(name)) return answer;
  let long = false;
  const timer = setTimeout(() => {
    long = true;
    if (++longWaits === 1) tellLongWait(true);
  }, LONG_WAIT);
  return answer.finally(() => {
    clearTimeout(timer);
    if (long && --longWaits === 0) tellLongWait(false);
  });
}

/** Subscribes to a host event where the host offers it; answers what ends the subscription. */
export function onHost<E extends HostEvent>(name: E, callback: (payload: HostEvents[E]) => void): () => void {
  const subscribe = window.qelt?.[name] as ((callback: unknown) => () => void) | undefined;
  return typeof subscribe === 'function' ? subscribe.call(window.qelt, callback) : () => {};
}

function readAnswer<M extends HostMethod>(name: M, answer: unknown): HostReply<M> {
  // Some hosts answer an address alone. An editor named that way is a plain file, without the host's services.
  if (typeof answer === 'string') {
    const message = answer && name === 'dorvEditorUrl' ? 'Loaded raw editor file.' : '';
    return readAnswer(name, { ok: true, message, url: answer });
  }
  const record = (answer !== null && typeof answer === 'object' ? answer : {}) as Values;
  const message = typeof record.message === 'string' ? record.message : '';
  const unsaid = OK_UNSAID.has(name) && (record === answer || SILENT.has(name));
  const ok = unsaid ? record.ok !== false : textOf(record.ok).toLowerCase() === 'true';
  return (ok
    ? { ...record, ok, message }
    : { ...record, ok, message, failure: 'refused' }) as unknown as HostReply<M>;
}

function failed<M extends HostMethod>(
  failure: 'missing' | 'unsent' | 'unanswered',
  message: string,
): HostReply<M> {
  return { ok: false, message, failure } as unknown as HostReply<M>;
}
