import { all, byId } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { errorText } from '../../../shared/text';
import { onGameData } from '../gamedata/game_data';
import { onPanelOpen } from '../shell/panels';
import { showSaveStatus } from '../shell/status_line';
import { refusalOf } from '../yaml/kept_parse';
import { copyYaml } from '../yaml/yaml_document';
import { dropTyped } from './controls';
import { onProfileChange, parsedProfile, profileState, writeProfileDocument } from './file/profile_buffer';
import { failed, type ProfileData, type Result, refusalOfProfile } from './profile_data';

/** A fold of the profile tab. */
export interface ProfilePanel {
  readonly contentId: string;
  readonly overlayId: string;
  /** Binds its fixed controls. */
  wire?(): void;
  /** Shows a profile, which it must not change. Comes only while the panel is open. */
  draw?(profile: Readonly<ProfileData>): void;
}

const TYPING_PAUSE = 450;

let panels: readonly ProfilePanel[] = [];
let typingTimer = 0;

/** The open profile, or why there is none to work on. */
export function readProfile(): Result<{ profile: Readonly<ProfileData> }> {
  if (!profileState.opened) return failed('Load a profile file first');
  const parsed = parsedProfile();
  if (!parsed.ok) return failed(refusalOf(parsed, 'Could not parse profile YAML.'));
  const refusal = refusalOfProfile(parsed.document);
  return refusal ? failed(refusal) : { ok: true, profile: parsed.document as ProfileData };
}

/**
 * The one road of the panels' changes: runs an edit on a copy of the profile as it stands now, writes that when
 * the edit worked, and tells either outcome in a status line. Answers whether it was written.
 */
export function changeProfile(
  statusId: string,
  edit: (profile: ProfileData) => Result<{ message: string }>,
): boolean {
  const result = attempt(edit);
  showSaveStatus(
    statusId,
    result.ok ? `✅ ${result.message}` : result.error.replace(/^(❌ )?/, '❌ '),
    result.ok,
  );
  // Also after a refusal: the control that the user changed must show the profile again.
  redrawProfilePanels();
  return result.ok;
}

function attempt(edit: Parameters<typeof changeProfile>[1]): ReturnType<typeof edit> {
  const read = readProfile();
  if (!read.ok) return read;
  try {
    const profile = copyYaml(read.profile);
    const result = edit(profile);
    if (result.ok) writeProfileDocument(profile);
    return result;
  } catch (error) {
    return failed(errorText(error));
  }
}

/** The result of an operation with the words for its success. */
export const saying = (result: Result, message: string) => (result.ok ? { ...result, message } : result);

/** Brings overlays and open panels in line with the text. */
export function redrawProfilePanels(): void {
  clearTimeout(typingTimer);
  const read = readProfile();
  for (const { contentId, overlayId, draw } of panels) {
    const overlay = byId(overlayId);
    overlay.hidden = read.ok;
    if (!read.ok) setText(overlay, read.error);
    else if (!byId(contentId).hidden) {
      try {
        draw?.(read.profile);
      } catch (error) {
        overlay.hidden = false;
        setText(overlay, `❌ ${errorText(error)}`);
      }
    }
  }
}

/** Lets these panels follow the profile and the game data. */
export function wireProfilePanels(table: readonly ProfilePanel[]): void {
  panels = table;
  for (const { contentId, wire } of panels) {
    wire?.();
    onPanelOpen(contentId, redrawProfilePanels);
  }
  onGameData(redrawProfilePanels);
  onProfileChange((event) => {
    if (event === 'replaced') {
      dropTyped();
      for (const line of all('#profile-panels .save-status')) line.replaceChildren();
    }
    clearTimeout(typingTimer);
    if (event === 'typed') typingTimer = window.setTimeout(redrawProfilePanels, TYPING_PAUSE);
    else redrawProfilePanels();
  });
}
