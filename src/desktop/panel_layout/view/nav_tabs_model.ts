import { fieldsOf, listOf } from '../../../shared/loose_data';

const DEFAULT_HIDDEN_NAV_TABS = ['activity', 'mobile-gateway', 'report', 'updates'];

/** Unfinished tabs: hidden until they are unlocked, whatever the record says. */
export const WIP_NAV_TABS = ['combat-vehicle'];

/** The tab that the page starts on. It can't be hidden, so the bar is never empty. */
const HOME = 'boosting';

/** The tab bar from left to right, and the tabs whose buttons are hidden. */
export interface NavTabsState {
  order: string[];
  hidden: string[];
}

/** What was stored: today's record, the one of an older release, and the unlocked tabs. */
interface StoredTabs {
  current?: unknown;
  older?: unknown;
  unlocked?: unknown;
}

/** The stored bar, fitted to the tabs that the page has. */
export function readNavTabs(tabs: readonly string[], { current, older, unlocked }: StoredTabs): NavTabsState {
  const record = fieldsOf(current ?? older);
  const known = (ids: readonly unknown[]) =>
    [...new Set(ids)].filter((id): id is string => tabs.includes(id as string));
  const hidden = known([...listOf(record.hidden), ...(current ? [] : DEFAULT_HIDDEN_NAV_TABS)]);
  return {
    order: known([...listOf(record.order), ...tabs]),
    hidden: [
      ...hidden.filter((id) => id !== HOME && !WIP_NAV_TABS.includes(id)),
      ...WIP_NAV_TABS.filter((id) => !listOf(unlocked).includes(id)),
    ],
  };
}

/** Puts a tab where another stands: behind it when it comes from the left, else before it. */
export function moveNavTab(state: NavTabsState, id: string, onto: string | undefined): NavTabsState {
  const index = state.order.indexOf(onto ?? '');
  if (index < 0 || !state.order.includes(id)) return state;
  const order = state.order.filter((other) => other !== id);
  order.splice(index, 0, id);
  return { ...state, order };
}

/** Hides or shows a tab's button. */
export function setNavTabHidden(state: NavTabsState, id: string, hidden: boolean): NavTabsState {
  const others = state.hidden.filter((other) => other !== id);
  return { ...state, hidden: hidden && id !== HOME ? [...others, id] : others };
}
