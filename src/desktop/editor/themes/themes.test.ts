import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { THEMES } from './theme_table';

const sheet = (path: string) => readFileSync(new URL(path, import.meta.url), 'utf8');

function coloursOf(css: string, selector: string): Record<string, string> {
  const rule = css.split(`${selector} {`)[1]!.split('}')[0]!;
  return Object.fromEntries([...rule.matchAll(/--([\w-]+): #(\w{6})/g)].map(([, name, hex]) => [name, hex]));
}

function luminance(hex: string): number {
  const [red, green, blue] = [...Buffer.from(hex, 'hex')].map((byte) =>
    byte <= 10 ? byte / 255 / 12.92 : ((byte / 255 + 0.055) / 1.055) ** 2.4,
  );
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!;
}

it.each(THEMES.map(({ id }) => id))('%s keeps every text colour legible on every ground', (id) => {
  const colours = {
    ...coloursOf(sheet('../../../shared/theme.css'), ':root'),
    ...coloursOf(sheet('./themes.css'), `.${id}`),
  };
  const grounds = ['ground', 'surface', 'raised', 'on-accent'];
  const inks = Object.keys(colours).filter((name) => ![...grounds, 'line'].includes(name));
  const contrast = (ink: string, ground: string) =>
    (luminance(colours[ink]!) + 0.05) / (luminance(colours[ground]!) + 0.05);
  const faint = inks.flatMap((ink) =>
    grounds.filter((ground) => contrast(ink, ground) < 4.5).map((ground) => `${ink} on ${ground}`),
  );
  expect(faint).toEqual([]);
});
