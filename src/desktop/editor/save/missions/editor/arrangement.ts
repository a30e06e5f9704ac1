import { byId, make, maybeById } from '../../../../../shared/dom/elements';
import { reconcile } from '../../../../../shared/dom/list';
import { setText } from '../../../../../shared/dom/status_text';
import { delay, nextFrame } from '../../../../../shared/time';
import { remembered } from '../../../gamedata/remembered';
import { branch, remark } from './branches';
import { type Branch, locationsOf, type TreeSet } from './tree_model';

// Puts the tree on the page. What stands there already is not moved: that would close an open list and,
// with thousands of sets, stall the page.

type Child = HTMLElement | null | undefined;

/** So many sets join the page in one display frame. */
const SETS_AT_ONCE = 60;
const BUNDLE_SIZE = 6;

/** Sets that share a box. The browser passes over a box out of sight as a whole, whatever it holds. */
interface Bundle {
  readonly box: HTMLElement;
  readonly branches: readonly HTMLElement[];
}

/** The branches of groups and locations by their ids, each with the place of its count. */
const frames = new Map<string, { element: HTMLElement; count: HTMLElement }>();
const boxes = new Map<string, HTMLElement>();
const numbers = new WeakMap<HTMLElement, string>();
let lastNumber = 0;

/** Groups and locations are built anew. */
export function forgetFrames(): void {
  frames.clear();
  boxes.clear();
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

function frameOf(kind: 'group' | 'subgroup', { id, name, sets }: Branch, children: readonly Child[]): HTMLElement {
  const { element, count } = remembered(frames, id, () => {
    const place = remark('');
    const heading = [make('span', { text: name }), place];
    const isOpenAtStart = sets.some((set) => set.isUnfinished);
    return { element: branch(kind, id, { heading, isOpenAtStart, fill: () => [] }), count: place };
  });
  setText(count, `(${sets.length} ${sets.length === 1 ? 'set' : 'sets'})`);
  setChildren(element.lastElementChild as HTMLElement, children);
  return element;
}

/** Cuts a location's sets into bundles, each with its box on the page. */
function bundlesOf({ id, sets }: Branch, branchOf: (set: TreeSet) => Child): Bundle[] {
  const shown = sets.map(branchOf).filter((each) => each != null);
  return Array.from({ length: Math.ceil(shown.length / BUNDLE_SIZE) }, (_, at) => {
    const branches = shown.slice(at * BUNDLE_SIZE, (at + 1) * BUNDLE_SIZE);
    const box = remembered(boxes, `${id} ${at}`, () => make('div', { class: 'mission-bundle' }));
    box.style.setProperty('--sets', String(branches.length));
    return { box, branches };
  });
}

/** Brings the page in line with the tree, a few sets in each display frame, for as long as that is wanted. */
export async function arrangeTree(
  top: readonly Child[],
  groups: readonly Branch[],
  branchOf: (set: TreeSet) => Child,
  isWanted: () => boolean,
): Promise<void> {
  const bundles: Bundle[] = [];
  const location = (place: Branch) => {
    const own = bundlesOf(place, branchOf);
    bundles.push(...own);
    return frameOf('subgroup', place, own.map(({ box }) => box));
  };
  const group = (each: Branch) => frameOf('group', each, locationsOf(each).map(location));
  keepingPlace((container) => setChildren(container, [...top, ...groups.map(group)]));
  // The headings and the overview of a new tree are work enough for one display frame.
  let added = bundles[0]?.box.firstChild ? 0 : SETS_AT_ONCE;
  for (const { box, branches } of bundles) {
    const fresh = branches.filter(({ parentNode }) => parentNode !== box).length;
    if (added + fresh > SETS_AT_ONCE) {
      await afterPaint();
      if (!isWanted()) return;
      added = 0;
    }
    added += fresh;
    if (fresh || box.childElementCount !== branches.length) keepingPlace(() => setChildren(box, branches));
  }
}

/** What is changed in a display frame's own turn would still be laid out in that frame. */
const afterPaint = () => nextFrame().then(() => delay(0));

/** When the control in use is replaced, its successor takes the focus and its place on the screen. */
function keepingPlace(change: (container: HTMLElement) => void): void {
  const container = byId('mission-editor-container');
  const focused = container.contains(document.activeElement) ? document.activeElement : null;
  const top = focused?.getBoundingClientRect().top ?? 0;
  change(container);
  const successor = focused && !focused.isConnected && maybeById(focused.id);
  if (!successor) return;
  successor.focus({ preventScroll: true });
  container.scrollTop += successor.getBoundingClientRect().top - top;
}
