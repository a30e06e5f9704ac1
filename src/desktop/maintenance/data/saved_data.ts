/*
 * Lists the user's own files, opens their folder and exports a backup of them, all through the
 * host. An action first puts a pending text into the status line and replaces it once the host has
 * answered; details go to the output box. The export ends by refreshing the list when the host
 * saved the backup itself, or by a download when it handed the data over.
 */
import { callHost, hostOffers, wasSilent } from '../../../bridges/desktop_contract';
import { download } from '../../../shared/dom/download';
import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { isUnknown } from '../../../shared/outcome';
import { fromBase64 } from '../../../shared/platform/bytes';
import { say, sayOutcome, sayUnknown, showReply } from '../host_results';
import { savedDataListing } from './data_texts';

const SUMMARY = 'savedDataSummary';
const OUTPUT = 'savedDataOutput';

/** Binds the fold with the user's own files. */
export function wireSavedData(): void {
  onPress(byId('savedDataRefreshBtn'), refreshSavedDataInfo);
  onPress(byId('savedDataOpenBtn'), openSavedDataFolder);
  onPress(byId('savedDataBackupBtn'), exportSavedDataBackup);
}

/** Lists the files that the host keeps for the user. Answers false when it was silent. */
export async function refreshSavedDataInfo(): Promise<boolean> {
  if (!hostOffers('getUserDataInfo')) return true;
  say(SUMMARY, 'Reading saved data...', 'warning');
  const info = await callHost('getUserDataInfo');
  // A good reply is laid out as a readable list; a failed one is shown whole, with whatever the
  // host gave as a reason.
  showReply(info.ok ? savedDataListing(info) : info, OUTPUT);
  if (!info.ok) {
    say(SUMMARY, info.message || 'Saved data check failed.', 'bad');
    // A refusal still counts as an answer; false is kept for silence.
    return !wasSilent(info);
  }
  const { files = [], path } = info;
  const found = files.filter((file) => file.exists).length;
  say(SUMMARY, `${found}/${files.length} saved data file(s) found. Folder: ${path}`, 'ok');
  return true;
}

async function openSavedDataFolder(): Promise<void> {
  say(SUMMARY, 'Opening saved data folder...', 'warning');
  const reply = await callHost('openUserDataFolder');
  // The fallback text appears only when the reply has no message of its own.
  sayOutcome(SUMMARY, reply, reply.ok ? 'Opened saved data folder.' : 'Could not open saved data folder.');
  showReply(reply, OUTPUT);
}

async function exportSavedDataBackup(): Promise<void> {
  say(SUMMARY, 'Choose where to save the backup...', 'warning');
  const reply = await callHost('exportUserDataBackup');
  if (isUnknown(reply)) return sayUnknown(SUMMARY, 'The backup may have been saved.', reply);
  // Cancelling is told apart before `ok` is looked at, so it never reads as a failed export.
  if (reply.canceled) return say(SUMMARY, reply.message || 'Backup export cancelled.', 'warning');
  if (reply.download) return saveBackup(reply.download);
  // This has to come first: the refresh writes to the same status line and output box, and would
  // wipe out the export's result if it ran after the two calls below.
  if (reply.ok) await refreshSavedDataInfo();
  sayOutcome(SUMMARY, reply, reply.ok ? 'Saved data backup exported.' : 'Backup export failed.');
  showReply(reply, OUTPUT);
}

/** Some hosts hand the backup over instead of saving it. */
function saveBackup({ name, base64, mime }: Record<'name' | 'base64' | 'mime', string>): void {
  download(name, fromBase64(base64), mime);
  say(SUMMARY, 'Saved data backup exported.', 'ok');
  // Shows the name alone, as the whole reply would fill the box with base64 text.
  showReply({ name }, OUTPUT);
}
