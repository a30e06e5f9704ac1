import type { Payload } from '../../bridges/game_contract';
import {
  basicLabel,
  type QuickMenuSnapshot,
  type SlotPlace,
  slotAt,
  USUAL_LIMITS,
} from '../../shared/game/quick_menu';
import type { SlotContent } from '../../shared/game/quick_menu_edits';
import { fieldsOf, listOf } from '../../shared/loose_data';
import { sameData } from '../../shared/records';
import { textOf, wholeTextNumber } from '../../shared/text';

/** A slot as the phone keeps it. */
interface QuickSlot {
  /** Its place on the page, from 1. */
  slot: number;
  /** Empty for a slot without a command. */
  commandId: string;
  label: string;
  payload: Payload | null;
  /** The label is the user's own. */
  renamed: boolean;
}

/** The phone's copy of the game's quick menu. */
export interface QuickLayout {
  version: number;
  /** Nothing is decided by the two revisions: whether menus differ is seen in their slots. */
  baseRevision: string;
  localRevision: string;
  /** It holds changes that the game lacks, so that no pull may replace it unasked. */
  dirty: boolean;
  pages: { name: string; slots: QuickSlot[] }[];
}

/** What a slot holds, wherever it is. */
export type Content = Omit<QuickSlot, 'slot'>;

const now = () => new Date().toISOString();

function pagesOf(contentAt: (place: SlotPlace) => Content | undefined): QuickLayout['pages'] {
  return Array.from({ length: USUAL_LIMITS.maxPages }, (_, page) => ({
    name: `Page ${page + 1}`,
    slots: Array.from({ length: USUAL_LIMITS.slotsPerPage }, (_, slot) => {
      const empty = { commandId: '', label: `Slot ${slot + 1}`, payload: null, renamed: false };
      return { ...(contentAt({ page, slot }) ?? empty), slot: slot + 1 };
    }),
  }));
}

export const quickSlotAt = (layout: QuickLayout, { page, slot }: SlotPlace) =>
  layout.pages[page]!.slots[slot]!;

/** What the user sees at a place; nothing when it has no command. */
export function shownAt(layout: QuickLayout, place: SlotPlace): SlotContent | undefined {
  const { commandId: action, label, payload, renamed } = quickSlotAt(layout, place);
  return action ? { action, custom_label: renamed ? label : '', payload: payload ?? {} } : undefined;
}

/** The layout in what the phone has stored; an empty one when that is none. */
export function readQuickLayout(stored?: unknown): QuickLayout {
  const { version, baseRevision, localRevision, dirty, pages } = fieldsOf(stored);
  return {
    version: wholeTextNumber(version) || 1,
    baseRevision: textOf(baseRevision),
    localRevision: textOf(localRevision) || now(),
    dirty: dirty === true && listOf(pages).length > 0,
    pages: pagesOf(({ page, slot }) => {
      const kept = fieldsOf(listOf(fieldsOf(listOf(pages)[page]).slots)[slot]);
      const [commandId, renamed] = [textOf(kept.commandId), kept.renamed === true];
      if (!commandId && !renamed) return undefined;
      const label = textOf(kept.label) || `Slot ${slot + 1}`;
      return { commandId, label, payload: commandId ? fieldsOf(kept.payload) : null, renamed };
    }),
  };
}

/** The game's menu as the phone keeps it. */
export function mapBridgeQuickMenu(snapshot: QuickMenuSnapshot): QuickLayout {
  return {
    version: wholeTextNumber(snapshot.version) || 1,
    baseRevision: textOf(snapshot.layout?.revision ?? snapshot.revision ?? now()),
    localRevision: now(),
    dirty: false,
    pages: pagesOf((place) => {
      const slot = slotAt(snapshot, place);
      if (!slot) return undefined;
      const { action, custom_label: custom, payload } = slot;
      return {
        commandId: action,
        label: custom || basicLabel(snapshot, action),
        payload,
        renamed: custom !== '',
      };
    }),
  };
}

const slotsOf = (layout: QuickLayout) => layout.pages.flatMap(({ slots }) => slots);
const isTaken = ({ commandId, renamed }: QuickSlot) => commandId !== '' || renamed;

/** Whether two slots do the same. One command with other values, such as a journey to another map, does something else. */
const sameDeed = (a: QuickSlot, b: QuickSlot) =>
  a.commandId === b.commandId && sameData(a.payload ?? {}, b.payload ?? {});

const sameSlot = (a: QuickSlot, b: QuickSlot) =>
  sameDeed(a, b) && a.renamed === b.renamed && (!a.renamed || a.label === b.label);

function differs(layout: QuickLayout, pulled: QuickLayout): boolean {
  const theirs = slotsOf(pulled);
  return slotsOf(layout).some((slot, at) => !sameSlot(slot, theirs[at]!));
}

/** Whether a menu has this content at these places; without any, whether they are empty. */
export function showsContent(layout: QuickLayout, places: readonly SlotPlace[], content?: Content): boolean {
  return places.every((place) => {
    const shown = quickSlotAt(layout, place);
    return content ? sameSlot(shown, { ...content, slot: shown.slot }) : !isTaken(shown);
  });
}

const isIn = (places: readonly SlotPlace[], { page, slot }: SlotPlace) =>
  places.some((place) => place.page === page && place.slot === slot);

/**
 * With a slot that was made on the phone, unless the game's menu shows it already. A game that has `confirmed` the
 * slot may have put its values into other words.
 */
export function withOwnSlot(
  layout: QuickLayout,
  place: SlotPlace,
  own: Content,
  confirmed: boolean,
): QuickLayout {
  const isShown = confirmed
    ? quickSlotAt(layout, place).commandId === own.commandId
    : showsContent(layout, [place], own);
  if (isShown) return layout;
  const pages = pagesOf((other) => (isIn([place], other) ? own : quickSlotAt(layout, other)));
  return { ...layout, localRevision: now(), dirty: true, pages };
}

/**
 * The phone's layout once the game has told its own. One with changes of its own keeps them, and takes over only
 * the places that the user has just `written` to the game.
 */
export function followGame(
  local: QuickLayout,
  pulled: QuickLayout,
  written: readonly SlotPlace[],
): QuickLayout {
  if (!local.dirty) return pulled;
  const pages = pagesOf((place) => quickSlotAt(isIn(written, place) ? pulled : local, place));
  const kept = { ...local, pages };
  return differs(kept, pulled) ? kept : pulled;
}

/**
 * The game's layout with all that only the phone has: its labels, and its other slots in the free places of the
 * last page, then of the pages before it. Nothing when they don't fit, as no slot may be lost.
 */
export function mergeQuickLayouts(pulled: QuickLayout, local: QuickLayout): QuickLayout | undefined {
  const merged = structuredClone(pulled);
  const free = [...merged.pages].reverse().flatMap(({ slots }) => slots.filter((slot) => !isTaken(slot)));
  const unmatched = new Set(slotsOf(merged).filter(isTaken));
  const claim = (fits: (theirs: QuickSlot) => boolean) => {
    const found = [...unmatched].reverse().find(fits);
    if (found) unmatched.delete(found);
    return found;
  };
  // Paired first is what stands in the same place, then what has only moved: a merge can be repeated without a change.
  const places = slotsOf(merged);
  const changed = slotsOf(local)
    .filter((own, at) => isTaken(own) && !claim((theirs) => theirs === places[at] && sameSlot(own, theirs)))
    .filter((own) => !claim((theirs) => sameSlot(own, theirs)));
  for (const own of changed) {
    const twin = claim((theirs) => sameDeed(theirs, own));
    if (twin && !own.renamed) continue;
    const place = twin ?? free.shift();
    if (!place) return undefined;
    Object.assign(place, structuredClone(own), { slot: place.slot });
  }
  return {
    ...merged,
    baseRevision: pulled.localRevision,
    localRevision: now(),
    dirty: differs(merged, pulled),
  };
}
