/** The pieces from which cards and browser rows show a record. */
import { make } from '../../../../shared/dom/elements';
import { getSkillImageUrl } from '../../gamedata/lookup/icons';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import { detectRarity, getRarityStyle } from '../../serial/rarity';
import type { Fact } from './part_facts';

const ICON_SIZE = 32;

/** A text from the catalogue or from the user, which the translator leaves alone. */
export function dataText(tag: 'span' | 'b' | 'code' | 'div', text: unknown): HTMLElement {
  return make(tag, { text: String(text), data: { i18nSkip: '' } });
}

/** The facts that have a value, one line each. */
export function factLines(facts: readonly Fact[], className = ''): HTMLElement[] {
  return facts
    .filter(([, value]) => value)
    .map(([text, value]) =>
      make('div', { class: className }, make('b', { text }), ' ', dataText('span', value)),
    );
}

/** Gives an element the colours of a record's rarity, if it has one. */
export function colourByRarity(element: HTMLElement, record: ClassicPartRecord | null): void {
  const rarity = detectRarity(record);
  if (!rarity) return;
  const { color = '', borderColor, bgColor } = getRarityStyle(rarity);
  element.dataset.rarity = rarity;
  element.style.setProperty('--rarity', color);
  element.style.setProperty('--rarity-line', borderColor);
  element.style.setProperty('--rarity-ground', bgColor);
}

/** The sign and name of a record's rarity; none when it has none. */
export function rarityBadge(record: ClassicPartRecord): HTMLElement | null {
  const { badge, name } = getRarityStyle(detectRarity(record) ?? '');
  if (!name) return null;
  return make('span', { class: `rarity-badge rarity-badge-${name.toLowerCase()}`, text: `${badge} ${name}` });
}

/** The picture of a skill; none for any other part. */
export function skillIcon(record: ClassicPartRecord): HTMLElement | null {
  const isSkill = record.partType === 'Skill' || record.type === 'skill' || record.skillName;
  const alt = record.skillName || record.string || record.name;
  const src = isSkill && getSkillImageUrl(alt, record.manufacturer || record.context);
  if (!src) return null;
  const icon = make('img', { class: 'skill-icon', src, alt, width: ICON_SIZE, height: ICON_SIZE });
  icon.addEventListener('error', () => {
    icon.hidden = true;
  });
  return icon;
}

/** A plain button with its action. */
export function button(text: string, press: () => void, attributes: Record<string, unknown> = {}) {
  const element = make('button', { type: 'button', text, ...attributes });
  element.addEventListener('click', press);
  return element;
}
