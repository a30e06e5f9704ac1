import { autocompletion, completeFromList, completionKeymap } from '@codemirror/autocomplete';
import { defaultKeymap, history, historyKeymap, indentWithTab } from '@codemirror/commands';
import { yaml } from '@codemirror/lang-yaml';
import {
  bracketMatching,
  codeFolding,
  foldGutter,
  foldKeymap,
  HighlightStyle,
  indentOnInput,
  indentUnit,
  syntaxHighlighting,
} from '@codemirror/language';
import { highlightSelectionMatches, search, searchKeymap } from '@codemirror/search';
import { EditorState, type Extension, type Text } from '@codemirror/state';
import {
  drawSelection,
  EditorView,
  highlightActiveLine,
  highlightActiveLineGutter,
  hoverTooltip,
  keymap,
  lineNumbers,
} from '@codemirror/view';
import { tags } from '@lezer/highlight';
import { make } from '../../../shared/dom/elements';
import { EXPLANATIONS, SUGGESTIONS } from './yaml_hints';

const LOOK = EditorView.theme(
  {
    '&': { height: '100%', fontSize: '13px', backgroundColor: 'var(--ground)', color: 'var(--text)' },
    '&.cm-focused': { outline: '2px solid var(--accent)' },
    '.cm-scroller': { fontFamily: 'var(--mono)', lineHeight: '1.5' },
    '.cm-content': { caretColor: 'var(--accent)' },
    '.cm-cursor': { borderLeftColor: 'var(--accent)' },
    '.cm-gutters': { backgroundColor: 'var(--surface)', color: 'var(--muted)', border: 'none' },
    '.cm-activeLine, .cm-activeLineGutter': { backgroundColor: 'rgb(88 180 248 / 0.08)' },
    '&.cm-focused > .cm-scroller > .cm-selectionLayer .cm-selectionBackground, .cm-selectionBackground': {
      backgroundColor: 'rgb(88 180 248 / 0.3)',
    },
    '.cm-panels, .cm-tooltip': { backgroundColor: 'var(--raised)', color: 'var(--text)' },
    '.cm-tooltip': { border: '1px solid var(--line)', borderRadius: 'var(--radius)' },
  },
  { dark: true },
);

const COLOURS = HighlightStyle.define([
  { tag: [tags.definition(tags.propertyName), tags.propertyName], color: '#7cc7ff' },
  { tag: tags.string, color: '#b8e0a0' },
  { tag: [tags.number, tags.bool, tags.null], color: '#f2c14e' },
  { tag: [tags.comment, tags.meta], color: '#a3abbd' },
  { tag: [tags.keyword, tags.typeName], color: '#d9a3f0' },
]);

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

/** The text of a save on the page: draws only the lines in view, so that megabytes stay quick to edit. */
export class YamlEditor {
  private readonly view: EditorView;
  private readonly extensions: Extension;
  private readonly listeners = new Set<() => void>();
  private written: { doc: Text; text: string } | undefined;

  constructor(parent: HTMLElement, label: string) {
    this.extensions = [
      // A carriage return stays in its line as it is, so that the text comes back unchanged.
      EditorState.lineSeparator.of('\n'),
      lineNumbers(),
      codeFolding(),
      foldGutter(),
      history(),
      drawSelection(),
      indentOnInput(),
      indentUnit.of('  '),
      EditorState.tabSize.of(2),
      bracketMatching(),
      highlightActiveLine(),
      highlightActiveLineGutter(),
      highlightSelectionMatches(),
      search({ top: true }),
      autocompletion({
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
        indentWithTab,
      ]),
      yaml(),
      syntaxHighlighting(COLOURS),
      EditorView.lineWrapping,
      EditorView.contentAttributes.of({ 'aria-label': label, 'data-i18n-skip': '', spellcheck: 'false' }),
      EditorView.updateListener.of((update) => {
        if (update.docChanged) this.tellListeners();
      }),
      LOOK,
    ];
    this.view = new EditorView({ parent, state: this.freshState('') });
  }

  getValue(): string {
    const { doc } = this.view.state;
    if (this.written?.doc !== doc) this.written = { doc, text: doc.toString() };
    return this.written.text;
  }

  /** Changes the text; what stays the same keeps its place on the screen, and the user can undo it. */
  setValue(text: string): void {
    const before = this.getValue();
    if (text === before) return;
    let from = 0;
    const shorter = Math.min(before.length, text.length);
    while (from < shorter && before.charCodeAt(from) === text.charCodeAt(from)) from++;
    let tail = 0;
    while (
      tail < shorter - from &&
      before.charCodeAt(before.length - 1 - tail) === text.charCodeAt(text.length - 1 - tail)
    )
      tail++;
    this.view.dispatch({
      changes: { from, to: before.length - tail, insert: text.slice(from, text.length - tail) },
    });
  }

  /** Shows another document: from its top, and without the former one's history. */
  open(text: string): void {
    this.view.setState(this.freshState(text));
    this.tellListeners();
  }

  /** Calls back after every change of the text, by the user or by the page. */
  onDidChangeModelContent(listener: () => void): void {
    this.listeners.add(listener);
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

  private freshState(text: string): EditorState {
    return EditorState.create({ doc: text, extensions: this.extensions });
  }

  private tellListeners(): void {
    for (const listener of this.listeners) listener();
  }
}
