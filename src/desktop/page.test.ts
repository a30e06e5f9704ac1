// @vitest-environment happy-dom

import { beforeAll, describe, expect, it } from 'vitest';
import { showDesktopPage } from '../../tests/desktop_page';
import { all } from '../shared/dom/elements';
import { groups, placeUnlisted, RouteHistory, sectionOf, sections } from './workspace/workspace_routes';

beforeAll(() => {
  showDesktopPage();
});

describe('the page', () => {
  it('names every element and panel once, and refers only to those it has', () => {
    // Keeps the second and later occurrences, so `['a', 'b', 'a']` gives `['a']`, and a failure
    // names the repeated id.
    const twice = (values: string[]) => values.filter((value, index) => values.indexOf(value) !== index);
    expect(twice(all('[id]').map((node) => node.id))).toEqual([]);
    expect(twice(all('[data-qelt-panel]').map((node) => node.dataset.qeltPanel!))).toEqual([]);
    // Each value is looked up whole as one id, so a list of ids separated by spaces would count as
    // a missing element.
    const named = ['for', 'aria-labelledby', 'aria-controls'].flatMap((name) =>
      all(`[${name}]`).map((node) => node.getAttribute(name)!),
    );
    expect(named.filter((id) => !document.getElementById(id))).toEqual([]);
    const opened = all('[data-open-panel]').map((node) => node.dataset.openPanel!);
    expect(opened.filter((id) => !document.querySelector(`[data-qelt-panel="${id}"]`))).toEqual([]);
  });

  it('gives every control a name', () => {
    // A wrapping label, an `aria-label` or a `for` that points here counts as a name;
    // `aria-labelledby` does not.
    const nameless = all('input:not([type="hidden"]), select, textarea').filter(
      (node) =>
        !node.closest('label') &&
        !node.hasAttribute('aria-label') &&
        !document.querySelector(`[for="${node.id}"]`),
    );
    expect(nameless.map((node) => node.id)).toEqual([]);
  });

  it('has a tab panel for each tab button, and for each page of the task layout', () => {
    const panels = all('.tab-panel').map((node) => node.id.replace('tab-', ''));
    // Compares order as well as names: the buttons must stand in the same order as the panels in
    // the page.
    expect(all('.tab-bar [data-tab]').map((node) => node.dataset.tab)).toEqual(panels);
    const routes = groups.flatMap((group) => group.routes);
    expect(routes.filter((route) => !panels.includes(route.tab))).toEqual([]);
    // Comparing ids also catches an answer that is some other section than the one the route asked
    // for.
    expect(
      routes.filter((route) => route.section && sectionOf(route.tab, route.section)?.id !== route.section),
    ).toEqual([]);
  });

  it('lists every panel in one of the sections of its tab, and shows one that is missing there beside its neighbour', () => {
    const listed = Object.values(sections).flatMap((list) => list.flatMap((section) => section.panels ?? []));
    const placed = Object.keys(sections).flatMap((tab) => all(`#tab-${tab} [data-qelt-panel]`));
    // These two may stay unlisted; another unlisted panel under a tab with sections fails here by
    // its id.
    expect(placed.map((node) => node.dataset.qeltPanel!).filter((id) => !listed.includes(id))).toEqual([
      'boost-result',
      'move-result',
    ]);
    // `placeUnlisted` changes the shared `sections` in place, so a deep copy is kept to put back
    // at the end.
    const before = structuredClone(sections);
    // `new-last` joins the section of `travel-xyz`, the panel before it. `new-first` has none
    // before it and lands right after `travel-main`, the next one.
    placeUnlisted('map-travel', ['new-first', 'travel-main', 'travel-favorites', 'travel-xyz', 'new-last']);
    expect(sections['map-travel']!.map(({ panels }) => panels)).toEqual([
      ['travel-main', 'new-first', 'travel-favorites'],
      ['travel-xyz', 'new-last'],
      ['travel-reveal'],
      undefined,
    ]);
    Object.assign(sections, before);
  });
});

describe('the way back', () => {
  it('leads through the pages seen, without repeats', () => {
    const history = new RouteHistory();
    // The second `levels` repeats the current page and must not become a step of its own.
    for (const section of ['overview', 'levels', 'levels']) history.visit('boosting', section);
    history.visit('inventory', '');
    expect(history.back()).toEqual({ tab: 'boosting', section: 'levels' });
    // Visiting the page that `back()` has just given adds nothing, so the next step leads on to
    // `overview` instead of staying at `levels`.
    history.visit('boosting', 'levels');
    expect(history.back()).toEqual({ tab: 'boosting', section: 'overview' });
    expect(history.back()).toBeUndefined();
  });

  it('forgets the oldest of more than 60 pages', () => {
    const history = new RouteHistory();
    // Visits 62 pages, 0 to 61. Page 61 is the current one, which leaves 61 behind it; page 0 is
    // dropped, and 1 to 60 remain.
    for (let page = 0; page <= 61; page++) history.visit('boosting', String(page));
    expect(history.length).toBe(60);
    let oldest = history.back();
    while (history.length > 0) oldest = history.back();
    expect(oldest?.section).toBe('1');
  });
});
