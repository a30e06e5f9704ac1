import { datum, make, maybeById } from '../../../../../shared/dom/elements';
import { buildSet } from './arrangement';
import { branch, openBranch, remark } from './branches';
import type { EditorManifest } from './editor_manifest';
import type { StatusClass } from './mission_text';
import { manifestOnly, progressOf, type TreeMission, type TreeSet } from './tree_model';

const MOST_ATTENTION_ROWS = 28;
const MOST_MANIFEST_ROWS = 200;

const CLASSES: readonly (readonly [StatusClass, count: string, filter: string])[] = [
  ['in_progress', 'Active: ', 'In progress (Active)'],
  ['blocked', 'Blocked: ', 'Blocked / waiting'],
  ['dormant', 'Dormant: ', 'Dormant'],
  ['completed', 'Completed: ', 'Completed'],
  ['other', 'Other: ', 'Other'],
];

/** Whether the selector offers this filter. */
export const isStatusFilter = (value: string) => value === 'all' || CLASSES.some(([name]) => name === value);

/** The counts, the filter, and under the filter "all" the missions that need attention. */
export function progressOverview(
  sets: readonly TreeSet[],
  filter: string,
  setFilter: (filter: string) => void,
): HTMLElement {
  const { counts, attention } = progressOf(sets);
  const select = make(
    'select',
    { id: 'mission-editor-status-filter' },
    make('option', { value: 'all', text: 'All', 'data-i18n-ui': true }),
    ...CLASSES.map(([value, , text]) => make('option', { value, text, 'data-i18n-ui': true })),
  );
  select.value = filter;
  select.addEventListener('change', () => setFilter(select.value));
  const count = ([statusClass, text]: (typeof CLASSES)[number]) =>
    make(
      'span',
      { data: { statusClass } },
      text,
      make('strong', { class: 'mission-class', text: String(counts[statusClass]) }),
    );
  return make(
    'div',
    { class: 'mission-box' },
    make('h3', { text: 'Progress overview' }),
    make(
      'div',
      { class: 'mission-counts' },
      ...CLASSES.map(count),
      make('label', { class: 'actions' }, 'Filter missions:', select),
    ),
    ...(filter === 'all' && attention.length ? attentionList(attention) : []),
  );
}

function attentionList(entries: readonly { set: TreeSet; mission: TreeMission }[]): HTMLElement[] {
  const shown = entries.slice(0, MOST_ATTENTION_ROWS);
  const rows = shown.map(({ set, mission }) => {
    const jump = make('button', { type: 'button', text: 'Jump' });
    jump.addEventListener('click', () => jumpTo(set, mission));
    const status = make('span', { text: `(${mission.status})`, 'data-i18n-ui': true });
    const name = make('span', {}, datum(mission.title || mission.key), ' ', status);
    return make('li', {}, make('div', {}, datum(set.key, 'muted help'), name), jump);
  });
  return [
    make('strong', { text: `Needs attention (${entries.length})` }),
    make('ul', { class: 'mission-attention' }, ...rows),
    ...(shown.length < entries.length ? [remark(`Showing first ${shown.length} of ${entries.length}.`)] : []),
  ];
}

function jumpTo(set: TreeSet, { id }: TreeMission): void {
  openBranch('group', set.groupId);
  openBranch('subgroup', set.locationId);
  buildSet(set);
  openBranch('missionset', set.id);
  maybeById(`mission-status-${id}`)?.focus({ preventScroll: true });
  // At once: sets out of sight have only a guessed height, and a smooth way past them would end beside the row.
  maybeById(`mission-row-${id}`)?.scrollIntoView({ block: 'center' });
}

/** The game's missions that the save lacks; nothing when there are none. */
export function manifestOnlyList(sets: readonly TreeSet[], manifest: EditorManifest): HTMLElement | null {
  const missing = manifestOnly(sets, manifest);
  if (!missing.length) return null;
  const rest = missing.length - MOST_MANIFEST_ROWS;
  const rows = () =>
    missing
      .slice(0, MOST_MANIFEST_ROWS)
      .map(({ setKey, key, title }) => make('li', {}, datum(`${setKey} / ${key}${title && ` — ${title}`}`)));
  return branch('subgroup', 'mission-editor-manifest-missing', {
    heading: [
      make('span', { text: `Not in save (manifest only, likely not started): ${missing.length} mission(s)` }),
    ],
    isOpenAtStart: false,
    fill: () => [
      make('ul', { class: 'mission-missing help', tabindex: '0', 'aria-label': 'Not in save' }, ...rows()),
      rest > 0 && remark(`… and ${rest} more`),
      remark('Use bulk “Complete” actions to merge templates into the save when available.'),
    ],
  });
}
