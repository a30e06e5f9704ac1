import { openDialog } from '../../shared/dom/dialogs';
import { all, byId, make, maybeById } from '../../shared/dom/elements';
import { setText } from '../../shared/dom/status_text';
import { readStoredText, writeStoredText } from '../../shared/platform/storage';
import { publish } from '../../shared/publish';
import { mayLeave } from '../shell/leaving';
import { switchTab, tabOf, uncover, whenTabShown } from '../shell/tabs';
import { arrangeControls, fold, makePages, relabelAndFold, routeButton } from './workspace_arrange';
import {
  findRoute,
  groups,
  pageTitle,
  RouteHistory,
  SHARED_PANELS,
  sectionOf,
  sections,
  sectionWith,
  showsPanel,
} from './workspace_routes';

const MODE_KEY = 'qelt.workspace.mode.v1';
const DRAWER_WIDTH = '(max-width: 760px)';

const history = new RouteHistory();
/** The section that each tab shows, or showed last. */
const chosen = new Map<string, string>();

/**
 * The task layout, for the parts of the page that send the user somewhere. Hosts reach it as
 * `QeltWorkspace`, so members that the page itself doesn't use stay.
 */
export const workspace = {
  /** Off in the classic layout, where a tab is all there is to show. */
  enabled: false,
  groups,
  sections,
  open,
  revealPanel,
  onTabShown: sync,
};

/** Builds the task layout over the markup, unless the user prefers the classic one. Comes before all bindings. */
export function wireWorkspace(): void {
  workspace.enabled =
    new URLSearchParams(location.search).get('workspace') !== 'classic' &&
    readStoredText(MODE_KEY) !== 'classic';
  publish({ QeltWorkspace: workspace });
  const layoutButton = makeLayoutButton();
  document.querySelector('.header-main-actions')?.append(layoutButton);
  if (!workspace.enabled) {
    // The bar says it to those who see it.
    for (const tab of all('.tab-panel'))
      tab.prepend(make('h2', { class: 'visually-hidden', text: tab.getAttribute('aria-label') ?? '' }));
    return;
  }

  document.body.classList.add('qelt-workspace');
  buildNavigation();
  arrangeControls(layoutButton);
  makePages();
  relabelAndFold();
  wireAppMenu();
  document.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest<HTMLElement>('[data-workspace-tab]');
    if (button) open(button.dataset.workspaceTab!, button.dataset.workspaceSection);
  });
  for (const tab of Object.keys(sections)) applySection(tab);
  sync('boosting');
  whenTabShown({ name: 'task layout', run: sync });
}

/** Begins with the missions when the page's address asks for it. */
export function openMissionsReview(): void {
  const wanted = new URLSearchParams(location.search).get('missionsReview') === '1';
  if (wanted && workspace.enabled) open('boosting', 'missions');
}

function makeLayoutButton(): HTMLButtonElement {
  const button = make('button', {
    type: 'button',
    class: 'header-btn',
    text: workspace.enabled ? 'Classic layout' : 'New layout',
    title: 'Switch layout and reload the panel. Your saved classic layouts are retained.',
  });
  button.addEventListener('click', async () => {
    if (!(await mayLeave({ action: 'Reload anyway' }))) return;
    writeStoredText(MODE_KEY, workspace.enabled ? 'classic' : 'workspace');
    location.reload();
  });
  return button;
}

/** Shows a page: a tab, at one of its sections. */
function open(tab: string, section?: string): void {
  chosen.set(tab, section ?? '');
  switchTab(tab);
  document.querySelector('.tab-shell')?.scrollTo(0, 0);
  closeDrawer();
  document.querySelector<HTMLElement>(`#tab-${tab} .workspace-heading h2`)?.focus({ preventScroll: true });
}

/** Makes one panel visible in its tab; the classic layout shows them all. The tab itself is not switched. */
function revealPanel(panel: HTMLElement | null): boolean {
  const tab = panel && tabOf(panel);
  if (!workspace.enabled || !tab) return false;
  const home = sectionWith(tab, panel);
  if (home) {
    chosen.set(tab, home.id);
    sync(tab);
  }
  panel.classList.remove('workspace-section-hidden');
  for (const details of all<HTMLDetailsElement>(':scope > .workspace-scope', panel)) details.open = true;
  uncover(panel);
  return true;
}

/** Shows the panels of a tab's section, in the section's order. */
function applySection(tab: string): string {
  const section = sectionOf(tab, chosen.get(tab));
  const root = document.querySelector<HTMLElement>(`#tab-${tab} > .workspace-panels`);
  if (!section || !root) return '';
  const scope = root.querySelector<HTMLDetailsElement>('[data-qelt-panel="boost-target"] > .workspace-scope');
  if (scope && root.dataset.section !== section.id) scope.open = section.id === 'players';
  chosen.set(tab, section.id);
  root.dataset.section = section.id;
  let tools = 0;
  for (const panel of all(':scope > .panel', root)) {
    const id = panel.dataset.qeltPanel!;
    const visible = showsPanel(section, id);
    panel.classList.toggle('workspace-section-hidden', !visible);
    if (SHARED_PANELS.includes(id)) continue;
    panel.style.order = section.panels ? String(Math.max(0, section.panels.indexOf(id))) : '';
    if (visible) tools++;
  }
  root.classList.toggle('workspace-single-tool', tools === 1);
  root.style.setProperty('--tools', String(Math.max(1, tools)));
  return section.id;
}

/** Brings sections, heading, sidebar and history in line with the tab that is shown. */
function sync(tab: string): void {
  const section = applySection(tab);
  history.visit(tab, section);
  byId<HTMLButtonElement>('workspaceBackBtn').disabled = history.length === 0;
  const heading = document.querySelector(`#tab-${tab} > .workspace-heading`);
  setText(heading?.querySelector('h2') ?? null, pageTitle(tab, section));
  setText(
    heading?.querySelector('p') ?? null,
    findRoute(tab, section).group?.name ?? 'Your tools, organized by task',
  );
  markInSidebar(tab, section);
}

/** Marks the page's button in the sidebar, and opens the group around it alone. */
function markInSidebar(tab: string, section: string): void {
  const ofTab = all('#workspaceNavigation [data-workspace-tab]').filter(
    ({ dataset }) => dataset.workspaceTab === tab,
  );
  const current = ofTab.find(
    ({ dataset }) => (sectionOf(tab, dataset.workspaceSection)?.id ?? '') === section,
  );
  for (const button of all('#workspaceNavigation [aria-current]')) {
    button.classList.remove('active');
    button.removeAttribute('aria-current');
  }
  current?.classList.add('active');
  current?.setAttribute('aria-current', 'page');
  const place = current ?? ofTab[0] ?? null;
  for (const details of all<HTMLDetailsElement>('#workspaceNavigation details'))
    details.open = details.contains(place);
}

function buildNavigation(): void {
  const back = make('button', {
    type: 'button',
    id: 'workspaceBackBtn',
    text: 'Back',
    'aria-label': 'Back to previous page',
    disabled: true,
    'data-repeats': true,
  });
  back.addEventListener('click', () => {
    const last = history.back();
    if (last) open(last.tab, last.section);
  });
  const folds = groups.map(({ name, routes }) =>
    fold(
      name,
      'workspace-group',
      ...routes.map(({ label, tab, section }) => routeButton(label, tab, section)),
    ),
  );
  const close = make('button', { type: 'button', class: 'workspace-close', text: 'Close navigation' });
  close.addEventListener('click', closeDrawer);
  const sidebar = make(
    'aside',
    { id: 'workspaceNavigation', class: 'workspace-sidebar', 'aria-label': 'Workspaces' },
    make('p', { class: 'workspace-brand', text: 'Varnokit', title: 'Varnokit — Powered by Pell' }),
    close,
    make(
      'nav',
      { 'aria-label': 'Main workspaces' },
      routeButton('Home', 'boosting', 'overview'),
      back,
      ...folds,
    ),
    make('p', {
      class: 'muted-line',
      text: 'Search all tools with Ctrl+K. App → View has text size and spacing.',
    }),
  );
  const drawer = make('dialog', {
    id: 'workspaceDrawer',
    class: 'workspace-drawer',
    'aria-label': 'Workspaces',
  });
  drawer.addEventListener('cancel', (event) => {
    event.preventDefault();
    closeDrawer();
  });
  drawer.addEventListener('click', (event) => {
    if (event.target === drawer) closeDrawer();
  });
  const content = document.querySelector<HTMLElement>('.tab-shell')!;
  content.before(sidebar);
  content.after(drawer);

  const menu = make('button', {
    type: 'button',
    id: 'workspaceMenuBtn',
    class: 'workspace-menu-button',
    text: 'Navigation',
    'aria-controls': sidebar.id,
    'aria-expanded': 'false',
  });
  menu.addEventListener('click', () => (drawer.open ? closeDrawer() : openDrawer()));
  document.querySelector('.app-header')?.prepend(menu);
  matchMedia(DRAWER_WIDTH).addEventListener('change', ({ matches }) => {
    if (!matches) closeDrawer();
  });
}

function openDrawer(): void {
  const drawer = byId<HTMLDialogElement>('workspaceDrawer');
  document.body.classList.add('workspace-menu-open');
  byId('workspaceMenuBtn').setAttribute('aria-expanded', 'true');
  drawer.append(byId('workspaceNavigation'));
  openDialog(drawer, drawer.querySelector<HTMLElement>('.workspace-close')!);
}

function closeDrawer(): void {
  const drawer = maybeById<HTMLDialogElement>('workspaceDrawer');
  if (!drawer?.open) return;
  drawer.close();
  const sidebar = byId('workspaceNavigation');
  drawer.parentElement?.prepend(sidebar);
  document.body.classList.remove('workspace-menu-open');
  const menu = byId('workspaceMenuBtn');
  menu.setAttribute('aria-expanded', 'false');
  const next = matchMedia(DRAWER_WIDTH).matches
    ? menu
    : sidebar.querySelector<HTMLElement>('[aria-current="page"]');
  next?.focus();
}

/** The menu's body floats above the page, beside its button and within the window. */
function wireAppMenu(): void {
  const menu = document.querySelector<HTMLDetailsElement>('.workspace-app-menu');
  const body = menu?.querySelector<HTMLElement>('.workspace-app-menu-body');
  if (!menu || !body) return;
  const place = () => {
    if (!menu.open) return;
    const { bottom, right } = menu.getBoundingClientRect();
    const width = Math.min(260, innerWidth - 32);
    const top = Math.max(16, Math.min(bottom + 8, innerHeight - 160));
    const left = Math.max(16, Math.min(right - width, innerWidth - width - 16));
    Object.assign(body.style, {
      width: `${width}px`,
      top: `${top}px`,
      left: `${left}px`,
      maxHeight: `${innerHeight - top - 16}px`,
    });
  };
  menu.addEventListener('toggle', place);
  addEventListener('resize', place);
  for (const each of [menu, ...all<HTMLDetailsElement>('.support-panel')]) closeByItself(each);
}

/** Closes a menu once something in it was chosen, the user goes on elsewhere or presses Escape. */
export function closeByItself(menu: HTMLDetailsElement): void {
  const close = () => {
    if (!menu.open) return;
    // Inside, the focus would be lost with the menu.
    if (menu.contains(document.activeElement)) menu.querySelector('summary')?.focus();
    menu.open = false;
  };
  menu.addEventListener('click', ({ target }) => {
    // The View menu's buttons are pressed again and again, until the page looks right.
    if ((target as Element).closest('button:not(#viewMenu *)')) close();
  });
  for (const event of ['click', 'focusin'])
    document.addEventListener(event, ({ target }) => {
      if (!menu.contains(target as Node)) close();
    });
  document.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || !menu.open) return;
    event.preventDefault();
    close();
  });
}
