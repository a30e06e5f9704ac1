import type { ModDetection, UpdateState, VersionInfo } from '../../bridges/desktop_contract';

/** What the page knows of updates, the notices that wait for their turn, and the report being written. */
export const maintenanceState = {
  latestUpdateState: undefined as UpdateState | undefined,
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
