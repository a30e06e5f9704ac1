import { callHost, type VersionInfo } from '../../../bridges/desktop_contract';
import { textOf } from '../../../shared/text';
import { appendActivity, report } from '../../shell/activity';
import { setOutput } from '../../shell/form';
import { compareSemver, sdkModNeedsAttention } from '../../shell/versions';
import { state } from '../../state';
import { APP_SILENT, bridgeStatus } from '../../status/status_loop';

export const SDK_INSTALL_RESTART_HINT =
  'Open Updates → Install/Update SDK Mod, then fully restart Borderlands 4 so the bridge loads the new .sdkmod.';

const OFFLINE = 'Bridge offline. Launch Borderlands 4 with Qeltmod loaded, then retry delivery.';

/**
 * Whether items can be sent now: the game must answer. A mod of another version only leaves a note in the log,
 * since most deliveries work all the same.
 */
export async function ensureLiveSdkReady(output: Element | null): Promise<{ ok: boolean; message: string }> {
  if (!state.bridgeOnline) await bridgeStatus({ quiet: true });
  if (!state.bridgeOnline) {
    const message = state.appSilent ? APP_SILENT : OFFLINE;
    setOutput(output, message);
    report(message, 'bad');
    return { ok: false, message };
  }
  void logVersionNotes();
  return { ok: true, message: '' };
}

async function logVersionNotes(): Promise<void> {
  const versions = state.versionInfo ?? (await callHost('getVersionInfo', ''));
  for (const note of versionNotes(versions, textOf(state.bridgeDiagnostics.qelt_mod_version)))
    appendActivity(`${note} ${SDK_INSTALL_RESTART_HINT}`);
}

/** What is wrong with the game's mod, given the version that runs. */
function versionNotes(versions: VersionInfo, running: string): string[] {
  const notes: string[] = [];
  if (sdkModNeedsAttention(versions))
    notes.push(versions.installedSdkmod?.message || 'Installed SDK mod does not match this app build.');
  const expected = textOf(versions.sdkmodVersion) || textOf(versions.packageVersion);
  if (expected && !running)
    notes.push(
      `Bridge did not report qelt_mod_version (app expects ${expected}). Delivery will still proceed.`,
    );
  else if (expected && compareSemver(running, expected) < 0)
    notes.push(`In-game SDK mod may be outdated (bridge reports ${running}; app expects ${expected}).`);
  return notes;
}

/** Adds what helps to a delivery that failed because the game's mod is too old. */
export function annotateDeliveryFailureMessage(message: string): string {
  const text = message.trim();
  const helped = /Install\/Update SDK Mod|bundled SDK mod/i.test(text);
  const outdated = /Base85 may be corrupt|digit 0 vs letter O|Serial resolve failed/i.test(text);
  return outdated && !helped ? `${text} ${SDK_INSTALL_RESTART_HINT}` : text;
}
