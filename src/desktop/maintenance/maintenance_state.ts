import type { ModDetection, UpdateState, VersionInfo } from '../../bridges/desktop_contract';
import type { Line } from './updates/version_lines';

/** What the page knows of updates, the notices that wait for their turn, and the report being written. */
export const maintenanceState = {
  latestUpdateState: undefined as UpdateState | undefined,
  /** What the last press on updates came to; nothing once a check or the updater has told more. */
  updateNews: ['No update check yet.'] as Line | undefined,
  /** Empty until an update check names them. */
  latestInstallerUrl: '',
  manualZipDownloadUrl: '',
  /** Until the PC has told which mod folder it remembers, the host's own choice doesn't take its place. */
  rememberedFolderRead: false,
  deferredStartupUpdateInfo: undefined as VersionInfo | undefined,
  deferredStartupRez2Info: undefined as ModDetection | undefined,
  deferredMobileAnnounce: true,
  /** The report as it was last built; empty after an edit. */
  reportPreviewText: '',
  reportRevision: 0,
};
