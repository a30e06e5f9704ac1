import { fieldsOf, listOf } from '../loose_data';
import { sameData } from '../records';
import { textOf } from '../text';
import {
  basicLabel,
  placesOn,
  type QuickMenuSlot,
  type QuickMenuSnapshot,
  quickMenuSlotLabel,
  type SlotPlace,
  slotAssignment,
  slotAt,
  slotsIn,
} from './quick_menu';

type Fields = Record<string, unknown>;

/** What a slot does, and the label that somebody gave it. */
export type SlotContent = Pick<QuickMenuSlot, 'action' | 'custom_label' | 'payload'>;

/** A change of the game's menu. */
export interface MenuEdit {
  action: 'quick_menu_assign_slot' | 'quick_menu_clear_page' | 'quick_menu_set_layout';
  /** The slots that it writes. */
  places: readonly SlotPlace[];
  /** What is sent, given the menu as it stands when the edit is made. */
  payload(menu: QuickMenuSnapshot): Fields;
  /** What the user sees at these places, and so means to replace. Without it, he only knows what he has just clicked. */
  seen?(place: SlotPlace): SlotContent | undefined;
}

/** Puts a command into a slot. The empty one clears it. */
export function slotEdit(place: SlotPlace, command: string, label?: string, values?: unknown): MenuEdit {
  const payload = slotAssignment(place, command, label, values);
  return { action: 'quick_menu_assign_slot', places: [place], payload: () => payload };
}

/** Empties a page. */
export const pageClearing = (menu: QuickMenuSnapshot | undefined, page: number): MenuEdit => ({
  action: 'quick_menu_clear_page',
  places: placesOn(menu, page),
  payload: () => ({ page }),
});

/** What is asked before that. */
export const clearPageQuestion = ({ places }: MenuEdit) =>
  `Clear all ${places.length} slots on page ${places[0]!.page + 1}?`;

/** Shows or hides the rarity sliders. The game takes this only with the whole menu, so every slot is written anew. */
export const sliderEdit = (page: number, equipped: boolean): MenuEdit => ({
  action: 'quick_menu_set_layout',
  places: [],
  payload({ layout = {} }) {
    const { pages, edit_mode, drop_lock, chrome } = layout;
    return { pages, page, edit_mode, drop_lock, chrome: { ...chrome, rarity_panel_equipped: equipped } };
  },
});

/**
 * What a slot holds of a command that the game has run. It names nobody, unless it was for several: in the game's menu a
 * command reaches whom the game selects by then, and a guest's name would outlive his visit. A label of the game's own is
 * not kept as the user's.
 */
export function pinOf(
  menu: QuickMenuSnapshot | undefined,
  { action = '', label, payload }: { action?: string; label?: string; payload?: unknown },
) {
  const basic = basicLabel(menu, action);
  const name = textOf(label) || basic;
  const { target_player: _player, infinite_jump_target: _jumper, ...values } = fieldsOf(payload);
  if (listOf(values.party_indices).length < 2) delete values.party_indices;
  return { name, label: name === basic || name === action ? '' : name, values };
}

const isSeen = (now: SlotContent, seen: SlotContent | undefined) =>
  seen?.action === now.action &&
  sameData(seen.payload, now.payload) &&
  (!now.custom_label || now.custom_label === seen.custom_label);

/** What is asked before an edit, given the menu as it stands; empty when it replaces only what the user sees there. */
function replaceQuestion(menu: QuickMenuSnapshot, { places, seen }: MenuEdit): string {
  const unseen = places.flatMap((place) => {
    const now = slotAt(menu, place);
    return now && !isSeen(now, seen?.(place)) ? quickMenuSlotLabel(menu, now) : [];
  });
  return unseen.length ? `The game’s menu has this here now: ${unseen.join(', ')}. Replace it?` : '';
}

/** What a slot will hold once the game has carried out an edit that it has taken. */
interface OpenSlot {
  place: SlotPlace;
  entry: Fields | null;
}

function openSlots({ places }: MenuEdit, payload: Fields): OpenSlot[] {
  const { action, label_mode, custom_label, command_payload } = payload;
  const entry = action ? { action, label_mode, custom_label, payload: command_payload } : null;
  return places.map((place) => ({ place, entry }));
}

function withOpenSlots(menu: QuickMenuSnapshot, open: readonly OpenSlot[]): QuickMenuSnapshot {
  if (!open.length) return menu;
  const pages = [...listOf(menu.layout?.pages)];
  for (const { place, entry } of open) {
    const page = fieldsOf(pages[place.page]);
    const slots = [...slotsIn(pages[place.page])];
    slots[place.slot] = entry;
    pages[place.page] = page.slots ? { ...page, slots } : slots;
  }
  // The game has no such revision yet.
  return { ...menu, revision: undefined, layout: { ...menu.layout, pages } };
}

/** How a page makes an edit. */
interface Maker<Reply> {
  /** Reads the menu through `read` below; answers nothing when that failed and the user was told. */
  read(): Promise<QuickMenuSnapshot | undefined>;
  mayReplace(question: string, menu: QuickMenuSnapshot): Promise<boolean>;
  send(action: MenuEdit['action'], payload: Fields): Promise<Reply>;
  /** Whether the game has taken the edit and still has to carry it out. Without an answer, nobody knows that. */
  isOpen(reply: Reply): boolean;
  /** Shows what came of it, before the next edit begins. */
  after?(reply: Reply): Promise<void>;
}

/**
 * The edits of a page. Each waits for those before it, and is made on the menu as it stands then. While a game is
 * paused it only takes them down; so they are laid over the menu that it tells, as long as it `isBehind`.
 */
export function createMenuEdits(isBehind: () => Promise<boolean>) {
  let latest: Promise<unknown> = Promise.resolve();
  let open: OpenSlot[] = [];
  let clicked: { place: SlotPlace; slot: SlotContent | undefined } | undefined;

  async function make<Reply>(edit: MenuEdit, page: Maker<Reply>): Promise<Reply | undefined> {
    const menu = await page.read();
    if (!menu) return undefined;
    const question = replaceQuestion(menu, edit);
    if (question && !(await page.mayReplace(question, menu))) return undefined;
    const payload = edit.payload(menu);
    const reply = await page.send(edit.action, payload);
    open = open.filter(({ place }) => !edit.places.some((written) => sameData(written, place)));
    if (page.isOpen(reply)) open.push(...openSlots(edit, payload));
    await page.after?.(reply);
    return reply;
  }

  return {
    /** Notes that the user has clicked a slot, and what he saw there. */
    click(place: SlotPlace, slot: SlotContent | undefined): void {
      clicked = { place, slot };
    },

    /** Whoever comes back to the menu later no longer knows what he had clicked. */
    forgetClick(): void {
      clicked = undefined;
    },

    /** Lets go of what another game has taken. */
    forget(): void {
      clicked = undefined;
      open = [];
    },

    /** Reads the game's menu as it will stand once the game has carried out all that it has taken. */
    async read<Menu extends QuickMenuSnapshot | undefined>(
      fetchMenu: () => Promise<Menu>,
    ): Promise<Menu | QuickMenuSnapshot> {
      const known = open;
      if (known.length && !(await isBehind())) open = open.filter((slot) => !known.includes(slot));
      const menu = await fetchMenu();
      return menu && withOpenSlots(menu, open);
    },

    /** Makes an edit, and answers the game's reply; nothing when the user has kept what was there. */
    make<Reply>(edit: MenuEdit, page: Maker<Reply>): Promise<Reply | undefined> {
      const known = clicked;
      const isKnown = (place: SlotPlace) => sameData(place, known?.place);
      // What stands there after this edit, he has not seen yet.
      if (edit.places.some(isKnown)) clicked = undefined;
      const seen = (place: SlotPlace) => (isKnown(place) ? known?.slot : undefined);
      const turn = latest.then(() => make({ seen, ...edit }, page));
      latest = turn.catch(() => undefined);
      return turn;
    },
  };
}
