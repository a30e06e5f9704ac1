import { byId, make, maybeById } from '../../../../../shared/dom/elements';
import { reconcile } from '../../../../../shared/dom/list';
import { remembered } from '../../../gamedata/remembered';
import { branch, counted } from './branches';
import { type Branch, locationsOf, type TreeSet } from './tree_model';

// Puts the tree on the page. What stands there already is not moved: that would close an open list and,
// with thousands of sets, stall the page.

type Child = HTMLElement | null | undefined;

/** So many sets join the page in one display frame. */
const SETS_AT_ONCE = 60;

/** The branches of groups and locations by their ids, each with the place of its count. */
const frames = new Map<string, { element: HTMLElement; count: HTMLElement }>();
const numbers = new WeakMap<HTMLElement, string>();
let lastNumber = 0;

/** Groups and locations are built anew. */
export function forgetFrames(): void {
  frames.clear();
}

function setChildren(parent: HTMLElement, children: readonly Child[]): void {
  reconcile(
    parent,
    children.filter((child) => child != null),
    {
      key: (child) => remembered(numbers, child, () => String(++lastNumber)),
      create: (child) => child,
    },
  );
}

function frameOf(
  kind: 'group' | 'subgroup',
  { id, name, sets }: Branch,
  fill: (content: HTMLElement) => void,
): HTMLElement {
  const { element, count } = remembered(frames, id, () => {
    const place = make('span');
    const heading = [make('span', { text: name }), place];
    const isOpenAtStart = sets.some((set) => set.isUnfinished);
    return { element: branch(kind, id, { heading, isOpenAtStart, fill: () => [] }), count: place };
  });
  count.replaceChildren(counted(sets.length, 'set'));
  fill(element.lastElementChild as HTMLElement);
  return element;
}

/** Brings the page one step closer to the tree, and answers whether it is complete. */
export function arrangeTree(
  top: readonly Child[],
  groups: readonly Branch[],
  branchOf: (set: TreeSet) => Child,
): boolean {
  let room = SETS_AT_ONCE;
  const location = (place: Branch) =>
    frameOf('subgroup', place, (content) => {
      const branches = place.sets
        .map(branchOf)
        .filter((each) => each && (each.parentNode === content || room-- > 0));
      setChildren(content, branches);
    });
  const group = (each: Branch) =>
    frameOf('group', each, (content) => setChildren(content, locationsOf(each).map(location)));
  keepingPlace((container) => setChildren(container, [...top, ...groups.map(group)]));
  return room >= 0;
}

/** When the control in use is replaced, its successor takes the focus and its place on the screen. */
function keepingPlace(change: (container: HTMLElement) => void): void {
  const container = byId('mission-editor-container');
  const focused = container.querySelector(':focus');
  const top = focused?.getBoundingClientRect().top ?? 0;
  change(container);
  const successor = focused && !focused.isConnected && maybeById(focused.id);
  if (!successor) return;
  successor.focus({ preventScroll: true });
  container.scrollTop += successor.getBoundingClientRect().top - top;
}
