import { all, byId, make } from '../../shared/dom/elements';
import { setText } from '../../shared/dom/status_text';
import { Arrangement, type Tile } from './arrangement';
import { ensureChrome, fromTemplate, markPanel, pressSwitch } from './chrome';
import {
  forgetAllStates,
  isLayoutLocked,
  type LayoutMode,
  loadState,
  saveState,
  setLayoutLocked,
  windowWidth,
  writtenState,
} from './layout_storage';
import { PanelGrid } from './panel_grid';
import { refreshPanelsMenu } from './panels_menu';
import { collectState, readSavedLayout } from './saved_layout';
import { applyCompactDensity, viewPreferences } from './view/preferences';

const PANELS_MODE_HINT = 'Arrange panels · drag titles, resize edges, or stack by dropping in the center.';
const LOCKED_MODE_HINT = 'Layout locked · Unlock Arrange to drag or resize panels.';
const FIXED_MODE_HINT =
  'Fixed page · panels sit in a set arrangement. Switch to Panels to drag, resize, or stack.';
const TOAST_TIME = 4200;

/** What a layout needs of the page around it. */
interface LayoutHost {
  chooseMode(mode: LayoutMode): void;
  drawn(): void;
}

/**
 * One tab while it shows its panels in one mode. Every change goes through `change`: the arrangement is edited,
 * drawn and stored. A fixed page stores nothing, so the user's own arrangement outlasts it.
 */
export class TabLayout {
  readonly id: string;
  /** By id, in the order of the markup. */
  readonly panels: ReadonlyMap<string, HTMLElement>;
  arrangement: Arrangement;
  locked: boolean;
  private readonly toolbarHost = fromTemplate('qeltLayoutToolbar');
  private readonly root: HTMLElement;
  private readonly stash = make('div', {
    class: 'qelt-panel-stash',
    'data-qelt-panel-stash': true,
    hidden: true,
  });
  private readonly grid?: PanelGrid;
  /** A stored record that this build can't use is left alone until the user changes something. */
  private sparesStored = false;
  /** The arrangement is that of such windows, however wide this one is made later. */
  private readonly width = windowWidth();
  /** The stored record as it was last read or written here. */
  private written: string | null = null;
  /** A tile was brought to the front, which is stored along with the next change or when the page closes. */
  private raised = false;

  /** The tab must be shown: a hidden one has no width to lay out. */
  constructor(
    private readonly tab: HTMLElement,
    readonly mode: LayoutMode,
    private readonly host: LayoutHost,
  ) {
    this.id = tab.dataset.qeltLayoutTab!;
    this.panels = new Map(all('[data-qelt-panel]', tab).map((panel) => [panel.dataset.qeltPanel!, panel]));
    this.arrangement = this.load();
    this.locked = mode === 'panels' && isLayoutLocked(this.id);
    const rootName = mode === 'fixed' ? 'qelt-static-root' : 'qelt-layout-root';
    this.root = make('div', { class: rootName, [`data-${rootName}`]: true });
    this.takePanels();
    if (mode === 'panels') this.grid = new PanelGrid(this.root, this);
    this.bind();
    this.draw();
    this.persist();
    tab.dataset.qeltLayoutMode = mode;
    tab.dataset.qeltLayoutReady = mode === 'fixed' ? 'static' : '2';
  }

  change(edit: (arrangement: Arrangement) => void): void {
    edit(this.arrangement);
    this.sparesStored = false;
    this.draw();
    this.persist();
  }

  raise(tile: Tile): void {
    this.arrangement.raise(tile);
    this.raised = true;
  }

  /**
   * Stores what would else be lost with the page. One that the user left as it was writes nothing, nor does one over what
   * another window has arranged since.
   */
  finish(): void {
    if (this.raised && writtenState(this.id, this.width) === this.written) this.persist();
  }

  /** Takes over what another window has stored. */
  follow(): void {
    if (this.mode !== 'panels' || writtenState(this.id, this.width) === this.written) return;
    this.arrangement = this.load();
    this.draw();
  }

  private persist(): void {
    this.raised = false;
    if (this.mode !== 'panels' || this.sparesStored) return;
    saveState(this.id, this.width, collectState(this.arrangement));
    this.written = writtenState(this.id, this.width);
  }

  showPanel(id: string): void {
    this.change((arrangement) => arrangement.show(id));
  }

  hidePanel(id: string): void {
    this.change((arrangement) => arrangement.hide(id));
    tellWhereHiddenPanelsGo();
  }

  /** Makes a panel visible, if it is hidden, collapsed or behind another. */
  reveal(id: string): void {
    const tile = this.arrangement.tileOf(id);
    if (!tile || tile.collapsed || tile.active !== id) this.change((arrangement) => arrangement.reveal(id));
    else {
      this.raise(tile);
      this.draw();
    }
  }

  /** Puts the panels back into the tab, open and in their first order. Nothing is stored. */
  destroy(): void {
    const plain = new Arrangement(this.arrangement.shapes);
    for (const [id, panel] of this.panels) markPanel(panel, plain.tileOf(id));
    const shell = this.tab.querySelector('[data-dev-shell="docked"]');
    if (shell) shell.append(...this.panels.values());
    else this.root.before(...this.panels.values());
    this.grid?.destroy();
    for (const part of [this.toolbarHost, this.root, this.stash]) part.remove();
    this.tab.classList.remove('qelt-layout-locked');
    delete this.tab.dataset.qeltLayoutMode;
    delete this.tab.dataset.qeltLayoutReady;
  }

  private load(): Arrangement {
    const shapes = [...this.panels].map(([id, { dataset }]) => ({
      id,
      span: Number(dataset.qeltSpan),
      tall: 'qeltResize' in dataset,
    }));
    const stored = this.mode === 'panels' ? loadState(this.id, this.width) : undefined;
    this.written = writtenState(this.id, this.width);
    const saved = readSavedLayout(this.id, shapes, stored);
    this.sparesStored = Boolean(stored) && !saved;
    if (this.sparesStored) console.warn('[QELT] ignoring incompatible saved layout for', this.id);
    return saved ?? new Arrangement(shapes);
  }

  /** Whatever else the tab holds, such as headings and notices, stays above the panels. */
  private takePanels(): void {
    for (const panel of this.panels.values()) ensureChrome(panel);
    this.stash.append(...this.panels.values());
    this.tab.querySelector(':scope > .quick-menu-editor-shell:not(:has(*))')?.remove();
    this.tab.append(this.toolbarHost, ...all(':scope > #quickMenuPageTabs', this.tab), this.root, this.stash);
  }

  private draw(): void {
    const shown: HTMLElement[] = [];
    for (const [id, panel] of this.panels) {
      const tile = this.arrangement.tileOf(id);
      markPanel(panel, tile);
      if (tile) shown.push(panel);
      else this.stash.append(panel);
    }
    if (this.grid) this.grid.draw();
    else if (this.root.childElementCount !== shown.length) this.root.append(...shown);
    this.tab.classList.toggle('qelt-layout-locked', this.locked);
    this.drawToolbar();
    this.host.drawn();
  }

  private part<T extends HTMLElement>(name: string): T {
    return this.toolbarHost.querySelector<T>(`.qelt-${name}`)!;
  }

  private drawToolbar(): void {
    const { mode, locked, toolbarHost } = this;
    Object.assign(this.part('layout-toolbar').dataset, { qeltMode: mode, qeltLocked: Number(locked) });
    const gridHint = locked ? LOCKED_MODE_HINT : PANELS_MODE_HINT;
    setText(this.part('layout-hint'), mode === 'fixed' ? FIXED_MODE_HINT : gridHint);
    pressSwitch(toolbarHost, 'data-qelt-layout-mode', mode);
    pressSwitch(toolbarHost, 'data-qelt-layout-lock', locked ? 'locked' : 'unlocked');
    pressSwitch(toolbarHost, 'data-qelt-density-mode', viewPreferences.compact ? 'compact' : 'comfortable');
    this.part<HTMLButtonElement>('layout-compact').disabled = locked;
    refreshPanelsMenu(this.part('panels-menu-rows'), this);
  }

  private bind(): void {
    const panelOf = (button: HTMLElement) =>
      button.closest<HTMLElement>('[data-qelt-panel]')!.dataset.qeltPanel!;
    const buttons: Record<string, (button: HTMLElement) => void> = {
      '.qelt-panel-collapse': (button) =>
        this.change((arrangement) => arrangement.toggleCollapsed(panelOf(button))),
      '.qelt-panel-hide': (button) => this.hidePanel(panelOf(button)),
      '[data-qelt-layout-mode]': ({ dataset }) => this.host.chooseMode(dataset.qeltLayoutMode as LayoutMode),
      '[data-qelt-density-mode]': ({ dataset }) => applyCompactDensity(dataset.qeltDensityMode === 'compact'),
      '[data-qelt-layout-lock]': ({ dataset }) => this.lock(dataset.qeltLayoutLock === 'locked'),
      '.qelt-layout-compact': () => this.change((arrangement) => arrangement.compact()),
      '.qelt-layout-reset': () => this.reset(),
    };
    const pressed = ({ target }: Event) => {
      const button = (target as Element).closest('button');
      for (const [selector, run] of Object.entries(buttons)) if (button?.matches(selector)) run(button);
    };
    for (const area of [this.toolbarHost, this.root]) area.addEventListener('click', pressed);
    if (this.id === 'quick-menu')
      this.part('layout-walkthrough').title = 'Full Quick Menu setup (in-game dock + this tab)';
  }

  private lock(locked: boolean): void {
    this.locked = locked;
    setLayoutLocked(this.id, locked);
    this.draw();
  }

  private reset(): void {
    forgetAllStates(this.id);
    this.change(({ shapes }) => {
      this.arrangement = new Arrangement(shapes);
    });
  }
}

/** Once is enough. */
function tellWhereHiddenPanelsGo(): void {
  const toast = byId('qeltLayoutToast');
  if (toast.textContent) return;
  setText(toast, 'Panel hidden — restore from the Panels menu (or View → Panels).');
  toast.classList.add('visible');
  setTimeout(() => toast.classList.remove('visible'), TOAST_TIME);
}
