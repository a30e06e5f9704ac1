/** A strip beside the text that shows the shape of all of it, and the part in view. A press goes there. */
import type { Extension, Text } from '@codemirror/state';
import { EditorView, ViewPlugin, type ViewUpdate } from '@codemirror/view';
import { make } from '../../../shared/dom/elements';
import { clamp } from '../../../shared/text';

const WIDTH = 64;
/** A line is a stroke of one pixel and a gap. */
const ROW_HEIGHT = 2;
const SHORTEST_MARK = 6;

class Overview {
  readonly #view: EditorView;
  readonly #canvas = make('canvas', { width: WIDTH });
  readonly #mark = make('div');
  readonly #strip = make('div', { class: 'yaml-overview', 'aria-hidden': 'true' }, this.#canvas, this.#mark);
  #drawn: Text | undefined;

  constructor(view: EditorView) {
    this.#view = view;
    view.dom.append(this.#strip);
    this.#strip.addEventListener('pointerdown', (press) => {
      press.preventDefault();
      this.#strip.setPointerCapture(press.pointerId);
      this.#goTo(press);
    });
    this.#strip.addEventListener('pointermove', (move) => {
      if (this.#strip.hasPointerCapture(move.pointerId)) this.#goTo(move);
    });
    this.refresh();
  }

  update({ docChanged, geometryChanged }: ViewUpdate): void {
    if (docChanged || geometryChanged) this.refresh();
  }

  destroy(): void {
    this.#strip.remove();
  }

  refresh(): void {
    const view = this.#view;
    const lineAt = (height: number) => view.state.doc.lineAt(view.lineBlockAtHeight(height).from).number;
    view.requestMeasure({
      key: this,
      read: ({ scrollDOM: { offsetTop, scrollTop, clientHeight } }) => ({
        top: offsetTop,
        room: clientHeight,
        first: lineAt(scrollTop),
        last: lineAt(scrollTop + clientHeight),
      }),
      write: ({ top, room, first, last }, { state: { doc } }) => {
        const height = Math.min(room, doc.lines * ROW_HEIGHT);
        const perLine = height / doc.lines;
        const mark = Math.max(SHORTEST_MARK, (last - first + 1) * perLine);
        this.#draw(doc, height);
        this.#strip.style.top = `${top}px`;
        this.#mark.style.height = `${mark}px`;
        this.#mark.style.top = `${clamp((first - 1) * perLine, 0, Math.max(0, height - mark))}px`;
      },
    });
  }

  /** Of a long text only as many lines are read as the strip has rows. */
  #draw(doc: Text, height: number): void {
    if (doc === this.#drawn && height === this.#canvas.height) return;
    this.#drawn = doc;
    this.#canvas.height = height;
    const pen = this.#canvas.getContext('2d');
    if (!pen) return;
    pen.fillStyle = getComputedStyle(this.#canvas).color;
    for (let y = 0; y < height; y += ROW_HEIGHT) {
      const { text } = doc.line(1 + Math.floor((y * doc.lines) / height));
      const depth = text.search(/\S/);
      if (depth >= 0) pen.fillRect(depth, y, text.length - depth, 1);
    }
  }

  #goTo({ clientY }: PointerEvent): void {
    const view = this.#view;
    const { top, height } = this.#canvas.getBoundingClientRect();
    const { doc } = view.state;
    const line = doc.line(clamp(Math.round(((clientY - top) / height) * doc.lines), 1, doc.lines));
    view.scrollDOM.scrollTop = view.lineBlockAt(line.from).top - view.scrollDOM.clientHeight / 2;
  }
}

export const yamlOverview: Extension = [
  ViewPlugin.fromClass(Overview, {
    eventObservers: {
      scroll() {
        this.refresh();
      },
    },
  }),
  EditorView.theme({
    '.cm-scroller': { marginRight: `${WIDTH}px` },
    '.yaml-overview': {
      position: 'absolute',
      right: 0,
      bottom: 0,
      width: `${WIDTH}px`,
      backgroundColor: 'var(--surface)',
      color: 'var(--muted)',
      cursor: 'pointer',
      touchAction: 'none',
    },
    '.yaml-overview canvas': { display: 'block', opacity: 0.6 },
    '.yaml-overview div': {
      position: 'absolute',
      insetInline: 0,
      backgroundColor: 'color-mix(in srgb, var(--accent) 40%, transparent)',
    },
    // A phone needs its width for the text.
    '@media (max-width: 768px)': {
      '.cm-scroller': { marginRight: 0 },
      '.yaml-overview': { display: 'none' },
    },
  }),
];
