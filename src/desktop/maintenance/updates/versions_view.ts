import {
  callHost,
  type ModDetection,
  type UpdateState,
  type VersionInfo,
  wasSilent,
} from '../../../bridges/desktop_contract';
import { byId, fieldText } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { state } from '../../state';
import { say } from '../host_results';
import { renderBoostUpdateNotice } from './notice_view';
import {
  checkLine,
  hasLoader,
  type Line,
  laneLines,
  loaderLines,
  updaterLine,
  versionValue,
} from './version_lines';

export const DEFAULT_SDK_REQUIRED = 'rez2-mod-manager v0.3';

/** What the lines say that would otherwise wait for ever for a first answer. */
const UNREAD: Record<string, Line> = {
  desktopAppCurrent: ['Current: unavailable.'],
  bundledSdkVersion: ['Bundled version: unavailable'],
  bundledSdkStatus: ['Bundled file: not checked.'],
  appVersionLine: [''],
};

const PUBLISHED = [
  'remote',
  'remoteManifest',
  'local',
  'desktopUpdateAvailable',
  'electronUpdateAvailable',
  'packageUpdateAvailable',
  'updateAvailable',
  'packageBuildChanged',
] as const;

/** The game's mod folder as the user gave it; empty leaves the choice to the host. */
export const modFolder = () => fieldText('sdkModsPath');

/** The kept versions with the updater's latest word, which is newer than the one that came with them. */
export function currentVersions(): VersionInfo {
  const { versionInfo, latestUpdateState } = state;
  return { ...versionInfo, ...(latestUpdateState && { updateState: latestUpdateState }) };
}

function showLines(lines: Record<string, Line>): void {
  for (const [id, line] of Object.entries(lines)) say(id, ...line);
}

/**
 * Asks the host for the versions of the app and of the mod in the chosen folder, and shows them. Answers false when
 * the host was silent.
 */
export async function refreshVersionInfo(): Promise<boolean> {
  const folder = modFolder();
  const reply = await callHost('getVersionInfo', folder);
  if (folder !== modFolder()) return true;
  if (!reply.ok) {
    showUnread(reply.message);
    return !wasSilent(reply);
  }
  if (!folder && state.rememberedFolderRead)
    byId<HTMLInputElement>('sdkModsPath').value = reply.sdkTarget?.path ?? '';
  if (reply.updateState) renderUpdateState(reply.updateState);
  // On a phone the page outlasts the app's restart with the update, and with it what the last check has compared.
  const isSameApp = reply.appVersion === state.versionInfo?.appVersion;
  renderVersionInfo({ ...(isSameApp && publishedIn(state.versionInfo)), ...reply });
  return true;
}

/** What the last check for updates found, which holds for every folder. */
export function publishedIn(info: VersionInfo = {}): VersionInfo {
  return Object.fromEntries(PUBLISHED.map((key) => [key, info[key]]));
}

function showUnread(problem: string): void {
  const text = `Version info could not be read. ${problem}`;
  say('installedSdkStatus', text, 'bad');
  if (state.versionInfo) return;
  showLines(UNREAD);
  setText(byId('versionSummaryText'), text);
  byId('versionSummary').className = 'status-line bad';
}

/** Keeps the versions and shows them wherever they stand. */
export function renderVersionInfo(info: VersionInfo): void {
  state.versionInfo = info;
  const required = info.sdkRequired || DEFAULT_SDK_REQUIRED;
  const summary = [
    `App ${versionValue(info.appVersion)}`,
    `package ${versionValue(info.packageVersion)}`,
    `SDK mod ${versionValue(info.sdkmodVersion)}`,
    `resources ${versionValue(info.resourcesVersion)}`,
    `Requires ${required} · `,
  ];
  setText(byId('versionSummaryText'), summary.join(' | '));
  byId('versionSummary').className = `status-line ${info.bundledSdkmod?.available ? 'ok' : 'warning'}`;
  Object.assign(byId('sdkRequiredLink'), { hidden: false, title: `Open ${required}` });
  setText(byId('appVersionLine'), `v${versionValue(info.appVersion)}`);
  tellOfUpdates(state.updateNews);
  renderUpdateCards();
  if (info.rez2 || info.requiredMods || info.hasRez2 !== undefined) renderRez2Status(info);
}

/** Says above the lanes what a press on updates came to; without words, what is known by now. */
export function tellOfUpdates(news?: Line): void {
  state.updateNews = news;
  say('updateSummary', ...(news ?? checkLine(currentVersions())));
}

function renderUpdateCards(): void {
  showLines(laneLines(currentVersions()));
  renderBoostUpdateNotice(currentVersions());
}

/** Shows what the host found of the mod loader. */
export function renderRez2Status(found: ModDetection): void {
  // The first tour leads here while the notice of a missing loader is still waiting.
  if (hasLoader(found)) state.deferredStartupRez2Info = undefined;
  showLines(loaderLines({ ...found, rez2: found.rez2 ?? state.versionInfo?.rez2 ?? {} }));
}

/** Follows the installer's updater. Its news replaces what was said of a press; what was known before is none. */
export function renderUpdateState(updater: UpdateState | undefined): void {
  const status = updater?.status;
  const isNews = status !== state.latestUpdateState?.status || !state.updateNews;
  state.latestUpdateState = updater;
  byId<HTMLButtonElement>('updateDownloadBtn').disabled = status !== 'available';
  byId<HTMLButtonElement>('updateInstallBtn').disabled = status !== 'downloaded';
  if (isNews && updater && updaterLine(updater)) tellOfUpdates();
  if (state.versionInfo) renderUpdateCards();
}
