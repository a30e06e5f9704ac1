import { byId } from '../../../../../shared/dom/elements';
import { onPanelOpen } from '../../../shell/panels';
import type { SaveFollower } from '../../file/save_events';
import { lockBulkMissionButtons, wireBulkMissionButtons } from './bulk_buttons';
import { forgetMissionManifest, forgetMissionTree, refreshMissionEditor, renderMissionEditor } from './tree';

const TYPING_PAUSE = 1000;

let typingTimer = 0;

function redraw(): void {
  clearTimeout(typingTimer);
  renderMissionEditor().catch((error) => console.warn('[QELT] missions not drawn:', error));
}

/** The former save's missions must not stay to be pressed while the next one's are drawn. */
function startOver(): void {
  forgetMissionTree();
  byId('mission-editor-container').replaceChildren();
  redraw();
}

/** Keeps the mission tree in step with the text of the open save. */
export const missionTree: SaveFollower = {
  opened: startOver,
  cleared: startOver,
  busy: lockBulkMissionButtons,
  changed(cause) {
    if (cause === 'written') return redraw();
    clearTimeout(typingTimer);
    typingTimer = window.setTimeout(redraw, TYPING_PAUSE);
  },
};

/** Binds the panel "Mission State Editor". */
export function wireMissionEditor(): void {
  wireBulkMissionButtons();
  byId('mission-editor-refresh-btn').addEventListener('click', () => void refreshMissionEditor());
  onPanelOpen('mission-editor-content', redraw);
  window.addEventListener('ravor-mission-manifest-updated', () => {
    forgetMissionManifest();
    redraw();
  });
}
