import { groupBy } from '../shared/group_by';
import { WORDED } from './worded';

const PLACEHOLDER = /\{(\d+)\}/;
/** The browser parts the thousands in its own country's way. */
const COUNT = /^\d[\d,.]*([ ’]\d{3})*$/;

/** A heading with what is said of it, or the English subject of somebody else's sentence. */
const NO_NAME = /: |^(The|A|An|This|Your) [a-z]/;

/** Little more than a verb, as in "{0} sent.", of one thing: "All selected boosts were sent." is another sentence. */
const VERB = /^\{0\}( [a-z]+){1,2}([.…]$|: )/;

/** Where the pieces of a line meet: sentences, the items of a summary, and a sign such as "✅" with its message. */
export const JOINT = /((?<=[.!?…]) (?=[A-Z0-9])| [·|] |(?<=^[·|\p{So}]\p{Mn}?) )/u;

/** A key with placeholders. */
interface Template {
  key: string;
  /** The fixed text before, between and after the placeholders. */
  pieces: string[];
  /** The length of all fixed text. */
  fixed: number;
  /** The placeholders that hold interface texts. */
  worded: readonly number[];
}

/** A template, and what a text has in the places of its placeholders. */
export interface Fit {
  template: Template;
  values: string[];
}

/** The keys with placeholders, filed so that a text meets only the few that begin like it, and those that begin with a placeholder. */
export class Templates {
  private readonly byBeginning: ReadonlyMap<string, Template[]>;
  private readonly beginnings: number[];

  constructor(private readonly keys: ReadonlyMap<string, unknown>) {
    const templates = [...keys.keys()].filter((key) => key.includes('{0}')).map(templateOf);
    this.byBeginning = groupBy(templates, ({ pieces }) => pieces[0]!);
    this.beginnings = [...new Set([...this.byBeginning.keys()].map(({ length }) => length))];
  }

  /** Of the templates that fit a text, the one that accounts for most of it; of equals, the first by its key. */
  fit(text: string, allowed: (key: string) => boolean): Fit | undefined {
    const beginnings = this.beginnings.filter((length) => length <= text.length);
    const fits: Fit[] = [];
    for (const length of beginnings) {
      for (const template of this.byBeginning.get(text.slice(0, length)) ?? []) {
        const values = valuesOf(text, template.pieces);
        if (!values || !allowed(template.key)) continue;
        const fit = { template, values };
        if (this.mayLead(fit) && !beginsSentence(fit)) fits.push(fit);
      }
    }
    const weight = (fit: Fit) => fit.template.fixed + (this.isLedByEntry(fit) ? fit.values[0]!.length : 0);
    return fits.sort((a, b) => weight(b) - weight(a) || (a.template.key < b.template.key ? -1 : 1))[0];
  }

  /** A short key like "{0} maps" would fit too many texts if anything could stand first: that takes a number. */
  private mayLead(fit: Fit): boolean {
    const { key, pieces } = fit.template;
    const value = fit.values[0]!;
    if (pieces[0] || COUNT.test(value) || this.isLedByEntry(fit)) return true;
    if (VERB.test(key) && value.includes(' ')) return false;
    return takesName(key) && value !== '' && !JOINT.test(value) && !NO_NAME.test(value);
  }

  private isLedByEntry({ template: { pieces, worded }, values }: Fit): boolean {
    return !pieces[0] && worded.includes(0) && this.keys.has(values[0]!);
  }
}

/** Whether a key that begins with a placeholder says enough to be told from other texts with a name there. */
export function takesName(key: string): boolean {
  return /^\{0\}(:| [·|—(])|[.!?…]$|: \{\d\}$/.test(key) || (key.match(/[A-Za-z()]{2,}/g) ?? []).length > 2;
}

/** A label like "Wave {0}" is not the beginning of "Wave 1 of 2 is over." or "Wave limit reached: 3". */
function beginsSentence({ template: { key }, values }: Fit): boolean {
  return /^(\w+ ){1,2}\{0\}$/.test(key) && /^[a-z]+ [a-z]| .*[A-Za-z]{2}[.!?]$/.test(values[0]!);
}

function templateOf(key: string): Template {
  // Splitting at a pattern with a group gives fixed pieces and numbers in turn.
  const pieces = key.split(PLACEHOLDER).filter((_, at) => at % 2 === 0);
  return { key, pieces, fixed: pieces.join('').length, worded: WORDED[key] ?? [] };
}

/** What stands between the fixed pieces; each value is as short as the whole text allows, leftmost first. */
function valuesOf(text: string, pieces: readonly string[]): string[] | undefined {
  const last = pieces[pieces.length - 1]!;
  if (!text.endsWith(last)) return undefined;
  const end = text.length - last.length;
  const values: string[] = [];
  let from = pieces[0]!.length;
  for (let next = 1; next < pieces.length - 1; next++) {
    const at = text.indexOf(pieces[next]!, from);
    if (at < 0) return undefined;
    values.push(text.slice(from, at));
    from = at + pieces[next]!.length;
  }
  if (from > end) return undefined;
  values.push(text.slice(from, end));
  return values;
}
