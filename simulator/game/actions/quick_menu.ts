import { slotsIn } from '../../../src/shared/game/quick_menu';
import type { Game } from '../game';
import { done, type Family, type Payload, Refusal, remembered, text, whole } from './table';

const LIMITS = { max_pages: 5, slots_per_page: 21, grid_cols: 3 };

interface Slot {
  action: string;
  label_mode: string;
  custom_label: string;
  payload: Payload;
}

type Page = (Slot | null)[];

const emptyPage = (): Page => Array(LIMITS.slots_per_page).fill(null);
const slot = (action: string, payload: Payload = {}, label = ''): Slot => ({
  action,
  label_mode: label ? 'custom' : 'basic',
  custom_label: label,
  payload,
});

const stateOf = remembered(() => {
  const pages = Array.from({ length: LIMITS.max_pages }, emptyPage);
  pages[0]!.splice(
    0,
    3,
    slot('max_all'),
    slot('instant_drops_toggle'),
    slot('set_level', { xp_track: 'player', level: 70 }, 'Level 70'),
  );
  return {
    revision: 1,
    layout: {
      pages,
      page: 0,
      chrome: { rarity_panel_equipped: false } as Payload,
      edit_mode: false as unknown,
      drop_lock: false as unknown,
    },
  };
});

/** The layout after a change. */
function changed(game: Game, message: string) {
  const state = stateOf(game);
  state.revision++;
  return done(message, { revision: state.revision, layout: { ...state.layout, revision: state.revision } });
}

function pageOf(game: Game, value: unknown): number {
  const page = whole(value, -1, LIMITS.max_pages, -1);
  if (!stateOf(game).layout.pages[page]) throw new Refusal('The quick menu has no such page.');
  return page;
}

/** What GET /quick_menu answers; `menu` holds the labels of what a slot can do. */
export function quickMenuOf(game: Game, menu: Record<string, string>): Record<string, unknown> {
  const { revision, layout } = stateOf(game);
  return {
    ok: true,
    version: 1,
    revision,
    layout: { ...layout, revision },
    catalog: Object.fromEntries(
      Object.entries(menu).map(([id, basic]) => [id, { basic, assignable: true, aliases: [] }]),
    ),
    assignable_actions: Object.keys(menu),
    limits: LIMITS,
  };
}

/** The menu that players open inside the game. */
export const quickMenu: Family = {
  actions: {
    quick_menu_assign_slot(game, payload) {
      const page = pageOf(game, payload.page);
      const at = whole(payload.slot, -1, LIMITS.slots_per_page, -1);
      if (at < 0 || at >= LIMITS.slots_per_page) throw new Refusal('The page has no such slot.');
      const action = text(payload.action);
      stateOf(game).layout.pages[page]![at] = action
        ? {
            action,
            label_mode: text(payload.label_mode) || 'basic',
            custom_label: text(payload.custom_label),
            payload: (payload.command_payload as Payload | undefined) ?? {},
          }
        : null;
      return changed(game, action ? `Slot ${at + 1} runs ${action}.` : `Slot ${at + 1} is empty.`);
    },
    quick_menu_clear_page(game, payload) {
      const page = pageOf(game, payload.page);
      stateOf(game).layout.pages[page] = emptyPage();
      // Pages read the menu again when a reply comes without it.
      const { layout: _layout, ...reply } = changed(game, `Page ${page + 1} is empty.`);
      return reply;
    },
    quick_menu_set_layout(game, payload) {
      if (!Array.isArray(payload.pages)) throw new Refusal('The layout needs its pages.');
      const pages = payload.pages.slice(0, LIMITS.max_pages).map((page) => {
        const slots = slotsIn(page).slice(0, LIMITS.slots_per_page) as Page;
        return [...slots, ...emptyPage().slice(slots.length)];
      });
      const { layout } = stateOf(game);
      Object.assign(layout, {
        pages: [...pages, ...Array.from({ length: LIMITS.max_pages - pages.length }, emptyPage)],
        page: whole(payload.page, 0, LIMITS.max_pages - 1),
        chrome: payload.chrome ?? layout.chrome,
        edit_mode: payload.edit_mode ?? layout.edit_mode,
        drop_lock: payload.drop_lock ?? layout.drop_lock,
      });
      return changed(game, 'The quick menu is saved.');
    },
  },
};
