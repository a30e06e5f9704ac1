import type { SaveOutline } from './outline';

/** So many items, and such a part of all, may be deleted in the text before anybody is asked about it. */
const FEW = 3;
const SMALL_PART = 0.1;

const SERIAL_START = '@Ug';

const countSerials = ({ text }: SaveOutline) => text.split(SERIAL_START).length - 1;

/** How many serials in a text are no items, as those of rewards, or items that a slip of the indentation hides. */
const countUnlisted = (outline: SaveOutline) => countSerials(outline) - outline.items.length;

/** Keeps count of a file's items, to tell when some have vanished from its text that nobody meant to delete. */
export class ItemCount {
  /** How many the file had when it was opened or written. */
  private stored: number;
  /** How many it should have now. Only the page takes away from those that were stored. */
  private expected: number;
  /** How many serials the file held besides. */
  private unlisted: number;

  constructor(opened: SaveOutline) {
    this.stored = opened.items.length;
    this.expected = this.stored;
    this.unlisted = countUnlisted(opened);
  }

  /** The page itself has added so many items, or removed them. */
  add(number: number): void {
    this.expected += number;
  }

  /** Others have changed the text. */
  follow(outline: SaveOutline): void {
    const { length } = outline.items;
    if (length > this.expected) this.expected = length;
    // Added items that are gone were deleted or undone. Those that the text still holds are hidden by a slip.
    else if (length < this.expected)
      this.expected = Math.min(this.expected, Math.max(this.stored, this.there(outline)));
  }

  /** The text is being written to its file as it stands. To be told when that is done, for it may go on changing. */
  beginWriting(outline: SaveOutline): () => void {
    const { length } = outline.items;
    const { expected } = this;
    const unlisted = countUnlisted(outline);
    return () => {
      this.stored = length;
      this.expected += length - expected;
      this.unlisted = unlisted;
    };
  }

  /** How many items there should be and are, if many are missing, or any that the text still holds. */
  lost(outline: SaveOutline): { before: number; now: number } | undefined {
    const now = outline.items.length;
    const before = this.expected;
    const isHidden = this.there(outline) > now;
    const few = isHidden ? 0 : Math.max(FEW, before * SMALL_PART);
    return before - now > few ? { before, now } : undefined;
  }

  /** How many items a text holds, also hidden ones. */
  private there(outline: SaveOutline): number {
    return countSerials(outline) - this.unlisted;
  }
}
