import { readdirSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';

const ROOT = resolve(import.meta.dirname, '../..');
const CODE = /^(?!.*(\.test\.ts|i18n\/.*)$).*\.(ts|html)$/;
/** The game says of each of its switches that it is on or off. */
const SWITCHED = / (on|off)$/;

/**
 * Answers whether the words of a catalogue's key stand anywhere in the code, if only as a piece of a longer text.
 * The simulator's code counts too: it speaks for the game, the PC and the services, whose words the pages show.
 */
export function spokenTexts(): (key: string) => boolean {
  const files = ['src', 'simulator'].flatMap((folder) =>
    readdirSync(resolve(ROOT, folder), { recursive: true, encoding: 'utf8' })
      .map((name) => `${folder}/${name.replaceAll('\\', '/')}`)
      .filter((name) => CODE.test(name)),
  );
  const code = files.map((file) => readFileSync(resolve(ROOT, file), 'utf8')).join(' ');
  const texts = code.replaceAll(/\s+/g, ' ');
  // A single word may also name something for the code, unless it is all that a string holds.
  const isWord = (word: string) =>
    [`'${word}'`, `"${word}"`, `\`${word}\``, `{ ${word}:`, `, ${word}:`].some((form) =>
      texts.includes(form),
    );
  const isSpoken = (key: string) =>
    key.includes(' ') ? key.split(/\{\d+\}/).every((part) => texts.includes(part.trim())) : isWord(key);
  return (key) => isSpoken(key) || isSpoken(key.replace(SWITCHED, ''));
}
