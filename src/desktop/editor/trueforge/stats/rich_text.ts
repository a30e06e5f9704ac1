/** The game's texts carry tags in square brackets for colours, icons and line breaks. */
import { make } from '../../../../shared/dom/elements';
import { getDamageTypeColor } from '../names/element_types';

const UI_STAT_TAG_COLORS: ReadonlyMap<string, string> = new Map([
  ['rarity_legendary', '#f57c00'],
  ['rarity_pearl', '#00e5ff'],
  ['secondary', '#64b5f6'],
  ['primary', '#ffb74d'],
  ['kinetic', '#ffffff'],
  ['rd_color', '#ef5350'],
]);

const icon = (name: string, text: string, attributes: Record<string, string>) =>
  make('span', { class: `vuzed-fmt-icon vuzed-fmt-icon--${name}`, text, ...attributes });
const namedIcon = (name: string, text: string, title: string) =>
  icon(name, text, { title, role: 'img', 'aria-label': title });

/** Tags that stand for something by themselves. */
const SINGLE_TAGS: ReadonlyMap<string, () => Node | string> = new Map<string, () => Node | string>([
  ['[newline]', () => make('br')],
  ['[frtn_icon]', () => namedIcon('frtn', '🍀', 'Fortune')],
  ['[wfll_icon]', () => namedIcon('wfll', '🎲', 'Windfall')],
  ['[roll_icon]', () => icon('roll', '🎲', { title: 'Roll', 'aria-hidden': 'true' })],
  ['[tediore_icon]', () => 'Tediore'],
  ['[ted_icon]', () => 'Tediore'],
]);

const SILENT_TAGS = /\[(?:\/?flavor|(?:fire|cryo|shock|corrosive|radiation|kinetic|elemental)_icon)\]/gi;
const GLYPH = /\[glyph\]([^\]]*)\[\/glyph\]/gi;
const COLOUR_TAGS = [...UI_STAT_TAG_COLORS.keys(), 'fire', 'cryo', 'shock', 'corrosive', 'radiation'];

/** A pair of tags with what stands between them, or a single tag. */
const tagsAmong = (pairs: readonly string[]) =>
  new RegExp(String.raw`\[(${pairs.join('|')})\](.*?)\[/\1\]|\[(?:newline|\w+_icon)\]`, 'gis');

const ANY_TAG = tagsAmong(['nowrap', ...COLOUR_TAGS]);
/** Colours don't nest: within one, the tags of another stay as they are written. */
const TAG_IN_COLOUR = tagsAmong(['nowrap']);

/** A text of the game as nodes. Tags that mean nothing here stay as text. */
export function richText(raw: string | undefined): DocumentFragment {
  const text = (raw ?? '')
    .replace(GLYPH, (_, name: string) => `[${name.replaceAll('_', ' ')}]`)
    .replace(SILENT_TAGS, '');
  const fragment = document.createDocumentFragment();
  fragment.append(...nodesOf(text, ANY_TAG));
  return fragment;
}

function nodesOf(text: string, tags: RegExp): (Node | string)[] {
  const nodes: (Node | string)[] = [];
  let end = 0;
  for (const { 0: whole, 1: pair, 2: inner = '', index } of text.matchAll(tags)) {
    const single = SINGLE_TAGS.get(whole.toLowerCase());
    nodes.push(
      text.slice(end, index),
      pair ? pairOf(pair.toLowerCase(), inner, tags) : (single?.() ?? whole),
    );
    end = index + whole.length;
  }
  return [...nodes, text.slice(end)].filter(Boolean);
}

function pairOf(tag: string, inner: string, tags: RegExp): HTMLElement {
  if (tag === 'nowrap') return make('span', { class: 'vuzed-fmt-nowrap' }, ...nodesOf(inner, tags));
  const coloured = make('span', {}, ...nodesOf(inner, TAG_IN_COLOUR));
  coloured.style.color = UI_STAT_TAG_COLORS.get(tag) ?? getDamageTypeColor(tag);
  return coloured;
}
