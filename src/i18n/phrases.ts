import { groupBy } from '../shared/group_by';
import type { Texts } from './catalogue';

const PLACEHOLDER = /\{(\d+)\}/;
const SERIAL = /@U[A-Za-z0-9$!%&/)]{6}/;

/** A key that begins with a placeholder is a count: it would fit too many texts if anything could stand there. */
const COUNT = /^[0-9][0-9,.]*$/;

/** Where the pieces of a message meet: sentences, the items of a summary, a name and its state. */
export const JOINT = /((?<=[.!?…]) (?=[A-Z0-9])| [·|] |: )/;

/** Counts that come before every other key with placeholders, and whose parts are translated too. */
export const COUNT_FORMATS: readonly { matches: RegExp; key: string }[] = [
  { matches: /^([0-9][0-9,.]*) selected$/, key: '{0} selected' },
  { matches: /^([0-9]+) \/ ([0-9]+) selected$/, key: '{0} / {1} selected' },
  {
    matches: /^([0-9]+) shown \/ ([0-9]+) saved \/ ([0-9]+) selected$/,
    key: '{0} shown / {1} saved / {2} selected',
  },
  {
    matches: /^([0-9]+) item\(s\) selected · (Community library|My saved items)$/,
    key: '{0} item(s) selected · {1}',
  },
  { matches: /^Page ([0-9]+) \/ ([0-9]+)$/, key: 'Page {0} / {1}' },
];

/** A key with placeholders: its fixed pieces, and the numbers of the placeholders between them. */
interface Template {
  key: string;
  pieces: string[];
  numbers: string[];
  rank: number;
}

/** Enough for every text of a page; logs and counts may push it over. */
const REMEMBERED_TEXTS = 8000;

/** Collapses white space; keys are kept in this form. */
export function normalise(text: string): string {
  return text.replace(/\s+/g, ' ').trim();
}

export function holdsSerial(text: string): boolean {
  return SERIAL.test(text);
}

/** Whether a translation has each placeholder of its key once, and no other brace. */
export function keepsPlaceholders(key: string, translation: string): boolean {
  const braces = (text: string) => (text.match(/\{\d+\}|[{}]/g) ?? []).sort().join();
  return braces(key) === braces(translation);
}

/** Finds the translation of a text in one language: by its own entry, as a count, or by an entry with placeholders. */
export class Phrases {
  /** By their first fixed piece, so that a text meets only the few templates that begin like it. */
  private readonly templates: ReadonlyMap<string, Template[]>;
  private readonly beginnings: number[];
  private readonly remembered = new Map<string, string>();

  constructor(readonly texts: Texts) {
    this.templates = groupBy(templatesOf(texts.keys()), ({ pieces }) => pieces[0]!);
    this.beginnings = [...new Set([...this.templates.keys()].map((start) => start.length))];
  }

  /** The translation of a text within the white space around it, or the text exactly as it is. */
  translate(source: string): string {
    if (!this.texts.size) return source;
    if (this.remembered.size > REMEMBERED_TEXTS) this.remembered.clear();
    let translation = this.remembered.get(source);
    if (translation === undefined) {
      translation = this.inPlace(source);
      this.remembered.set(source, translation);
    }
    return translation;
  }

  /** The key that covers a normalised text. */
  keyOf(text: string): string | null {
    return this.texts.has(text) ? text : (this.template(text)?.template.key ?? null);
  }

  private inPlace(source: string): string {
    const text = normalise(source);
    if (!text || holdsSerial(text)) return source;
    // A message of several lines keeps its breaks.
    if (!this.texts.has(text) && source.trim().includes('\n')) {
      return source.replace(/[^\n]+/g, (line) => this.inPlace(line));
    }
    const translation = this.find(text) ?? this.byPiece(text);
    return translation === text ? source : source.replace(source.trim(), () => translation);
  }

  /** Messages are often put together from pieces that each have an entry. */
  private byPiece(text: string): string {
    const pieces = text.split(JOINT);
    return pieces.length > 1 ? pieces.map((piece) => this.find(piece) ?? piece).join('') : text;
  }

  private lookup(key: string): string {
    return this.texts.get(key) ?? key;
  }

  private find(text: string): string | undefined {
    if (this.texts.has(text)) return this.lookup(text);
    for (const { matches, key } of COUNT_FORMATS) {
      const parts = matches.exec(text);
      if (parts) return fill(this.lookup(key), (number) => this.lookup(parts[number + 1]!));
    }
    const found = this.template(text);
    if (!found) return undefined;
    const { template, parts } = found;
    return fill(this.lookup(template.key), (number) => parts[template.numbers.indexOf(String(number))] ?? '');
  }

  private template(text: string): { template: Template; parts: string[] } | undefined {
    let best: { template: Template; parts: string[] } | undefined;
    for (const length of this.beginnings) {
      if (length === 0 && !/^[0-9]/.test(text)) continue;
      for (const template of this.templates.get(text.slice(0, length)) ?? []) {
        if (best && best.template.rank < template.rank) break;
        const parts = variableParts(text, template.pieces);
        if (parts && (length > 0 || COUNT.test(parts[0]!))) {
          best = { template, parts };
          break;
        }
      }
    }
    return best;
  }
}

/** All keys with placeholders; those with the most fixed text come first. */
function templatesOf(keys: Iterable<string>): Template[] {
  const found = [...keys]
    .filter((key) => PLACEHOLDER.test(key))
    .map((key) => {
      // Splitting at a pattern with a group gives fixed pieces and numbers in turn.
      const split = key.split(PLACEHOLDER);
      const pieces = split.filter((_, at) => at % 2 === 0);
      return { key, pieces, numbers: split.filter((_, at) => at % 2 === 1), fixed: pieces.join('').length };
    });
  return found
    .sort((a, b) => b.fixed - a.fixed || (a.key < b.key ? -1 : 1))
    .map((template, rank) => ({ ...template, rank }));
}

/** What stands between the fixed pieces; each part is as short as the whole text allows, leftmost first. */
function variableParts(text: string, pieces: readonly string[]): string[] | undefined {
  const last = pieces[pieces.length - 1]!;
  const end = text.length - last.length;
  if (!text.startsWith(pieces[0]!) || !text.endsWith(last)) return undefined;
  const parts: string[] = [];
  let from = pieces[0]!.length;
  for (const piece of pieces.slice(1, -1)) {
    const at = text.indexOf(piece, from);
    if (at < 0) return undefined;
    parts.push(text.slice(from, at));
    from = at + piece.length;
  }
  if (from > end) return undefined;
  parts.push(text.slice(from, end));
  return parts;
}

function fill(format: string, part: (number: number) => string): string {
  return format.replace(/\{(\d+)\}/g, (_, number) => part(Number(number)));
}
