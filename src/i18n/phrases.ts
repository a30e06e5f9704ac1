import { groupBy } from '../shared/group_by';
import type { Catalogue } from './catalogue';
import type { Locale } from './locales';

const PLACEHOLDER = /\{(\d+)\}/;
const SERIAL = /@U[A-Za-z0-9$!%&/)]{6}/;

/** Texts with counts, by language; where a language has none, the English one holds. */
export const COUNT_FORMATS: readonly { matches: RegExp; formats: Partial<Record<Locale, string>> }[] = [
  {
    matches: /^([0-9][0-9,.]*) selected$/,
    formats: {
      en: '{1} selected',
      es: '{1} seleccionados',
      fr: '{1} sélectionnés',
      'pt-BR': '{1} selecionados',
      de: '{1} ausgewählt',
      nl: '{1} geselecteerd',
    },
  },
  {
    matches: /^([0-9]+) \/ ([0-9]+) selected$/,
    formats: {
      en: '{1} / {2} selected',
      es: '{1} / {2} seleccionados',
      fr: '{1} / {2} sélectionnés',
      'pt-BR': '{1} / {2} selecionados',
      de: '{1} / {2} ausgewählt',
      nl: '{1} / {2} geselecteerd',
    },
  },
  {
    matches: /^([0-9]+) shown \/ ([0-9]+) saved \/ ([0-9]+) selected$/,
    formats: {
      en: '{1} shown / {2} saved / {3} selected',
      es: '{1} mostrados / {2} guardados / {3} seleccionados',
      fr: '{1} affichés / {2} enregistrés / {3} sélectionnés',
      'pt-BR': '{1} exibidos / {2} salvos / {3} selecionados',
      de: '{1} angezeigt / {2} gespeichert / {3} ausgewählt',
      nl: '{1} getoond / {2} opgeslagen / {3} geselecteerd',
    },
  },
  {
    matches: /^([0-9]+) item\(s\) selected · (Community library|My saved items)$/,
    formats: {
      en: '{1} item(s) selected · {2}',
      es: '{1} objetos seleccionados · {2}',
      fr: '{1} objets sélectionnés · {2}',
      'pt-BR': '{1} itens selecionados · {2}',
      de: '{1} Gegenstände ausgewählt · {2}',
      nl: '{1} voorwerpen geselecteerd · {2}',
    },
  },
  {
    matches: /^Page ([0-9]+) \/ ([0-9]+)$/,
    formats: {
      en: 'Page {1} / {2}',
      es: 'Página {1} / {2}',
      fr: 'Page {1} / {2}',
      'pt-BR': 'Página {1} / {2}',
      de: 'Seite {1} / {2}',
      nl: 'Pagina {1} / {2}',
    },
  },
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

/** Finds the translation of a text: by its own entry, as a count, or by an entry with placeholders. */
export class Phrases {
  private readonly entries: ReadonlyMap<string, Catalogue[string]>;
  /** By their first fixed piece, so that a text meets only the few templates that begin like it. */
  private readonly templates: ReadonlyMap<string, Template[]>;
  private readonly beginnings: number[];
  private readonly remembered = new Map<string, string>();
  private rememberedLanguage: Locale = 'en';

  constructor(catalogue: Catalogue) {
    this.entries = new Map(Object.entries(catalogue));
    this.templates = groupBy(templatesOf(this.entries.keys()), ({ pieces }) => pieces[0]!);
    this.beginnings = [...new Set([...this.templates.keys()].map((start) => start.length))];
  }

  /** The translation of a normalised text, or the text itself. */
  translate(text: string, language: Locale): string {
    if (language === 'en') return text;
    if (language !== this.rememberedLanguage || this.remembered.size > REMEMBERED_TEXTS) {
      this.remembered.clear();
      this.rememberedLanguage = language;
    }
    let translation = this.remembered.get(text);
    if (translation === undefined) {
      translation = this.find(text, language);
      this.remembered.set(text, translation);
    }
    return translation;
  }

  /** The key that covers a normalised text; counts have none. */
  keyOf(text: string): string | null {
    return this.entries.has(text) ? text : (this.template(text)?.template.key ?? null);
  }

  private lookup(key: string, language: Locale): string {
    return (language !== 'en' && this.entries.get(key)?.[language]) || key;
  }

  private find(text: string, language: Locale): string {
    if (holdsSerial(text)) return text;
    if (this.entries.has(text)) return this.lookup(text, language);
    for (const { matches, formats } of COUNT_FORMATS) {
      const parts = matches.exec(text);
      if (parts) return fill(formats[language] || formats.en!, (part) => this.lookup(parts[part]!, language));
    }
    const found = this.template(text);
    if (!found) return text;
    const { template, parts } = found;
    return fill(
      this.lookup(template.key, language),
      (number) => parts[template.numbers.indexOf(String(number))] ?? '',
    );
  }

  private template(text: string): { template: Template; parts: string[] } | undefined {
    let best: { template: Template; parts: string[] } | undefined;
    for (const length of this.beginnings) {
      for (const template of this.templates.get(text.slice(0, length)) ?? []) {
        if (best && best.template.rank < template.rank) break;
        const parts = variableParts(text, template.pieces);
        if (parts) {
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
  return found.sort((a, b) => b.fixed - a.fixed).map((template, rank) => ({ ...template, rank }));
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
