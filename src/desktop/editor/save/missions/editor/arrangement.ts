import { byId, make, maybeById } from '../../../../../shared/dom/elements';
import { reconcile } from '../../../../../shared/dom/list';
import { setText } from '../../../../../shared/dom/status_text';
import { remembered } from '../../../gamedata/remembered';
import { GROUPS } from '../set_keys';
import { branch, remark } from './branches';
import { type Branch, locationsOf, type TreeSet } from './tree_model';

// Puts the tree on the page. Sets are built when they come near the view: thousands of status lists would stall
// the page. What stands there already is not moved, which would close an open list.

const CONTAINER = 'mission-editor-container';
const BUNDLE_SIZE = 8;
const NEAR = '600px';

/** A set as it is shown. */
export interface Leaf {
  readonly set: TreeSet;
  /** Its text in the save. While that stays the same, so does its branch. */
  readonly source: string;
  build(): HTMLElement;
}

/** A few sets that are built together, and their place on the page. */
class Bundle {
  readonly box = make('div', { class: 'mission-bundle' });
  leaves: readonly Leaf[] = [];
  isNear = false;

  take(leaves: readonly Leaf[]): void {
    const isSame = (leaf: Leaf, at: number) => leaf.source === this.leaves[at]!.source;
    const isChanged = leaves.length !== this.leaves.length || !leaves.every(isSame);
    this.leaves = leaves;
    if (!isChanged) return;
    const rows = leaves.reduce((sum, { set }) => sum + 1 + (set.isUnfinished ? set.missions.length : 0), 0);
    this.box.style.setProperty('--rows', String(rows));
    if (this.isNear) this.fill();
    else this.box.replaceChildren();
  }

  fill(): void {
    reconcile(this.box, this.leaves, { key: ({ source }) => source, create: (leaf) => leaf.build() });
  }
}

/** The branches of groups and locations by their ids, each with the place of its count. */
const frames = new Map<string, { element: HTMLElement; count: HTMLElement }>();
const bundles = new Map<string, Bundle>();
/** The keys by which `reconcile` knows the elements that stand there already. */
const numbers = new WeakMap<HTMLElement, string>();
let lastNumber = 0;
let watcher: IntersectionObserver | undefined;

/** All branches are built anew. */
export function forgetFrames(): void {
  frames.clear();
  bundles.clear();
  watcher?.disconnect();
}

/** Brings the page in line with the tree. `leafOf` answers nothing for a set that is not shown. */
export function arrangeTree(
  top: readonly HTMLElement[],
  groups: readonly Branch[],
  leafOf: (set: TreeSet) => Leaf | undefined,
): void {
  const location = (place: Branch) => {
    const leaves = place.sets.flatMap((set) => leafOf(set) ?? []);
    return frameOf('subgroup', place, boxesOf(place.id, leaves));
  };
  const group = (each: Branch) => frameOf('group', each, locationsOf(each).map(location));
  keepingPlace(() => setChildren(byId(CONTAINER), [...top, ...groups.map(group)]));
}

/** Builds a set's branch now, however far from the view it lies. */
export function buildSet({ key }: TreeSet): void {
  for (const bundle of bundles.values())
    if (bundle.box.isConnected && bundle.leaves.some(({ set }) => set.key === key)) bundle.fill();
}

function setChildren(parent: HTMLElement, children: readonly HTMLElement[]): void {
  reconcile(parent, children, {
    key: (child) => remembered(numbers, child, () => String(++lastNumber)),
    create: (child) => child,
  });
}

function frameOf(kind: 'group' | 'subgroup', { id, name, sets }: Branch, children: readonly HTMLElement[]) {
  const { element, count } = remembered(frames, id, () => {
    const place = remark('');
    // An activity's location is a piece of its key.
    const isData = kind === 'subgroup' && sets[0]!.groupName === GROUPS.zoneactivity;
    const heading = [make('span', { text: name, 'data-i18n-skip': isData }), place];
    const isOpenAtStart = sets.some((set) => set.isUnfinished);
    return { element: branch(kind, id, { heading, isOpenAtStart, fill: () => [] }), count: place };
  });
  setText(count, `(${sets.length} ${sets.length === 1 ? 'set' : 'sets'})`);
  setChildren(element.lastElementChild as HTMLElement, children);
  return element;
}

function boxesOf(locationId: string, leaves: readonly Leaf[]): HTMLElement[] {
  return Array.from({ length: Math.ceil(leaves.length / BUNDLE_SIZE) }, (_, at) => {
    const bundle = remembered(bundles, `${locationId} ${at}`, watchedBundle);
    bundle.take(leaves.slice(at * BUNDLE_SIZE, (at + 1) * BUNDLE_SIZE));
    return bundle.box;
  });
}

function watchedBundle(): Bundle {
  watcher ??= new IntersectionObserver(fillNear, { root: byId(CONTAINER), rootMargin: NEAR });
  const bundle = new Bundle();
  watcher.observe(bundle.box);
  return bundle;
}

function fillNear(entries: readonly IntersectionObserverEntry[]): void {
  const moved = new Map(entries.map(({ target, isIntersecting }) => [target, isIntersecting]));
  keepingPlace(() => {
    for (const bundle of bundles.values()) {
      bundle.isNear = moved.get(bundle.box) ?? bundle.isNear;
      if (moved.get(bundle.box)) bundle.fill();
    }
  });
}

/** The control in use keeps its place on the screen; when it is replaced, its successor takes that and the focus. */
function keepingPlace(change: () => void): void {
  const container = byId(CONTAINER);
  const focused = container.querySelector(':focus');
  const top = focused?.getBoundingClientRect().top ?? 0;
  const view = focused && container.getBoundingClientRect();
  change();
  const control = focused && (focused.isConnected ? (focused as HTMLElement) : maybeById(focused.id));
  control?.focus({ preventScroll: true });
  if (control && view && top >= view.top && top < view.bottom)
    container.scrollTop += control.getBoundingClientRect().top - top;
}
