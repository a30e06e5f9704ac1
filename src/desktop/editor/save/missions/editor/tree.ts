import { byId, make, maybeById } from '../../../../../shared/dom/elements';
import { readStoredText, writeStoredText } from '../../../../../shared/platform/storage';
import { breather } from '../../../../../shared/time';
import { getYamlTextareaValue } from '../../file/save_buffer';
import { gameMissions, loadMissionData } from '../templates';
import { branch, counted, forgetOpenBranches } from './branches';
import { type EditorManifest, mergeRavorMissionManifestIntoLegacy } from './editor_manifest';
import { showMissionStatus } from './mission_edits';
import { parseMissionsFromYAML } from './mission_text';
import { isStatusFilter, manifestOnlyList, progressOverview } from './overview';
import { type Drawing, setBranch } from './set_view';
import { type Branch, groupsOf, locationsOf, sortedByKey, type TreeSet, treeSet } from './tree_model';

const FILTER_KEY = 'missionEditorStatusFilter';
const NO_MISSIONS = 'No missions found in save file. Make sure your save file contains mission data.';

/** The sets' branches by the text of each set: after an edit only the edited one is built again. */
type SetBranches = Map<string, HTMLElement | null>;

let built: SetBranches = new Map();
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
  built = new Map();
}

/** The next drawing starts from nothing. */
export function forgetMissionTree(): void {
  forgetOpenBranches();
  built = new Map();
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
  const branches: SetBranches = new Map();
  const breathe = breather();
  for (const parsed of parseMissionsFromYAML(drawing.text)) {
    const set = treeSet(parsed, manifest, gameMissions());
    const source = textOfSet(set, drawing);
    sets.push(set);
    branches.set(source, built.get(source) ?? setBranch(set, drawing));
    await breathe();
    if (number !== drawings) return;
  }
  if (number !== drawings) return;
  built = branches;
  keepingPlace(() => viewOf(sortedByKey(sets), drawing, branches));
}

const textOfSet = ({ block }: TreeSet, { text }: Drawing) => text.slice(block.start, block.end);

function viewOf(sets: readonly TreeSet[], drawing: Drawing, branches: SetBranches): HTMLElement[] {
  if (!sets.length)
    return [make('p', { class: 'muted', text: drawing.text ? NO_MISSIONS : 'No YAML content loaded' })];
  const location = (place: Branch) =>
    branchOfSets('subgroup', place, () => place.sets.map((set) => branches.get(textOfSet(set, drawing))));
  return [
    progressOverview(sets, drawing.filter, setMissionEditorStatusFilter),
    manifestOnlyList(sets, drawing.manifest),
    ...groupsOf(sets).map((group) => branchOfSets('group', group, () => locationsOf(group).map(location))),
  ].filter((element) => element !== null);
}

function branchOfSets(
  kind: 'group' | 'subgroup',
  { id, name, sets }: Branch,
  fill: () => (HTMLElement | null | undefined)[],
): HTMLElement {
  const heading = [make('span', { text: name }), counted(sets.length, 'set')];
  return branch(kind, id, { heading, isOpenAtStart: sets.some((set) => set.isUnfinished), fill });
}

/** Replaces the view. The control in use keeps the focus and its place on the screen. */
function keepingPlace(view: () => HTMLElement[]): void {
  const container = byId('mission-editor-container');
  const { scrollTop } = container;
  const focused = container.querySelector(':focus');
  const top = focused?.getBoundingClientRect().top ?? 0;
  container.replaceChildren(...view());
  if (scrollTop) container.scrollTop = scrollTop;
  const successor = focused?.isConnected ? (focused as HTMLElement) : maybeById(focused?.id ?? '');
  if (!successor) return;
  successor.focus({ preventScroll: true });
  container.scrollTop += successor.getBoundingClientRect().top - top;
}
