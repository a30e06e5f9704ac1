import { groupBy } from '../shared/group_by';
import { WORDED } from './worded';

const PLACEHOLDER = /\{(\d+)\}/;
const COUNT = /^[0-9][0-9,.]*$/;

/** Where the pieces of a line meet: sentences, the items of a summary, and a sign such as "✅" with its message. */
export const JOINT = /((?<=[.!?…]) (?=[A-Z0-9])| [·|] |(?<=^\p{So}\p{Mn}?) )/u;

/** A key with placeholders. */
export interface Template {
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

/** The keys with placeholders, filed so that a text meets only the few that begin or end like it. */
export class Templates {
  private readonly byBeginning: ReadonlyMap<string, Template[]>;
  private readonly beginnings: number[];
  /** Those that begin with a placeholder. */
  private readonly headless: Template[];

  constructor(private readonly keys: ReadonlyMap<string, unknown>) {
    const templates = [...keys.keys()].filter((key) => key.includes('{0}')).map(templateOf);
    this.byBeginning = groupBy(templates, ({ pieces }) => pieces[0]!);
    this.headless = this.byBeginning.get('') ?? [];
    this.beginnings = [...new Set([...this.byBeginning.keys()].map(({ length }) => length))].filter(Boolean);
  }

  /** Of the templates that fit a text, the one with the most fixed text; of equals, the first by its key. */
  fit(text: string, allowed: (key: string) => boolean): Fit | undefined {
    let best: Fit | undefined;
    const tryAll = (templates: Template[] = []) => {
      for (const template of templates) {
        if (best && !precedes(template, best.template)) continue;
        const values = valuesOf(text, template.pieces);
        if (values && allowed(template.key) && this.mayLead(values[0]!, template))
          best = { template, values };
      }
    };
    for (const length of this.beginnings) {
      if (length <= text.length) tryAll(this.byBeginning.get(text.slice(0, length)));
    }
    tryAll(this.headless);
    return best;
  }

  /** A short key like "{0} maps" would fit too many texts if anything could stand first: that takes a number. */
  private mayLead(value: string, { key, pieces, worded }: Template): boolean {
    if (pieces[0] || COUNT.test(value)) return true;
    if (worded.includes(0) && this.keys.has(value)) return true;
    return takesName(key) && value !== '' && !JOINT.test(value) && !value.includes(': ');
  }
}

/** Whether a key that begins with a placeholder says enough to be told from other texts with a name there. */
export function takesName(key: string): boolean {
  return /^\{0\}(:| [·|—(])|[.!?…]$|: \{\d\}$/.test(key) || (key.match(/[A-Za-z()]{2,}/g) ?? []).length > 2;
}

function templateOf(key: string): Template {
  // Splitting at a pattern with a group gives fixed pieces and numbers in turn.
  const pieces = key.split(PLACEHOLDER).filter((_, at) => at % 2 === 0);
  return { key, pieces, fixed: pieces.join('').length, worded: WORDED[key] ?? [] };
}

function precedes(one: Template, other: Template): boolean {
  return one.fixed === other.fixed ? one.key < other.key : one.fixed > other.fixed;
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
