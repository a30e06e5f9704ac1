import type { VersionInfo } from '../../../bridges/desktop_contract';
import { byId } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { type UpdateNotice, updateNoticeInfo } from './update_notice';

/** The strip and the start-up dialog hold the same things under different ids. */
const PLACES = {
  strip: { frame: 'boostUpdateNotice', prefix: 'boostUpdate', installer: 'boostUpdateOpenInstallerBtn' },
  dialog: { frame: 'startupUpdateModal', prefix: 'startupUpdate', installer: 'startupUpdateInstallerBtn' },
};

let suppressed = false;

/** Keeps the strip away, from its next drawing on. */
export function suppressUpdateStrip(suppress: boolean): void {
  suppressed = suppress;
}

/** Fills the strip or the dialog with a notice. */
export function drawNotice(place: keyof typeof PLACES, notice: UpdateNotice): void {
  const { frame, prefix, installer } = PLACES[place];
  byId(frame).dataset.kind = notice.kind;
  setText(byId(`${prefix}Title`), notice.title);
  setText(byId(`${prefix}Message`), notice.message);
  byId(`${prefix}DownloadBtn`).hidden = !notice.showDownload;
  byId(`${prefix}InstallBtn`).hidden = !notice.showInstall;
  byId(installer).hidden = !notice.showInstaller;
}

/** Shows the strip for as long as there is a notice. */
export function renderBoostUpdateNotice(info: VersionInfo): void {
  const notice = suppressed ? undefined : updateNoticeInfo(info);
  if (notice) drawNotice('strip', notice);
  byId('boostUpdateNotice').classList.toggle('hidden', !notice);
}
