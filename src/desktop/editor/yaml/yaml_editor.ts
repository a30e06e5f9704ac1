import { autocompletion, completeFromList, completionKeymap } from '@codemirror/autocomplete';
import { defaultKeymap, history, historyKeymap, indentLess, indentMore } from '@codemirror/commands';
import { bracketMatching, codeFolding, foldGutter, foldKeymap, indentUnit } from '@codemirror/language';
import { highlightSelectionMatches, search, searchKeymap } from '@codemirror/search';
import { Annotation, EditorState, type Extension, Text, Transaction } from '@codemirror/state';
import {
  drawSelection,
  EditorView,
  highlightActiveLine,
  highlightActiveLineGutter,
  hoverTooltip,
  keymap,
  lineNumbers,
} from '@codemirror/view';
import { make } from '../../../shared/dom/elements';
import { changedStretch } from './changed_stretch';
import { withLineEnd } from './line_ends';
import { applySplices, type Splice } from './splices';
import { EXPLANATIONS, SUGGESTIONS } from './yaml_hints';
import { yamlLines } from './yaml_lines';
import { yamlOverview } from './yaml_overview';

const LOOK = EditorView.theme(
  {
    '&': { height: '100%', fontSize: '13px', backgroundColor: 'var(--ground)', color: 'var(--text)' },
    '&.cm-focused': { outline: '2px solid var(--accent)' },
    '.cm-scroller': { fontFamily: 'var(--mono)', lineHeight: '1.5' },
    '.cm-content': { caretColor: 'var(--accent)' },
    '.cm-cursor': { borderLeftColor: 'var(--accent)' },
    '.cm-gutters': { backgroundColor: 'var(--surface)', color: 'var(--muted)', border: 'none' },
    '.cm-activeLine, .cm-activeLineGutter': {
      backgroundColor: 'color-mix(in srgb, var(--accent) 8%, transparent)',
    },
    '&.cm-focused > .cm-scroller > .cm-selectionLayer .cm-selectionBackground, .cm-selectionBackground': {
      backgroundColor: 'color-mix(in srgb, var(--accent) 30%, transparent)',
    },
    '.cm-foldPlaceholder': { border: 0, backgroundColor: 'var(--line)', color: 'var(--text)' },
    '.yaml-name': { color: 'var(--accent)' },
    '.yaml-text': { color: 'var(--ok)' },
    '.yaml-number': { color: 'var(--warning)' },
    '.yaml-comment': { color: 'var(--muted)' },
    '.yaml-tag': { color: 'var(--modded)' },
    '.yaml-bracket-0': { color: 'var(--warning)' },
    '.yaml-bracket-1': { color: 'var(--modded)' },
    '.yaml-bracket-2': { color: 'var(--accent)' },
    '.yaml-indent': {
      paddingBlock: '2px',
      background:
        'linear-gradient(to right, transparent 2px, var(--line) 0 3px, transparent 0) 0 0 / 2ch 100%',
    },
    '.cm-panels, .cm-tooltip': { backgroundColor: 'var(--raised)', color: 'var(--text)' },
    '.cm-panel.cm-search': {
      display: 'flex',
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: 'var(--space-1) var(--space-2)',
      padding: 'var(--space-2) 48px var(--space-2) var(--space-2)',
      fontSize: 'var(--text-small)',
    },
    '.cm-panel.cm-search br': { display: 'none' },
    '.cm-panel.cm-search label, .cm-panel.cm-search input, .cm-panel.cm-search button': {
      margin: 0,
      fontSize: 'inherit',
    },
    '.cm-panel.cm-search label': { display: 'flex', alignItems: 'center', gap: 'var(--space-1)' },
    '.cm-panel.cm-search .cm-textfield': { width: 'min(200px, 100%)' },
    '.cm-button': {
      border: '1px solid var(--line)',
      borderRadius: 'var(--radius)',
      background: 'var(--surface)',
    },
    '.cm-panel.cm-search [name=close]': {
      top: 'var(--space-2)',
      right: 'var(--space-2)',
      width: 'var(--target)',
      fontSize: 'var(--text-large)',
    },
    '.cm-tooltip': { border: '1px solid var(--line)', borderRadius: 'var(--radius)' },
  },
  { dark: true },
);

/** The library's own labels, written as the page writes its others. */
const LABELS = {
  'Fold line': 'Fold line',
  'Unfold line': 'Unfold line',
  Find: 'Find',
  Replace: 'Replace with',
  next: 'Next',
  previous: 'Previous',
  all: 'All',
  'match case': 'Match case',
  regexp: 'Regular expression',
  'by word': 'Whole words',
  replace: 'Replace',
  'replace all': 'Replace all',
  close: 'Close',
  'Go to line': 'Go to line',
  go: 'Go',
};

const explanations = hoverTooltip((view, position) => {
  const word = view.state.wordAt(position);
  const found = word && EXPLANATIONS.get(view.state.sliceDoc(word.from, word.to));
  if (!found) return null;
  const [title, description] = found;
  return {
    pos: word.from,
    end: word.to,
    create: () => ({
      dom: make(
        'div',
        { class: 'yaml-note' },
        make('strong', { text: title }),
        make('p', { text: description }),
      ),
    }),
  };
});

/** Brings a revealed place into view by moving the text alone; the library would move the whole page too. */
const revealInside = EditorView.scrollHandler.of((view, { head }, { y, yMargin }) => {
  if (y !== 'start') return false;
  view.scrollDOM.scrollTop = view.lineBlockAt(head).top - yMargin;
  return true;
});

/** Who changed a text: the user in the editor, by typing or by undoing and redoing, or a tool of the page. */
export type ChangeCause = 'typed' | 'undone' | 'written';

/** So many characters are drawn at once at most; those in view are a few thousand. */
const MOST_DRAWN = 50_000;

/** Marks the page's own changes. One that completes the latest is taken back together with it. */
const byPage = Annotation.define<'change' | 'completion'>();

const undoSteps = history({
  joinToEvent: (step, isAdjacent) =>
    step.annotation(byPage) ? step.annotation(byPage) === 'completion' : isAdjacent,
});

function causeOf(steps: readonly Transaction[]): ChangeCause {
  const isEvent = (name: string) => steps.some((step) => step.isUserEvent(name));
  if (steps.some((step) => step.annotation(byPage))) return 'written';
  return isEvent('undo') || isEvent('redo') ? 'undone' : 'typed';
}

/**
 * While the text is out of view, the library draws every line of a changed stretch that reaches into the drawn ones:
 * for a whole backpack that takes it many seconds.
 */
function drawsTooMuch({ inView, viewport }: EditorView, steps: readonly Transaction[]): boolean {
  if (inView) return false;
  const placeAfter = (place: number, side: number) =>
    steps.reduce((at, { changes }) => changes.mapPos(at, side), place);
  return placeAfter(viewport.to, 1) - placeAfter(viewport.from, -1) > MOST_DRAWN;
}

/** Takes changes over without drawing them; give or take a few lines, the text stays where it was scrolled to. */
function startAfresh(view: EditorView, steps: readonly Transaction[]): void {
  const place = view.scrollSnapshot();
  view.setState(steps.at(-1)!.state);
  view.dispatch(steps.some((step) => step.scrollIntoView) ? { scrollIntoView: true } : { effects: place });
}

/** A text as the editor holds it. For megabytes that is work enough for a turn of its own. */
export const documentOf = (text: string) => Text.of(withLineEnd(text, '\n').split('\n'));

/**
 * The text of a save on the page: draws only the lines in view, so that megabytes stay quick to edit.
 * Whatever ends the lines that go in, those that come out end in a line feed.
 */
export class YamlEditor {
  private readonly view: EditorView;
  private readonly extensions: Extension;
  /** Whether the user has edited the text since coming to it. */
  private isEditing = false;
  private isCompleting = false;
  private written: { doc: Text; text: string } | undefined;

  constructor(parent: HTMLElement, label: string, changed: (cause: ChangeCause) => void) {
    this.extensions = [
      lineNumbers(),
      codeFolding(),
      foldGutter(),
      undoSteps,
      drawSelection(),
      indentUnit.of('  '),
      EditorState.tabSize.of(2),
      bracketMatching(),
      highlightActiveLine(),
      highlightActiveLineGutter(),
      highlightSelectionMatches(),
      search({ top: true }),
      // "Next" and "Replace" of the search.
      EditorView.editorAttributes.of({ 'data-repeats': '' }),
      EditorState.phrases.of(LABELS),
      autocompletion({
        // Enter begins a new line; a suggestion has to be picked first.
        selectOnOpen: false,
        override: [
          completeFromList(
            SUGGESTIONS.map(([name, apply, info]) => ({ label: name, apply, info, type: 'class' })),
          ),
        ],
      }),
      explanations,
      keymap.of([
        ...defaultKeymap,
        ...historyKeymap,
        ...searchKeymap,
        ...foldKeymap,
        ...completionKeymap,
        {
          key: 'Tab',
          run: (view) => this.isEditing && indentMore(view),
          shift: (view) => this.isEditing && indentLess(view),
        },
      ]),
      // Whoever only passes through with the Tab key changes nothing.
      EditorView.domEventHandlers({
        blur: () => {
          this.isEditing = false;
        },
      }),
      yamlLines,
      yamlOverview,
      EditorView.lineWrapping,
      EditorView.contentAttributes.of({
        'aria-label': label,
        'aria-describedby': 'yaml-keys-help',
        tabindex: '0',
        'data-i18n-skip': '',
        spellcheck: 'false',
      }),
      revealInside,
      LOOK,
    ];
    this.view = new EditorView({
      parent,
      state: this.freshState(Text.empty),
      dispatchTransactions: (steps, view) => {
        if (drawsTooMuch(view, steps)) startAfresh(view, steps);
        else view.update(steps);
        if (!steps.some(({ docChanged }) => docChanged)) return;
        const cause = causeOf(steps);
        this.isEditing ||= cause === 'typed' && view.hasFocus;
        changed(cause);
      },
    });
  }

  getValue(): string {
    const { doc } = this.view.state;
    if (this.written?.doc !== doc) this.written = { doc, text: doc.toString() };
    return this.written.text;
  }

  /** Changes the text; what stays the same keeps its place on the screen, and the user can undo it. */
  setValue(value: string): void {
    const text = withLineEnd(value, '\n');
    const before = this.getValue();
    if (text === before) return;
    const change = changedStretch(before, text);
    const { head } = this.view.state.selection.main;
    // A cursor inside the change is pushed to its edge, where nobody meant to type.
    if (head > change.from && head < change.to) this.view.contentDOM.blur();
    this.splice([change]);
  }

  /** Replaces stretches of the text in one step; all places count in the text as it was. */
  splice(changes: readonly Splice[]): void {
    const text = applySplices(this.getValue(), changes);
    const annotations = this.isCompleting
      ? // Only steps that follow each other quickly are joined. At time 0 each one seems to, on slow computers too.
        [byPage.of('completion'), Transaction.time.of(0)]
      : byPage.of('change');
    this.view.dispatch({ changes, annotations });
    const { doc } = this.view.state;
    // Joining the lines of a long text takes far longer. Line ends of another kind would make a difference.
    if (text.length === doc.length) this.written = { doc, text };
  }

  /** Runs work whose changes belong to the page's latest one: a single undo takes back all of them. */
  complete(work: () => void): void {
    this.isCompleting = true;
    try {
      work();
    } finally {
      this.isCompleting = false;
    }
  }

  /** Shows another document: from its top, and without the former one's history. */
  open(text: string, doc = documentOf(text)): void {
    this.view.setState(this.freshState(doc));
    this.written = { doc, text: withLineEnd(text, '\n') };
  }

  /** Where the user types; nothing while he is elsewhere. */
  cursor(): number | undefined {
    return this.view.hasFocus ? this.view.state.selection.main.head : undefined;
  }

  /** Fits the editor to a changed size of its place. */
  layout(): void {
    this.view.requestMeasure();
  }

  /** Selects a stretch of the text and shows it in the upper third of the view. */
  reveal(from: number, to: number): void {
    const margin = this.view.scrollDOM.clientHeight / 3;
    this.view.dispatch({
      selection: { anchor: from, head: to },
      effects: EditorView.scrollIntoView(from, { y: 'start', yMargin: margin }),
    });
  }

  private freshState(doc: Text): EditorState {
    return EditorState.create({ doc, extensions: this.extensions });
  }
}
