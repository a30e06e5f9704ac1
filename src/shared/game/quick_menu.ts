import { fieldsOf, listOf } from '../loose_data';
import { leadingInt, textOf, wholeTextNumber } from '../text';

type Fields = Record<string, unknown>;

/** A command in the menu that players open inside the game with F7. */
export interface QuickMenuSlot {
  action: string;
  /** "basic", "custom", or "alias" with the number of one of the command's other labels. */
  label_mode: string;
  custom_label: string;
  /** The values that the command is fired with. */
  payload: Fields;
}

/** The menu as the game keeps it. What the pages don't read goes back to it unchanged. */
interface QuickMenuLayout {
  pages?: unknown;
  /** The page that the game shows. */
  page?: unknown;
  revision?: unknown;
  chrome?: Fields;
  edit_mode?: unknown;
  drop_lock?: unknown;
}

/** What `GET /quick_menu` answers. Replies to changes of the menu may carry some of it. */
export interface QuickMenuSnapshot {
  ok?: boolean;
  version?: unknown;
  revision?: unknown;
  layout?: QuickMenuLayout;
  /** The game's commands by their ids, with their labels. */
  catalog?: Record<string, { basic?: string; assignable?: boolean; aliases?: string[] }>;
  assignable_actions?: string[];
  limits?: { max_pages?: unknown; slots_per_page?: unknown; grid_cols?: unknown };
}

type Held = QuickMenuSnapshot | undefined;

/** Where a slot is. Both count from 0. */
export interface SlotPlace {
  page: number;
  slot: number;
}

export const USUAL_LIMITS = { maxPages: 5, slotsPerPage: 21, gridCols: 3 };
export const LONGEST_LABEL = 48;

/** How large the game's menu is. */
export function quickMenuLimits(snapshot: Held): typeof USUAL_LIMITS {
  const read = (value: unknown, usual: number) => Math.max(1, Math.trunc(wholeTextNumber(value)) || usual);
  const { max_pages, slots_per_page, grid_cols } = snapshot?.limits ?? {};
  return {
    maxPages: read(max_pages, USUAL_LIMITS.maxPages),
    slotsPerPage: read(slots_per_page, USUAL_LIMITS.slotsPerPage),
    gridCols: read(grid_cols, USUAL_LIMITS.gridCols),
  };
}

/** The slots of a page, which is a list of them or holds one as `slots`. */
export const slotsIn = (page: unknown) => listOf(Array.isArray(page) ? page : fieldsOf(page).slots);

/** What a slot holds; nothing when it is empty. */
export function slotAt(snapshot: Held, place: SlotPlace): QuickMenuSlot | undefined {
  const entry = fieldsOf(slotsIn(listOf(snapshot?.layout?.pages)[place.page])[place.slot]);
  const action = textOf(entry.action);
  if (!action) return undefined;
  return {
    action,
    label_mode: textOf(entry.label_mode) || 'basic',
    custom_label: textOf(entry.custom_label),
    payload: fieldsOf(entry.payload),
  };
}

/** The places of a page, in their order. */
export const placesOn = (snapshot: Held, page: number): SlotPlace[] =>
  Array.from({ length: quickMenuLimits(snapshot).slotsPerPage }, (_, slot) => ({ page, slot }));

/** The first free slot, on this page or else on those after it; nothing when the whole menu is full. */
export function freePlace(snapshot: Held, page: number): SlotPlace | undefined {
  const { maxPages } = quickMenuLimits(snapshot);
  return Array.from({ length: maxPages }, (_, step) => (page + step) % maxPages)
    .flatMap((each) => placesOn(snapshot, each))
    .find((place) => !slotAt(snapshot, place));
}

/** What the game calls a command; its id when the game has no label for it. */
export const basicLabel = (snapshot: Held, action: string) =>
  textOf(snapshot?.catalog?.[action]?.basic) || action;

/** The label that the game shows on a slot. */
export function quickMenuSlotLabel(snapshot: Held, slot: QuickMenuSlot): string {
  const { action, label_mode: mode, custom_label: custom } = slot;
  if (mode === 'custom' && custom) return custom;
  const aliases = listOf(snapshot?.catalog?.[action]?.aliases);
  const alias = mode.startsWith('alias') ? textOf(aliases[leadingInt(mode.slice('alias'.length))]) : '';
  return alias || basicLabel(snapshot, action);
}

/** Whether the game lets a slot hold this command. */
export const isAssignable = (snapshot: Held, action: string) =>
  snapshot?.catalog?.[action]?.assignable === true;

/** The commands that a slot may hold. Its own stays among them, as the user may only want to rename it. */
export function assignableCommands(snapshot: Held, own = ''): string[] {
  const { assignable_actions: listed, catalog = {} } = snapshot ?? {};
  const commands = Array.isArray(listed)
    ? listed.map(String)
    : Object.keys(catalog).filter((id) => isAssignable(snapshot, id));
  return commands.length && own ? [...new Set([...commands, own])] : commands;
}

/** Why a command that the game ran can't be pinned; empty when it can, or when only the game can tell. */
export const pinProblem = (snapshot: Held, action: string) =>
  snapshot?.catalog && !isAssignable(snapshot, action) ? `${action} is not assignable to Quick Menu.` : '';

/** The payload of `quick_menu_assign_slot`. The empty action clears the slot. */
export function slotAssignment(
  { page, slot }: SlotPlace,
  action: string,
  label = '',
  payload: unknown = {},
): Fields {
  const custom = label.trim().slice(0, LONGEST_LABEL);
  return {
    page,
    slot,
    action,
    label_mode: custom ? 'custom' : 'basic',
    custom_label: custom,
    command_payload: fieldsOf(payload),
  };
}

/** Whether the game's menu shows the rarity sliders. */
export const hasRarityPanel = (snapshot: Held) => Boolean(snapshot?.layout?.chrome?.rarity_panel_equipped);
