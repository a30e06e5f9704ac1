import { groupBy } from '../../../../shared/group_by';
import { changedStretch } from '../../yaml/changed_stretch';
import { applySplices, inTextOrder, joinEdits, type Splice } from '../../yaml/splices';
import { ItemCount } from './item_count';
import { reindexBackpackSlots } from './item_edits';
import { readSaveOutline, type SaveInventoryItem, type SaveOutline } from './outline';
import { repairSlots } from './slot_repairs';

/** An item with a number of its own, which it keeps while slots are renumbered and the text changes around it. */
export type HeldItem = SaveInventoryItem & { readonly id: number };

/** The text of an open file. */
interface TextBuffer {
  read(): string;
  splice(splices: readonly Splice[]): void;
  /** Keeps the file from being written out while a change of it waits for the service. */
  whileBusy<T>(name: string, work: () => Promise<T>): Promise<T>;
}

/** How an item is known again after somebody else has changed the text, by the surest likeness first. */
const LIKENESSES: readonly ((item: SaveInventoryItem) => string)[] = [
  ({ location, key, serial, flags, state_flags }) => [location, key, serial, flags, state_flags].join(' '),
  ({ location, serial, flags, state_flags }) => [location, serial, flags, state_flags].join(' '),
  ({ location, key, serial }) => [location, key, serial].join(' '),
];

/** The items of an open save or profile. The text is the truth: every question is answered from how it stands now. */
export class Inventory {
  private outline = readSaveOutline('');
  private held: readonly HeldItem[] = [];
  /** Items that were there, as they last were: hidden by a slip of the typing, or to be brought back by an undo. */
  private gone: readonly HeldItem[] = [];
  /** The numbers of those that the page itself has removed, if only until an undo. */
  private readonly removed = new Set<number>();
  private lastId = 0;
  private readonly listeners = new Set<() => void>();
  private edited: string | undefined;
  /** The text when its slots were last in order, as far as known. */
  private ordered = '';
  /** Missing until the text of a newly opened file is read. */
  private count: ItemCount | undefined;

  constructor(readonly buffer: TextBuffer) {}

  /** All items, in the order of the text. */
  items(): readonly HeldItem[] {
    this.takeOver(this.buffer.read());
    return this.held;
  }

  /** An item as it stands now; nothing when it is gone. */
  item(id: number): HeldItem | undefined {
    return this.items().find((item) => item.id === id);
  }

  /**
   * Changes the text, and with `renumber` closes the gaps between the backpack's slots in the same step.
   * Answers the items that are new, or nothing when the change found no place.
   */
  edit(
    change: (outline: SaveOutline) => readonly Splice[] | undefined,
    { renumber = false } = {},
  ): readonly HeldItem[] | undefined {
    const before = this.items();
    const { lastId, outline } = this;
    const splices = change(outline);
    if (!splices) return undefined;
    this.follow(splices);
    const renumbering = renumber ? reindexBackpackSlots(this.outline) : [];
    this.follow(renumbering);
    // To the user it is one change, so it reaches the text as one, which a single undo takes back.
    if (renumbering.length) this.write([changedStretch(outline.text, this.outline.text)]);
    else if (splices.length) this.write(inTextOrder(splices));
    this.ordered = this.outline.text;
    for (const { id } of this.missing(before)) this.removed.add(id);
    this.changed();
    return this.held.filter(({ id }) => id > lastId);
  }

  /**
   * Puts the backpack's slots in order after somebody else has changed the text. Until then a slot that was pasted may
   * hide others, so the items are looked for only afterwards. The `cursor` is where somebody still types.
   */
  settle(cursor?: number): void {
    const text = this.buffer.read();
    const repairs = repairSlots(readSaveOutline(text), this.ordered, cursor);
    this.takeOver(applySplices(text, repairs));
    const renumbering = reindexBackpackSlots(this.outline);
    this.follow(renumbering);
    const splices = joinEdits(repairs, renumbering);
    if (splices.length) this.write(splices);
    this.ordered = this.outline.text;
    this.changed();
  }

  /** Changes item by item in one step, and answers how many have changed. */
  editEach(change: (outline: SaveOutline, item: HeldItem) => readonly Splice[]): number {
    const edits = this.items()
      .map((item) => change(this.outline, item))
      .filter((splices) => splices.length);
    if (edits.length) this.edit(() => edits.flat());
    return edits.length;
  }

  /** Whether the text stands as `edit` left it, for those who hear of every change of it. */
  madeLastChange(): boolean {
    return this.edited === this.buffer.read();
  }

  /** Another file was opened, or none is open: no item of the former one is found again. `changed` shows it. */
  reset(): void {
    this.hold('', () => []);
    this.gone = [];
    this.removed.clear();
    this.count = undefined;
  }

  /** The text is being written to its file as it stands. Answers what to call when that is done. */
  beginWriting(): () => void {
    this.items();
    return this.count?.beginWriting(this.outline) ?? (() => {});
  }

  /** How many items there should be and are, if some have vanished that nobody seems to have deleted. */
  lost(): { before: number; now: number } | undefined {
    this.items();
    return this.count?.lost(this.outline);
  }

  onChange(listener: () => void): void {
    this.listeners.add(listener);
  }

  /** Tells the listeners that the items, or what is known of them, may have changed. */
  changed(): void {
    for (const listener of this.listeners) listener();
  }

  /** Goes over to a text that others have changed. */
  private takeOver(text: string): void {
    if (text === this.outline.text) return;
    const before = this.held;
    this.hold(text, (items) => recognise([...before, ...this.gone], items));
    if (this.count) {
      const redone = this.missing(before).filter(({ id }) => this.removed.has(id));
      this.count.add(-redone.length);
      this.count.follow(this.outline);
    } else {
      this.count = new ItemCount(this.outline);
      this.ordered = this.outline.text;
    }
  }

  /** Those of some items that are not there now. */
  private missing(items: readonly HeldItem[]): HeldItem[] {
    const held = new Set(this.held.map(({ id }) => id));
    return items.filter(({ id }) => !held.has(id));
  }

  private write(splices: readonly Splice[]): void {
    this.buffer.splice(splices);
    this.edited = this.buffer.read();
  }

  /** Goes over to the text after an edit, in which every item is still known by its place. */
  private follow(splices: readonly Splice[]): void {
    if (splices.length === 0) return;
    const ids = idsByNewPlace(this.held, splices);
    const before = this.held.length;
    this.hold(applySplices(this.outline.text, splices), (items) =>
      items.map(({ block }) => ids.get(block.start)),
    );
    this.count?.add(this.held.length - before);
  }

  private hold(text: string, idsOf: (items: readonly SaveInventoryItem[]) => (number | undefined)[]): void {
    this.outline = readSaveOutline(text);
    const ids = idsOf(this.outline.items);
    const known = [...this.held, ...this.gone];
    this.held = this.outline.items.map((item, at) => ({ ...item, id: ids[at] ?? ++this.lastId }));
    this.gone = this.missing(known);
  }
}

/** Where each item begins after an edit; those that it takes out are missing. */
function idsByNewPlace(items: readonly HeldItem[], splices: readonly Splice[]): Map<number, number> {
  const ordered = inTextOrder(splices);
  const ids = new Map<number, number>();
  let next = 0;
  let shift = 0;
  for (const { id, block } of items) {
    for (let splice = ordered[next]; splice && splice.to <= block.start; splice = ordered[++next])
      shift += splice.insert.length - (splice.to - splice.from);
    const isRemoved = (ordered[next]?.from ?? Number.POSITIVE_INFINITY) <= block.start;
    if (!isRemoved) ids.set(block.start + shift, id);
  }
  return ids;
}

/** For each item the id of the former one that it is, if any. */
function recognise(former: readonly HeldItem[], items: readonly SaveInventoryItem[]): (number | undefined)[] {
  const ids: (number | undefined)[] = items.map(() => undefined);
  for (const likeness of LIKENESSES) {
    const taken = new Set(ids);
    const untaken = former.filter(({ id }) => !taken.has(id));
    if (!untaken.length || !ids.includes(undefined)) break;
    const free = groupBy(untaken, likeness);
    for (const [at, item] of items.entries()) ids[at] ??= free.get(likeness(item))?.shift()?.id;
  }
  return ids;
}
