import { holdsSerial, normalise } from '../../src/i18n/phrases';
import { JOINT, takesName } from '../../src/i18n/templates';
import { WORDED } from '../../src/i18n/worded';
import { type Literal, NUMBER, VALUE } from './literals';

const PART = new RegExp(`[${VALUE}${NUMBER}]`, 'g');

/** Code and data that have words in them. */
const CODE = [
  // Selectors, paths, addresses and markup. "@U" is a word of the interface.
  /^([#./<-]|@(?!U ))\S|(^| )\.[a-z]+-|\[data-|^\w+:\/\/\S+$|="/,
  // Identifiers, alone or in a row.
  /^\S*[_=\\]\S*$|^(\S*[a-z_][A-Z]\S* ){3}/,
  // Styles and media queries.
  /var\(--|px\b|^btn |^\([a-z-]+: [a-z]+\)/,
  // YAML, and what has braces without being a sentence.
  /^[a-z_]+: |^(?!.*[A-Za-z]{2} [a-z]{1,}\b).*[{}]/,
  // Names of keys, and words of HTTP.
  /^(Bearer|Key[A-Z]|Arrow[A-Z]|POST$|HEAD$)/,
];

/** Lower-case words, as they are filled into a sentence; not a row of classes or ids. */
const FRAGMENT = /^(?![a-z\d\s-]*(-\S* \S*-|-\S*$))[a-z\d]+ [^_]*$/;

/** Known interface texts. The first three look like code. */
const TEXTS = ['dropdown: {0}', 'none', 'search: "{0}"', ...Object.keys(WORDED)];

/** What a thing is at present, as in "damage BLOCKED". */
const STATE = / (ON|OFF|[A-Z]+ED)$/;

/** More lower-case words than these in a row are a list of names. */
const LONGEST_FRAGMENT = 5;

/** The catalogue's keys for a literal: one for each of its lines that reads like an interface text. */
export function keysOf(literal: Literal): string[] {
  return literal.text
    .split('\n')
    .map(normalise)
    .map(tidied)
    .flatMap((line) => textsIn(line, literal))
    .map(numbered);
}

/** Whether a text has words to translate. */
export function hasWords(text: string): boolean {
  return /[A-Za-z]{2}/.test(text) && !holdsSerial(text);
}

/** Mends what the code cannot tell: a value before "thing(s)" is a number, one beside a whole sentence is another. */
function tidied(line: string): string {
  return line
    .replace(new RegExp(`^${VALUE}(?=/| (\\S+ )?\\S+\\(s\\))`), NUMBER)
    .replace(new RegExp(`^[${VALUE}${NUMBER}]+ (?=[A-Z][a-z]* [A-Za-z].*[.!?:])`), '')
    .replace(new RegExp(`(?<=[a-z)][.!?])[${VALUE}${NUMBER}]+$`), '');
}

/** A line that continues a summary is translated piece by piece. */
function textsIn(line: string, literal: Literal): string[] {
  if (!/^[·|] /.test(line)) return readsLikeText(line, literal) ? [line] : [];
  return ` ${line}`
    .split(JOINT)
    .map(normalise)
    .filter((piece) => readsLikeText(piece, { ...literal, shown: true }));
}

function readsLikeText(line: string, { text, shown, listed }: Literal): boolean {
  const fixed = line.replace(PART, '');
  if (TEXTS.includes(numbered(line))) return true;
  if (!hasWords(fixed) || CODE.some((pattern) => pattern.test(line))) return false;
  if (fixed !== line && !line.includes(' ')) return false;
  if (line.startsWith(VALUE)) return takesName(numbered(line));
  if (shown && (line.includes(' ') || (!listed && /^[a-z]+$/.test(line)))) return true;
  // A remark that is added to a line.
  if (text.startsWith(' ') && /^\([a-z]{4,}\)$/.test(line)) return true;
  if (line.startsWith(NUMBER)) return /^\S+ .*([a-z]{3}|ON|OFF)/.test(line);
  if (!line.includes(' ')) return isLabel(line);
  if (/^[^A-Za-z]*[A-Z]|^\d+ [a-z]{3}|^\W.* [a-z]|[.!?…]$/.test(line)) return true;
  const continues = fixed !== line || text.startsWith(' ');
  return (
    FRAGMENT.test(line) &&
    (continues || STATE.test(line) || (!listed && line.split(' ').length <= LONGEST_FRAGMENT))
  );
}

function isLabel(word: string): boolean {
  return /^\W*([A-Z][a-z]+([-/][A-Za-z]+)?|[A-Z]\w+:|\([A-Z]{3}\)|[A-Z]{4,}|OK|ON|OFF)\W*$/.test(word);
}

function numbered(line: string): string {
  let count = 0;
  return line.replace(PART, () => `{${count++}}`);
}
