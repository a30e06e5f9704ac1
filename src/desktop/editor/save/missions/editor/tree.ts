import { byId, make } from '../../../../../shared/dom/elements';
import { readStoredText, writeStoredText } from '../../../../../shared/platform/storage';
import { breather } from '../../../../../shared/time';
import { getYamlTextareaValue } from '../../file/save_buffer';
import { gameMissions, loadMissionData } from '../templates';
import { arrangeTree, forgetFrames } from './arrangement';
import { forgetOpenBranches } from './branches';
import { type EditorManifest, mergeRavorMissionManifestIntoLegacy } from './editor_manifest';
import { showMissionStatus } from './mission_edits';
import { parseMissionsFromYAML } from './mission_text';
import { isStatusFilter, manifestOnlyList, progressOverview } from './overview';
import { setLeaf } from './set_view';
import { groupsOf, sortedByKey, type TreeSet, treeSet } from './tree_model';

const FILTER_KEY = 'missionEditorStatusFilter';
const NO_MISSIONS = 'No missions found in save file. Make sure your save file contains mission data.';

let manifestLoad: Promise<EditorManifest> | undefined;
let chosenFilter: string | undefined;
let drawings = 0;

function ensureMissionEditorManifest(): Promise<EditorManifest> {
  manifestLoad ??= loadMissionData().then((templates) =>
    mergeRavorMissionManifestIntoLegacy(templates, gameMissions()),
  );
  return manifestLoad;
}

/** The next drawing takes titles and dependencies from the game data anew. */
export function forgetMissionManifest(): void {
  manifestLoad = undefined;
  forgetFrames();
}

/** The next drawing starts from nothing. */
export function forgetMissionTree(): void {
  forgetOpenBranches();
  forgetFrames();
}

function statusFilter(): string {
  const filter = chosenFilter ?? readStoredText(FILTER_KEY, 'sessionStorage') ?? '';
  return isStatusFilter(filter) ? filter : 'all';
}

function setMissionEditorStatusFilter(filter: string): void {
  chosenFilter = filter;
  writeStoredText(FILTER_KEY, filter, 'sessionStorage');
  void refreshMissionEditor();
}

/** Draws the tree as if for the first time, and says so. */
export async function refreshMissionEditor(): Promise<void> {
  forgetMissionTree();
  await renderMissionEditor();
  showMissionStatus('🔄 Missions refreshed', 2000);
}

/** Draws the missions of the save's text, unless the panel is closed. A newer drawing takes over from an older. */
export async function renderMissionEditor(): Promise<void> {
  const number = ++drawings;
  if (byId('mission-editor-content').hidden) return;
  const manifest = await ensureMissionEditorManifest();
  const drawing = { text: getYamlTextareaValue(), manifest, filter: statusFilter() };
  const sets: TreeSet[] = [];
  const breathe = breather();
  for (const parsed of parseMissionsFromYAML(drawing.text)) {
    sets.push(treeSet(parsed, manifest, gameMissions()));
    await breathe();
    if (number !== drawings) return;
  }
  const sorted = sortedByKey(sets);
  const top = sets.length
    ? [
        progressOverview(sorted, drawing.filter, setMissionEditorStatusFilter),
        manifestOnlyList(sorted, manifest),
      ]
    : [make('p', { class: 'muted', text: drawing.text ? NO_MISSIONS : 'No YAML content loaded' })];
  await breathe();
  if (number !== drawings) return;
  arrangeTree(
    top.filter((box) => box !== null),
    groupsOf(sorted),
    (set) => setLeaf(set, drawing),
  );
}
