import { type GridItemHTMLElement, GridStack, GridStackEngine } from 'gridstack';
import { all, make } from '../../shared/dom/elements';
import { markPressed } from '../../shared/dom/press';
import { type Arrangement, boxOf, inReadingOrder, type Tile } from './arrangement';
import { fromTemplate, panelTitle } from './chrome';
import { keepingInPlace, naturalHeights, watchContent } from './content_size';
import { type Box, CELL_HEIGHT, COLLAPSED_ROWS, COLS, MIN_PANEL_COLS, resolveStackTarget } from './geometry';

/** How far a stack's tab must be pulled to come loose, in pixels. */
const DETACH_DISTANCE = 8;
const MARGIN = 8;

/** Where the arrow keys lead, in columns and rows. */
const ARROWS: Readonly<Record<string, readonly [across: number, down: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

/** Tiles may lie on each other, so nothing is ever in the way. */
class OverlapEngine extends GridStackEngine {
  override collide = () => undefined;
  override collideAll = () => [];
}

/** What the grid shows, and whom it tells of the user's moves. */
interface GridOwner {
  readonly arrangement: Arrangement;
  readonly panels: ReadonlyMap<string, HTMLElement>;
  readonly locked: boolean;
  change(edit: (arrangement: Arrangement) => void): void;
  /** Lays a tile over all others. */
  raise(tile: Tile): void;
}

/** Draws an arrangement on a grid, and turns dragging and resizing into changes of it. */
export class PanelGrid {
  private readonly grid: GridStack;
  private readonly items = new Map<Tile, GridItemHTMLElement>();
  private readonly stopWatching: () => void;

  constructor(
    private readonly root: HTMLElement,
    private readonly owner: GridOwner,
  ) {
    const options = {
      column: COLS,
      cellHeight: CELL_HEIGHT,
      margin: MARGIN,
      minRow: 1,
      animate: false,
      mode: 'float',
      engineClass: OverlapEngine,
      alwaysShowResizeHandle: true,
      draggable: { handle: '.qelt-panel-handle, .qelt-stack-tabs' },
      resizable: { handles: 'e,se,s' },
    } as const;
    this.grid = GridStack.init(options, root)!;
    this.grid.on('dragstart resizestart', () => {
      owner.arrangement.fitsContent = false;
      this.grid.setAnimation(true);
      root.classList.add('qelt-grid-snap-visible');
    });
    this.grid.on('drag', (event: Event, item: GridItemHTMLElement) =>
      this.markTarget(this.stackTarget(item, event)),
    );
    this.grid.on('dragstop resizestop', (event: Event, item: GridItemHTMLElement) => this.drop(item, event));
    root.addEventListener('pointerdown', (event) => this.raisePressed(event), true);
    root.addEventListener('keydown', (event) => this.obeyKey(event));
    this.stopWatching = watchContent(owner.panels.values(), () => {
      if (this.fit()) keepingInPlace(root, () => this.drawTiles());
    });
  }

  /** Touches only what has changed, so that panels keep their focus and scroll positions. */
  draw(): void {
    this.drawTiles();
    if (this.fit()) this.drawTiles();
  }

  destroy(): void {
    this.stopWatching();
    this.grid.destroy(false);
  }

  /** Fits the arrangement to the panels, where it does that, and answers whether a tile has changed. */
  private fit(): boolean {
    const { arrangement, panels } = this.owner;
    // A tab that isn't shown can't be measured.
    if (!arrangement.fitsContent || !this.root.closest('.tab-panel.active')) return false;
    const heights = naturalHeights(this.root, panels);
    const before = JSON.stringify(arrangement.tiles);
    arrangement.fit((id) => Math.ceil((heights.get(id)! + 2 * MARGIN) / CELL_HEIGHT));
    return JSON.stringify(arrangement.tiles) !== before;
  }

  private drawTiles(): void {
    const { arrangement, locked } = this.owner;
    this.grid.setStatic(locked);
    // Content that grew would be cut off while its tile catches up.
    this.grid.setAnimation(!arrangement.fitsContent);
    this.grid.batchUpdate();
    for (const [tile, item] of this.items) {
      if (arrangement.tiles.includes(tile)) continue;
      this.grid.removeWidget(item);
      this.items.delete(tile);
    }
    inReadingOrder(arrangement.tiles).forEach((tile, order) => {
      const item = this.drawTile(tile);
      item.style.zIndex = String(tile.z ?? '');
      // A narrow window shows the tiles as a list.
      item.style.order = String(order);
    });
    this.grid.batchUpdate(false);
    for (const grip of all('.qelt-panel-grip', this.root)) grip.tabIndex = locked ? -1 : 0;
  }

  private drawTile(tile: Tile): HTMLElement {
    const least = tile.collapsed
      ? COLLAPSED_ROWS
      : Math.min(tile.h, this.owner.arrangement.leastHeight(tile));
    const place = { ...boxOf(tile), minW: MIN_PANEL_COLS, minH: least, noResize: tile.collapsed };
    const known = this.items.get(tile);
    const item =
      known ??
      make(
        'div',
        { 'data-qelt-item': '1' },
        make('div', { class: 'grid-stack-item-content qelt-gs-content' }),
      );
    const refilled = this.fill(item, tile);
    if (known) this.grid.update(item, place);
    else this.items.set(tile, this.grid.makeWidget(item, place));
    // The grid finds an item's handles only when asked.
    if (known && refilled) this.grid.prepareDragDrop(item, true);
    for (const tab of item.querySelectorAll<HTMLElement>('.qelt-stack-tab'))
      markPressed(tab, tab.dataset.panelId === tile.active);
    return item;
  }

  /** Puts a tile's panels into its item, unless they are there. */
  private fill(item: HTMLElement, tile: Tile): boolean {
    if (item.dataset.panels === tile.panels.join()) return false;
    item.dataset.panels = tile.panels.join();
    const panels = tile.panels.map((id) => this.owner.panels.get(id)!);
    item
      .querySelector('.qelt-gs-content')!
      .replaceChildren(panels.length > 1 ? this.makeStackShell(tile, panels) : panels[0]!);
    return true;
  }

  private makeStackShell(tile: Tile, panels: HTMLElement[]): HTMLElement {
    const stack = fromTemplate('qeltPanelStack');
    stack.querySelector('.qelt-stack-tablist')!.append(...panels.map((panel) => this.makeStackTab(panel)));
    stack.querySelector('.qelt-stack-bodies')!.append(...panels);
    stack
      .querySelector('.qelt-stack-pop')!
      .addEventListener('click', () => this.owner.change((arrangement) => arrangement.detach(tile.active)));
    return stack;
  }

  private makeStackTab(panel: HTMLElement): HTMLElement {
    const panelId = panel.dataset.qeltPanel!;
    const tab = make('button', {
      type: 'button',
      class: 'qelt-stack-tab',
      text: panelTitle(panel),
      title: 'Click to switch · drag to detach',
      data: { panelId },
    });
    tab.addEventListener('click', () => this.owner.change((arrangement) => arrangement.reveal(panelId)));
    tab.addEventListener('mousedown', (press) => {
      if (press.button === 0 && !this.owner.locked) whenPulled(press, (move) => this.pullOut(panel, move));
    });
    return tab;
  }

  /** Detaches a stacked panel under the pointer, and lets the gesture go on as a drag of it. */
  private pullOut(panel: HTMLElement, { clientX, clientY }: MouseEvent): void {
    const { x, y } = this.cellAt({ clientX, clientY });
    const corner = { x: Math.floor(x) - 1, y: Math.floor(y) - 1 };
    this.owner.change((arrangement) => arrangement.detach(panel.dataset.qeltPanel!, corner));
    const press = new MouseEvent('mousedown', { bubbles: true, clientX, clientY });
    panel.querySelector('.qelt-panel-handle')?.dispatchEvent(press);
  }

  private raisePressed({ target }: Event): void {
    const pressed = target as Element;
    if (pressed.closest('.qelt-panel-actions, .qelt-stack-pop, .ui-resizable-handle')) return;
    const tile = this.tileIn(pressed.closest('[data-qelt-item]'));
    if (!tile) return;
    this.owner.raise(tile);
    for (const [{ z }, item] of this.items) item.style.zIndex = String(z ?? '');
  }

  /** The arrow keys move the tile whose grip has the focus, and with Shift they resize it. */
  private obeyKey(event: KeyboardEvent): void {
    const grip = event.target as HTMLElement;
    const steps = ARROWS[event.key];
    const tile = this.tileIn(grip.closest('[data-qelt-item]'));
    if (!steps || !tile || !grip.matches('.qelt-panel-grip') || event.altKey || this.owner.locked) return;
    event.preventDefault();
    const [across, down] = steps;
    const by = event.shiftKey ? { w: across, h: down } : { x: across, y: down };
    this.owner.change((arrangement) => arrangement.nudge(tile, by));
    // A tile that glides there would still be measured at its old place.
    this.grid.setAnimation(false);
    grip.scrollIntoView({ block: 'nearest' });
  }

  private drop(item: GridItemHTMLElement, event: Event): void {
    const tile = this.tileIn(item);
    const target = event.type === 'dragstop' ? this.stackTarget(item, event) : undefined;
    const { x, y, w, h } = placeOf(item);
    this.markTarget(undefined);
    this.root.classList.remove('qelt-grid-snap-visible');
    if (!tile) return;
    // The grid is still finishing with the item, which stacking takes away.
    setTimeout(() =>
      this.owner.change((arrangement) => {
        if (target) arrangement.stackOnto(tile, target);
        else Object.assign(tile, { x, y, w, h: tile.collapsed ? tile.h : h });
      }),
    );
  }

  private stackTarget(item: GridItemHTMLElement, event: Event): Tile | undefined {
    const others = this.owner.arrangement.frontToBack().filter((tile) => this.items.get(tile) !== item);
    return others[resolveStackTarget(placeOf(item), others.map(boxOf), this.cellAt(event as MouseEvent))];
  }

  private markTarget(target: Tile | undefined): void {
    for (const [tile, item] of this.items) item.classList.toggle('qelt-stack-target', tile === target);
  }

  private tileIn(item: Element | null): Tile | undefined {
    return [...this.items].find(([, each]) => each === item)?.[0];
  }

  private cellAt({ clientX, clientY }: Pick<MouseEvent, 'clientX' | 'clientY'>): Pick<Box, 'x' | 'y'> {
    const { left, top, width } = this.root.getBoundingClientRect();
    return { x: ((clientX - left) / width) * COLS, y: (clientY - top) / CELL_HEIGHT };
  }
}

function placeOf({ gridstackNode }: GridItemHTMLElement): Box {
  const { x = 0, y = 0, w = 1, h = 1 } = gridstackNode ?? {};
  return { x, y, w, h };
}

/** Reports the first move that takes a press further than a click wobbles. */
function whenPulled(press: MouseEvent, pulled: (move: MouseEvent) => void): void {
  const gesture = new AbortController();
  const options = { capture: true, signal: gesture.signal };
  const moved = (move: MouseEvent) => {
    if (Math.abs(move.clientX - press.clientX) + Math.abs(move.clientY - press.clientY) < DETACH_DISTANCE)
      return;
    gesture.abort();
    pulled(move);
  };
  document.addEventListener('mousemove', moved, options);
  document.addEventListener('mouseup', () => gesture.abort(), options);
}
