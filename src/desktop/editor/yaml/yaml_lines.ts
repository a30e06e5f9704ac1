import { foldService, indentService } from '@codemirror/language';
import { type Extension, type Line, RangeSetBuilder, type Text } from '@codemirror/state';
import { Decoration, type DecorationSet, type EditorView, ViewPlugin } from '@codemirror/view';

// Colours and folds YAML line by line. Saves have megabytes of text: a full parser would stop the page again
// and again, while these look at little more than the lines on the screen.

const LINE =
  /^(?<indent> *)(?:- +)*(?:(?<name>"(?:[^"\\]|\\.)*"|'[^']*'|[^\s"'#!].*?):(?= |$))? *(?<tag>!<[^>]*>|!\S*)? *(?<value>.*)$/d;

const VALUES: readonly [pattern: RegExp, colour: string][] = [
  [/^#/, 'comment'],
  [/^["']/, 'text'],
  [/^(?:[-+]?[\d.]+(?:e[-+]?\d+)?|true|false|null|~)\s*$/i, 'number'],
];

const BRACKET_COLOURS = 3;
const BRACKET_OR_TEXT = /"(?:[^"\\]|\\.)*"|'[^']*'|[[\]{}]/g;

type Stretch = [from: number, to: number, colour: string];

/** The brackets of a list or map that is written in one line; both of a pair have the colour of their depth. */
function bracketsOf(value: string, start: number): Stretch[] {
  let depth = 0;
  return [...value.matchAll(BRACKET_OR_TEXT)].flatMap(({ 0: found, index }): Stretch[] => {
    if (found.length > 1) return [];
    const level = '[{'.includes(found) ? depth++ : --depth;
    return [[start + index, start + index + 1, `bracket-${level % BRACKET_COLOURS}`]];
  });
}

/** The coloured stretches of a line, from left to right. */
function coloursOf(line: string): Stretch[] {
  const places = LINE.exec(line)?.indices?.groups ?? {};
  return Object.entries(places).flatMap(([part, place]): Stretch[] => {
    if (!place || place[0] === place[1]) return [];
    const value = line.slice(...place);
    if (part === 'value' && /^[[{]/.test(value)) return bracketsOf(value, place[0]);
    const colour = part === 'value' ? VALUES.find(([pattern]) => pattern.test(value))?.[1] : part;
    return colour ? [[...place, colour]] : [];
  });
}

function visibleColours({ visibleRanges, state: { doc } }: EditorView): DecorationSet {
  const builder = new RangeSetBuilder<Decoration>();
  let at = 0;
  for (const { from, to } of visibleRanges) {
    for (at = Math.max(at, from); at <= to; ) {
      const line = doc.lineAt(at);
      for (const [start, end, colour] of coloursOf(line.text))
        builder.add(line.from + start, line.from + end, Decoration.mark({ class: `yaml-${colour}` }));
      at = line.to + 1;
    }
  }
  return builder.finish();
}

/** Whether a line belongs to the one that begins a section: dashes may stand in the column of its name. */
function isBelow(head: string, line: string): boolean {
  const depth = head.search(/\S/);
  const inner = line.search(/\S/);
  return inner < 0 || inner > depth || (inner === depth && line[inner] === '-' && head[depth] !== '-');
}

/** The last line of the section that a line begins. */
function endOfSection(doc: Text, head: Line): Line {
  let end = head.number;
  for (const line of doc.iterLines(end + 1)) {
    if (!isBelow(head.text, line)) break;
    end++;
  }
  return doc.line(end);
}

export const yamlLines: Extension = [
  ViewPlugin.define(
    (view) => ({
      colours: visibleColours(view),
      update({ docChanged, viewportChanged, view }) {
        if (docChanged || viewportChanged) this.colours = visibleColours(view);
      },
    }),
    { decorations: (plugin) => plugin.colours },
  ),
  // A new line begins under the name above it, or a step further in where that name has no value yet.
  indentService.of((context, position) => {
    const { text } = context.lineAt(position, -1);
    return /^ *(?:- +(?=\S+:(?: |$)))?/.exec(text)![0].length + (/:\s*$/.test(text) ? context.unit : 0);
  }),
  foldService.of(({ doc }, start) => {
    const head = doc.lineAt(start);
    const next = head.number < doc.lines ? doc.line(head.number + 1).text : '';
    if (!head.text.trim() || !next.trim() || !isBelow(head.text, next)) return null;
    return {
      from: head.to,
      // The margin asks for every line on the screen, but only a fold needs the end, which may be far away.
      get to() {
        return endOfSection(doc, head).to;
      },
    };
  }),
];
