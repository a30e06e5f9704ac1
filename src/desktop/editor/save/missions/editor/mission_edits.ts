import { confirmAction, showMessage } from '../../../../../shared/dom/dialogs';
import { showSaveStatus } from '../../../shell/status_line';
import { inTextOrder, type Splice } from '../../../yaml/splices';
import { completePendingWrites, getYamlTextareaValue, yamlEditor } from '../../file/save_buffer';
import { saveEditorState } from '../../file/save_state';
import type { Block } from '../../text/blocks';
import { removeBlock } from '../../text/splices';
import { findTarget, type StatusTarget, setStatus } from './mission_text';

const STATUS = 'mission-editor-status';
const NOT_FOUND = {
  mission: 'Mission not found in YAML.',
  objectives: 'Objective not found in YAML.',
  final: 'Endstate not found in YAML.',
};

let statusTimer = 0;

/** Says for a while what the mission editor has done. */
export function showMissionStatus(message: string, milliseconds: number): void {
  showSaveStatus(STATUS, message, true);
  clearTimeout(statusTimer);
  statusTimer = window.setTimeout(() => showSaveStatus(STATUS, '', true), milliseconds);
}

/** Changes the target where it stands now: the tree may show an older text. Answers whether it did. */
function edit(target: StatusTarget, change: (text: string, block: Block) => Splice[] | undefined): boolean {
  completePendingWrites();
  const text = getYamlTextareaValue();
  if (!text) return refuse('No YAML content to modify.');
  const block = findTarget(text, target);
  if (!block) return refuse(NOT_FOUND[target.part?.section ?? 'mission']);
  const splices = change(text, block);
  if (!splices) return refuse('This entry has no status line to rewrite. Change it in the YAML text.');
  yamlEditor().splice(inTextOrder(splices));
  return true;
}

function refuse(message: string): false {
  showMessage(message);
  return false;
}

/** Gives a mission, an objective or an end state another status, and answers whether that worked. */
export function updateStatus(target: StatusTarget, status: string): boolean {
  const { part, missionKey } = target;
  if (!edit(target, (text, block) => setStatus(text, block, status, part?.section))) return false;
  showMissionStatus(`✅ Updated ${part?.key ?? missionKey} status to ${status}`, 3000);
  return true;
}

/** Asks about a change of the open save. A yes does not count for a save that was opened meanwhile. */
export async function confirmForOpenSave(message: string, action: string, danger: boolean): Promise<boolean> {
  const { opened } = saveEditorState;
  return (await confirmAction({ message, action, danger })) && saveEditorState.opened === opened;
}

/** Takes a mission out of the save, so that the game begins it anew. */
export async function removeMission(target: StatusTarget): Promise<void> {
  const { missionKey } = target;
  const question =
    `Are you sure you want to remove ${missionKey}? ` +
    'This will delete the mission from your save file, allowing you to restart it fresh.';
  if (!(await confirmForOpenSave(question, 'Remove', true))) return;
  if (edit(target, removeBlock))
    showMissionStatus(`✅ Removed ${missionKey}. The mission has been deleted from your save file.`, 5000);
}
