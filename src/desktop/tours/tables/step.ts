import type { AddressName } from '../../../shared/addresses';

/** A button under a step's text: to a page outside the app, or to the Updates tab. */
export type WalkthroughLink = { label: string } & ({ address: AddressName } | { action: 'updates-tab' });

/** One card of a tour. */
export interface WalkthroughStep {
  title: string;
  body: string;
  tab: string;
  /** Selectors of what to light; the first that finds something visible counts. The chooser has none. */
  targets: string[];
  /** The page of the task layout to open first. */
  section?: string;
  /** Panels to bring out besides the target's own. */
  revealPanels?: string[];
  /** The target lies in the inventory's detail pane, which is closed until an item is selected. */
  revealInvDetail?: boolean;
  links?: WalkthroughLink[];
  /** Also says whether the game's mod is installed. */
  sdk?: boolean;
  /** Lists the other tours. */
  type?: 'choices';
}

type Extras = Omit<WalkthroughStep, 'title' | 'body' | 'tab' | 'targets'>;

/** A step on a tab. Its selectors are looked for within that tab, unless they begin with an id. */
export function step(
  tab: string,
  target: string | string[],
  title: string,
  body: string,
  extras: Extras = {},
): WalkthroughStep {
  const targets = [target].flat().map((each) => (each.startsWith('#') ? each : `#tab-${tab} ${each}`));
  return { title, body, tab, targets, ...extras };
}

/** Steps that all stand on one tab. */
export function stepsOn(
  tab: string,
  rows: [target: string | string[], title: string, body: string, extras?: Extras][],
): WalkthroughStep[] {
  return rows.map((row) => step(tab, ...row));
}

/** The selector of a panel. */
export function panel(id: string): string {
  return `[data-qelt-panel="${id}"]`;
}

export const TOOLBAR = '.qelt-layout-toolbar';
