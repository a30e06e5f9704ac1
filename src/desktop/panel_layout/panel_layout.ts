import { byId } from '../../shared/dom/elements';
import { tabOf, whenTabShown } from '../shell/tabs';
import { forgetState, getTabLayoutMode, type LayoutMode, saveTabLayoutMode } from './layout_storage';
import { TabLayout } from './tab_layout';
import { refreshViewPanelsSection } from './view/view_menu';

const SPAWNER = 'dev-spawner';

/** The tabs that have been laid out. The task layout marks no tab for it, so there it stays empty. */
const layouts = new Map<string, TabLayout>();

const shownTab = () => tabOf(document.querySelector('.tab-panel.active')!);
const listPanels = () => refreshViewPanelsSection(layouts.get(shownTab()));

/** Lays out the tab that is shown, and each other one when it first is. Comes after the panels are bound. */
export function wirePanelLayout(): void {
  whenTabShown({ name: 'panel layout', run: initTab });
  addEventListener('pagehide', () => {
    for (const layout of layouts.values()) layout.finish();
  });
  // A tab that isn't shown can't be measured; it follows when it is.
  addEventListener('storage', () => layouts.get(shownTab())?.follow());
  initTab(shownTab());
}

/** Makes the panel around a control visible, if the user has hidden, collapsed or stacked it away. */
export function revealDockedPanel(control: HTMLElement): void {
  const id = control.closest<HTMLElement>('[data-qelt-panel]')?.dataset.qeltPanel;
  if (id) layouts.get(tabOf(control))?.reveal(id);
}

/** The spawner has a fixed page of its own, and is laid out here only while it shows its panels. */
export function setDevSpawnerLayoutMode(mode: 'fixed' | 'docked'): void {
  const tab = byId(`tab-${SPAWNER}`);
  const fixed = mode === 'fixed';
  tab.dataset.qeltDevLayout = mode;
  tab.classList.toggle('qelt-fixed-tab', fixed);
  tab.removeAttribute(fixed ? 'data-qelt-layout-tab' : 'data-qelt-fixed-layout');
  tab.setAttribute(fixed ? 'data-qelt-fixed-layout' : 'data-qelt-layout-tab', SPAWNER);
  if (fixed) {
    destroyTab(SPAWNER);
    // The task layout always shows the fixed page; that is no choice of the user's.
    if (!document.body.classList.contains('qelt-workspace')) forgetState(SPAWNER);
  }
  if (shownTab() === SPAWNER) initTab(SPAWNER);
}

function initTab(id: string, mode = id === SPAWNER ? 'panels' : getTabLayoutMode(id)): void {
  const tab = byId(`tab-${id}`);
  if (tab.dataset.qeltLayoutTab && !layouts.has(id)) {
    const chooseMode = (chosen: LayoutMode) => setTabLayoutMode(id, chosen);
    layouts.set(id, new TabLayout(tab, mode, { chooseMode, drawn: listPanels }));
  } else layouts.get(id)?.follow();
  listPanels();
}

function destroyTab(id: string): void {
  layouts.get(id)?.destroy();
  layouts.delete(id);
}

function setTabLayoutMode(id: string, mode: LayoutMode): void {
  if (layouts.get(id)?.mode === mode) return;
  const focusOn = (selector: string) => {
    const button = byId(`tab-${id}`).querySelector<HTMLElement>(`button${selector}`);
    button?.focus();
    return button;
  };
  if (id === SPAWNER) {
    // Its own switch moves its controls between the two forms.
    focusOn('[data-dev-layout-mode="fixed"]')?.click();
    return;
  }
  saveTabLayoutMode(id, mode);
  destroyTab(id);
  initTab(id, mode);
  focusOn(`[data-qelt-layout-mode="${mode}"]`);
}
