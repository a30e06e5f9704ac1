import { datum, make } from '../../../../../shared/dom/elements';
import { onPress } from '../../../../../shared/dom/press';
import type { Leaf } from './arrangement';
import { branch, disclose, remark } from './branches';
import { type EditorManifest, manifestFirstMissionTitleInSet } from './editor_manifest';
import { removeMission, updateStatus } from './mission_edits';
import { missionParts, type Section, type StatusTarget, UNKNOWN } from './mission_text';
import { idOf, sortedByKey, type TreeMission, type TreeSet } from './tree_model';

/** What one drawing of the tree shows. */
interface Drawing {
  readonly text: string;
  readonly manifest: EditorManifest;
  /** A status class, or "all". */
  readonly filter: string;
}

const STATUSES = {
  Active: 'Active',
  completed: 'Completed',
  deactivated: 'Deactivated',
  dormant: 'Dormant',
  WaitingOnMission: 'Waiting On Mission',
  WaitingOnDependencies: 'Waiting On Dependencies',
  Completed_PostFinished: 'Completed Post Finished',
};

const SECTIONS = {
  objectives: {
    title: (count: number) => `Objectives (${count}):`,
    selector: 'obj-status-',
    kind: 'objective',
  },
  final: {
    title: (count: number) => `Final Endstates (${count}):`,
    selector: 'endstate-status-',
    kind: 'endstate',
  },
};

const titled = (title = '') => title && datum(`— ${title}`, 'mission-title');
const notInManifest = () => make('span', { class: 'warning help', text: '(not in manifest)' });

/** How a set is shown; nothing when the filter hides all its missions. */
export function setLeaf(set: TreeSet, drawing: Drawing): Leaf | undefined {
  const { text, filter } = drawing;
  const visible = set.missions.filter(({ statusClass }) => filter === 'all' || statusClass === filter);
  if (filter !== 'all' && !visible.length) return undefined;
  return {
    set,
    source: text.slice(set.block.start, set.block.end),
    build: () => setBranch(set, visible, drawing),
  };
}

function setBranch(set: TreeSet, visible: readonly TreeMission[], drawing: Drawing): HTMLElement {
  const { manifest, filter } = drawing;
  const known = manifest.get(set.key);
  const total = set.missions.length;
  return branch('missionset', set.id, {
    heading: [
      datum(set.key, 'mission-key'),
      titled(known?.title),
      set.setStatus && remark(`(set ${set.setStatus})`),
      manifest.size > 0 && !known && notInManifest(),
      remark(
        filter === 'all'
          ? `(${total} ${total === 1 ? 'mission' : 'missions'})`
          : `(${visible.length} shown (${total} total))`,
      ),
    ],
    note: requirements(known?.dependencies ?? [], manifest),
    isOpenAtStart: set.isUnfinished,
    fill: () =>
      visible.length
        ? sortedByKey(visible).map((mission) => missionRow(set, mission, drawing))
        : [remark('No missions match this filter.')],
  });
}

function requirements(keys: readonly string[], manifest: EditorManifest): HTMLElement | null {
  if (!keys.length) return null;
  const names = keys.map((key) =>
    [key, manifestFirstMissionTitleInSet(manifest, key)].filter(Boolean).join(' — '),
  );
  return make('p', { class: 'mission-requires muted help' }, 'Requires: ', datum(names.join(', ')));
}

function missionRow(set: TreeSet, mission: TreeMission, drawing: Drawing): HTMLElement {
  const { id, key, status, statusClass, title } = mission;
  const target = { setKey: set.key, missionKey: key };
  const known = drawing.manifest.get(set.key)?.missions;
  const details = make('div', { id: `mission-details-${id}`, class: 'mission-details' });
  const toggle = make('button', { type: 'button', text: '📋 Details', title: 'Show/hide mission details' });
  disclose(toggle, details, false, () => missionDetails(mission, target, drawing));
  const remove = make('button', {
    type: 'button',
    class: 'danger',
    text: '🗑️ Remove',
    title: 'Remove this mission to restart its progress',
  });
  onPress(remove, () => void removeMission(target));
  return make(
    'div',
    {
      id: `mission-row-${id}`,
      class: 'mission-row',
      role: 'group',
      'aria-labelledby': `mission-key-${id}`,
      data: { statusClass },
    },
    make(
      'div',
      { class: 'mission-name' },
      make('span', { id: `mission-key-${id}`, class: 'mission-key', text: key, 'data-i18n-skip': true }),
      datum(`[${statusClass}]`, 'mission-class help'),
      titled(title),
      known && !known.has(key) && notInManifest(),
    ),
    make(
      'div',
      { class: 'actions' },
      make('label', { for: `mission-status-${id}`, class: 'muted help', text: 'Status:' }),
      statusSelector(`mission-status-${id}`, status, target),
      toggle,
      remove,
    ),
    details,
  );
}

function missionDetails(
  mission: TreeMission,
  target: StatusTarget,
  { text, manifest }: Drawing,
): HTMLElement[] {
  const reference = manifest.get(target.setKey)?.missions.get(mission.key)?.objectives.join(', ');
  const lists = (['objectives', 'final'] as const).flatMap((section) =>
    partList(text, mission, target, section),
  );
  const shown = lists.length ? lists : [remark('No objectives or endstates found for this mission.')];
  if (!reference) return shown;
  const keys = make('code', { text: reference, 'data-i18n-skip': true });
  return [make('p', { class: 'muted help' }, 'Manifest objectives (reference): ', keys), ...shown];
}

function partList(text: string, mission: TreeMission, target: StatusTarget, section: Section): HTMLElement[] {
  const { title, selector, kind } = SECTIONS[section];
  const rows = sortedByKey(missionParts(text, mission.block, section)).map(({ key, status }) =>
    make(
      'label',
      { class: 'mission-part' },
      datum(key, 'mission-key'),
      statusSelector(selector + idOf(`${kind}-${mission.id}-${key}`), status, {
        ...target,
        part: { section, key },
      }),
    ),
  );
  if (!rows.length) return [];
  const list = make('div', { class: `mission-parts mission-parts--${kind}` }, ...rows);
  return [make('strong', { text: title(rows.length) }), list];
}

function statusSelector(id: string, status: string, target: StatusTarget): HTMLSelectElement {
  const isEndstate = target.part?.section === 'final';
  const offered = Object.entries(STATUSES).filter(([value]) => isEndstate || value !== 'deactivated');
  const select = make(
    'select',
    { id },
    ...offered.map(([value, text]) => make('option', { value, text, 'data-i18n-ui': true })),
  );
  // Without an option of its own a missing status would pass for "Active", which then could not be chosen.
  if (status === UNKNOWN) select.prepend(make('option', { value: status, text: status, disabled: true }));
  else if (!offered.some(([value]) => value === status))
    select.append(make('option', { value: status, text: `${status} (custom)`, 'data-i18n-ui': true }));
  select.value = status;
  select.addEventListener('change', () => {
    if (!updateStatus(target, select.value)) select.value = status;
  });
  return select;
}
