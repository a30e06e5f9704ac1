import { byId, fieldText } from '../../../shared/dom/elements';
import { fillSelect } from '../../../shared/dom/select';
import { setText } from '../../../shared/dom/status_text';
import { filterMissions, missionLabel } from './name_filters';
import { CAMPAIGNS } from './playthrough';
import type { MissionEntry } from './records';

const FILTERS = [
  'missionNameSearch',
  'missionStateFilter',
  'missionTypeFilter',
  'missionCampaignFilter',
  'missionSort',
];

let catalogRows: readonly MissionEntry[] = [];
/** In the order in which the user chose them. */
const selected = new Set<string>();

const list = () => byId<HTMLSelectElement>('missionNames');

/** The missions that the user chose by name. */
export const selectedNames = () => [...selected];

/** Binds the list in which missions are chosen by name. */
export function wireNameList(selectionChanged: () => void): void {
  const campaigns = Object.entries(CAMPAIGNS).map(([value, label]) => ({ value, label }));
  fillSelect(byId('missionCampaignFilter'), [
    { value: 'all', label: 'All campaigns and missions' },
    ...campaigns,
  ]);
  for (const id of FILTERS) byId(id).addEventListener('input', () => renderNames() && selectionChanged());
  const changed = () => {
    renderNames();
    selectionChanged();
  };
  list().addEventListener('change', () => {
    for (const option of list().options) selected[option.selected ? 'add' : 'delete'](option.value);
    changed();
  });
  byId('missionClearSelectionBtn').addEventListener('click', () => {
    selected.clear();
    changed();
  });
}

/** Lists the game's missions. */
export function showCatalogue(rows: readonly MissionEntry[]): void {
  catalogRows = rows;
  const types = [...new Set(rows.flatMap(({ category }) => category ?? []))].sort();
  fillSelect(byId('missionTypeFilter'), [
    { value: 'all', label: 'All types' },
    ...types.map((value) => ({ value, label: value })),
  ]);
  renderNames();
}

/** Lets the user choose one mission, or many. Answers whether that dropped a chosen one. */
export function chooseSingly(single: boolean): boolean {
  const dropped = single ? selectedNames().slice(1) : [];
  for (const name of dropped) selected.delete(name);
  list().multiple = !single;
  return renderNames() || dropped.length > 0;
}

/** Draws the list. A single choice must be in sight; answers whether one was dropped for that. */
function renderNames(): boolean {
  const [search = '', status = '', type = '', campaign = '', sort = ''] = FILTERS.map(fieldText);
  const rows = filterMissions(catalogRows, { search, status, type, campaign, sort });
  const shown = new Set(rows.map(({ name }) => name));
  const outOfSight = () => selectedNames().filter((name) => !shown.has(name));
  const dropped = list().multiple ? [] : outOfSight();
  for (const name of dropped) selected.delete(name);
  fillSelect(
    list(),
    rows.map((row) => ({ value: row.name, label: missionLabel(row) })),
  );
  list().selectedIndex = -1;
  for (const option of list().options) if (selected.has(option.value)) option.selected = true;
  const hidden = outOfSight().length;
  const remark = hidden ? ` (${hidden} hidden by filters — still selected)` : '';
  setText(
    byId('missionSelectionCount'),
    `${rows.length} of ${catalogRows.length} shown; ${selected.size} selected${remark}.`,
  );
  // The campaign narrows the list in every view, so it stays in sight for as long as it does.
  byId('missionCampaignLabel').hidden = list().multiple && campaign === 'all';
  return dropped.length > 0;
}
