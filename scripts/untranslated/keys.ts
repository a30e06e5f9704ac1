import { holdsSerial, JOINT, normalise } from '../../src/i18n/phrases';
import { type Literal, NUMBER, VALUE } from './literals';

const PART = new RegExp(`[${VALUE}${NUMBER}]`, 'g');
const MOST_PLACEHOLDERS = 4;

/** Code and data that have words in them: selectors, styles, YAML, addresses, markup. */
const CODE =
  /^[#.@/<-]\S|\[data-|^\w+:\/\/\S+$|^\S*[_=\\]\S*$|[{}]|var\(--|\dpx\b|^[a-z_]+: |^(Bearer|Key[A-Z]|Arrow[A-Z]|POST$|HEAD$)|^\([a-z-]+: [a-z]+\)|="|^(\S*[a-z_][A-Z]\S* ){3}/;

/** The catalogue's keys for a literal: one for each of its lines that reads like an interface text. */
export function keysOf({ text, shown }: Literal): string[] {
  return text
    .replace(/\{[a-z]\w*\}/g, VALUE)
    .split('\n')
    .map(normalise)
    .map(tidied)
    .flatMap((line) => textsIn(line, shown))
    .map(numbered)
    .filter((key) => !key.includes(`{${MOST_PLACEHOLDERS}}`));
}

/** Whether a text has words to translate. */
export function hasWords(text: string): boolean {
  return /[A-Za-z]{2}/.test(text) && !holdsSerial(text);
}

/** Mends what the code cannot tell: a value before "thing(s)" is a number, one after a full stop is a sentence. */
function tidied(line: string): string {
  return line
    .replace(new RegExp(`^${VALUE}(?=/| (\\S+ )?\\S+\\(s\\))`), NUMBER)
    .replace(new RegExp(`^${NUMBER}(?= [·|] \\D[^${VALUE}${NUMBER}]*$)`), VALUE)
    .replace(new RegExp(`^[${VALUE}${NUMBER}]+ (?=[A-Z][a-z]* [A-Za-z])`), '')
    .replace(new RegExp(`(?<=[a-z)][.!?])[${VALUE}${NUMBER}]+$`), '');
}

/** A line that can be no key, because it continues another text, is translated piece by piece. */
function textsIn(line: string, shown: boolean): string[] {
  const continues = new RegExp(`^([·|] |${VALUE})`).test(line);
  if (!continues) return readsLikeText(line, shown) ? [line] : [];
  return ` ${line}`
    .split(JOINT)
    .map(normalise)
    .filter((piece) => readsLikeText(piece, true));
}

function readsLikeText(line: string, shown: boolean): boolean {
  const fixed = line.replace(PART, '');
  // Only a number may stand first.
  if (!hasWords(fixed) || line.startsWith(VALUE) || CODE.test(line)) return false;
  if (fixed !== line && !(line.includes(' ') && /[A-Za-z]{3}/.test(fixed))) return false;
  if (shown && line.includes(' ')) return true;
  if (line.startsWith(NUMBER)) return /^\S+ .*[a-z]{3}/.test(line);
  if (!line.includes(' ')) return /^\W*([A-Z][a-z]+(-[A-Za-z]+)?|[A-Z]{4,}|OK|ON|OFF)\W*$/.test(line);
  return /^[^A-Za-z]*[A-Z]/.test(line) || /^\W.* [a-z]|[.!?…]$/.test(line);
}

function numbered(line: string): string {
  let count = 0;
  return line.replace(PART, () => `{${count++}}`);
}
