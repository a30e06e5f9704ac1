import { oneLine } from '../shared/text';
import type { Texts } from './catalogue';
import { type Fit, JOINT, Templates } from './templates';

const SERIAL = /@U[A-Za-z0-9$!%&/)]{6}/;
const JOINTS = new RegExp(JOINT, 'gu');

/** The keys of the counts that every list shows. */
export const COUNT_FORMATS: readonly string[] = [
  '{0} selected',
  '{0} / {1} selected',
  '{0} shown / {1} saved / {2} selected',
  '{0} item(s) selected · {1}',
  'Page {0} / {1}',
];

/**
 * How sure it is that a text is the interface's own, as the keys that may apply to it. A name can be the same as a
 * label, so a lone word in a line of several pieces is left alone, and a value is touched only when it is a message,
 * counts, or says that there is none.
 */
const TRUST = {
  interface: () => true,
  piece: (key: string) => /\w\S* \S|[.!?…]$|^(ON|OFF|none)$/.test(key),
  value: (key: string) => /[.!?…]$|\w \w.*: \{\d\}$|^(none|\{0\} selected)$/.test(key),
};
type Trust = keyof typeof TRUST;

/** What the catalogue makes of a text. */
interface Reading {
  text: string;
  /** How many characters of the English were found in keys. */
  covered: number;
  keys: string[];
  /** The pieces and worded values that no key covers. */
  gaps: string[];
}

/** A text with more pieces is a log or a list: it is looked up as it is, and not taken apart. */
const MOST_PIECES = 16;

/** Enough for every text of a page; logs and counts may push it over. */
const REMEMBERED_TEXTS = 8000;

/** Collapses white space; keys are kept in this form. */
export const normalise = oneLine;

export function holdsSerial(text: string): boolean {
  return SERIAL.test(text);
}

/** Finds the translation of a text in one language: by its own entry, by one with placeholders, or piece by piece. */
export class Phrases {
  private readonly templates: Templates;
  private readonly readings = new Map<string, Reading>();

  constructor(readonly texts: Texts) {
    this.templates = new Templates(texts);
  }

  /**
   * The translation of a text within the white space around it, or the text exactly as it is.
   * `allInterface` vouches that none of its pieces is a name.
   */
  translate(source: string, allInterface = false): string {
    if (!this.texts.size) return source;
    const text = normalise(source);
    if (!text || holdsSerial(text)) return source;
    // A message of several lines keeps its breaks.
    if (!this.texts.has(text) && source.trim().includes('\n')) {
      return source.replace(/[^\n]+/g, (line) => this.translate(line, allInterface));
    }
    const translation = this.read(text, allInterface).text;
    return translation === text ? source : source.replace(source.trim(), () => translation);
  }

  /** The key that covers a normalised text as a whole. */
  keyOf(text: string): string | null {
    return this.texts.has(text) ? text : (this.templates.fit(text, TRUST.interface)?.template.key ?? null);
  }

  /** How a normalised line is translated, with the keys that it takes and those that it lacks. */
  read(text: string, allInterface = false): Reading {
    if (this.readings.size > REMEMBERED_TEXTS) this.readings.clear();
    if (this.texts.has(text)) return this.entry(text);
    if ((text.match(/[.!?…·|:] /g)?.length ?? 0) > MOST_PIECES) return gap(text);
    return this.line(text, allInterface ? 'interface' : 'piece');
  }

  private line(text: string, trust: Trust): Reading {
    const known = this.readings.get(`${trust} ${text}`) ?? this.bestReading(text, trust);
    this.readings.set(`${trust} ${text}`, known);
    return known;
  }

  /** "Selected: {0}" also fits "Selected: Ana · 3 maps", so the ways to divide a line compete with the whole. */
  private bestReading(text: string, trust: Trust): Reading {
    if (this.texts.has(text) && TRUST[trust](text)) return this.entry(text);
    const fit = this.templates.fit(text, TRUST[trust]);
    const whole = fit ? this.filled(fit) : gap(text);
    // Only what a template takes for values can be divided.
    const divisible = (joint: RegExp) => (fit?.values ?? [text]).some((value) => joint.test(value));
    const isJoined = divisible(JOINT);
    const others = [
      ...(isJoined ? this.divisions(text, trust) : []),
      !isJoined && divisible(/: /) && !fit?.template.pieces[0]?.includes(': ') && this.headed(text, trust),
      !isJoined && divisible(/ \(.*\)$/) && this.remarked(text, trust),
      this.dressed(text, trust),
    ].filter((reading) => reading !== false);
    return others.reduce((best, other) => (other.covered > best.covered ? other : best), whole);
  }

  /** The readings of a line as two, for each of its joints. */
  private divisions(text: string, trust: Trust): Reading[] {
    return [...text.matchAll(JOINTS)].map(({ index, 0: joint }) =>
      joined(
        this.line(text.slice(0, index), trust),
        joint,
        this.line(text.slice(index + joint.length), trust),
      ),
    );
  }

  /** A heading and what is said of it, such as a button's label and its result. */
  private headed(text: string, trust: Trust): Reading {
    // A label may have a colon of its own: "Shinies: Deliver".
    const [first = 0, second] = [...text.matchAll(/: /g)].map(({ index }) => index);
    const at = second && this.texts.has(text.slice(0, second)) ? second : first;
    const rest = text.slice(at + 2);
    // The result may come from the game, and begin with a name.
    const said = this.line(rest, trust === 'interface' && !this.texts.has(rest) ? 'piece' : trust);
    const withColon = text.slice(0, at + 1);
    return this.texts.has(withColon)
      ? joined(this.line(withColon, trust), ' ', said)
      : joined(this.line(text.slice(0, at), trust), ': ', said);
  }

  /** A text with a remark in brackets after it. */
  private remarked(text: string, trust: Trust): Reading {
    const at = text.indexOf(' (');
    return joined(this.line(text.slice(0, at), trust), ' ', this.line(text.slice(at + 1), trust));
  }

  /** An entry in brackets, or with the dots of work under way. */
  private dressed(text: string, trust: Trust): Reading | false {
    const label = /^\((.+)\)$/.exec(text)?.[1] ?? (text.endsWith('…') ? text.slice(0, -1) : '');
    if (!this.texts.has(label) || !TRUST[trust](label)) return false;
    const reading = this.entry(label);
    return { ...reading, text: text.replace(label, () => reading.text), covered: text.length };
  }

  private entry(key: string): Reading {
    return { text: this.texts.get(key)!, covered: key.length, keys: [key], gaps: [] };
  }

  private filled({ template: { key, pieces, fixed, worded }, values }: Fit): Reading {
    const readings = values.map((value, at) => {
      if (worded.includes(at)) return this.spaced(value);
      const mayBeMessage = /[:.!?…—] $/.test(pieces[at]!);
      return { ...(mayBeMessage ? this.line(value, 'value') : gap(value)), gaps: [] };
    });
    return {
      text: this.texts.get(key)!.replace(/\{(\d+)\}/g, (brace, at) => readings[at]?.text ?? brace),
      covered: readings.reduce((sum, { covered }) => sum + covered, fixed),
      keys: [key, ...readings.flatMap(({ keys }) => keys)],
      gaps: readings.flatMap(({ gaps }) => gaps),
    };
  }

  /** An addition that may be missing brings its own blank along. One of several pieces may have a name among them. */
  private spaced(value: string): Reading {
    const reading = this.line(value.trim(), JOINT.test(value.trim()) ? 'piece' : 'interface');
    return { ...reading, text: value.replace(value.trim(), () => reading.text) };
  }
}

function gap(text: string): Reading {
  return { text, covered: 0, keys: [], gaps: [text] };
}

function joined(first: Reading, joint: string, second: Reading): Reading {
  return {
    text: first.text + joint + second.text,
    covered: first.covered + second.covered,
    keys: [...first.keys, ...second.keys],
    gaps: [...first.gaps, ...second.gaps],
  };
}
