/** One requirement: its tick, the parts that meet it, and a picker for more. */
import { datum, make, maybeById } from '../../../../shared/dom/elements';
import { field } from '../../classic/form/fields';
import { currentItem } from '../../classic/form/form_state';
import { changeParts } from '../../classic/parts/part_list';
import type { CandidateLookup } from '../candidates/lookup';
import { isNewPart } from '../editing/offers';
import { numberedPartOf } from '../editing/part_changes';
import { type HeldSkill, heldSkills, withPointLess, withPointMore } from '../skills/skill_points';
import { MAX_POINTS } from '../skills/skill_records';
import type { Slot } from '../slots';
import { newBadge, smallButton } from './controls';
import { removePartFromGuidelines } from './form_item';
import { partPicker } from './picker';
import { SWITCHED_CARDS } from './requirement_lists';

/** The tick of a requirement. A card with an id of its own may stand outside the panel's content. */
export function tickOf(key: string): HTMLElement | undefined {
  const places = ['guidelinesContent', SWITCHED_CARDS[key as Slot]?.id];
  const ticks = places.map(
    (id) => id && maybeById(id)?.querySelector<HTMLElement>(`[data-checklist="${key}"]`),
  );
  return ticks.find(Boolean) || undefined;
}

/** Shows whether a requirement is met. */
export function drawTick(tick: HTMLElement | undefined, isMet: boolean): void {
  if (!tick) return;
  tick.textContent = isMet ? '✓' : '';
  tick.classList.toggle('met', isMet);
}

/** Redraws a slot's card for the parts that meet it. A slot that the panel lacks is passed over. */
export function updateCheckbox(slot: Slot, partIds: readonly string[], candidatesOf: CandidateLookup): void {
  const tick = tickOf(slot);
  drawTick(tick, partIds.length > 0);
  // Pages that write their own requirements may use plain columns for cards, or only rows.
  const card = tick?.closest('.guideline-item') ?? tick?.closest('div[style*="flex-direction: column"]');
  const holder = card ?? tick?.closest('div[style*="display: flex"]');
  holder?.querySelector('.part-ids-display')?.remove();
  if (partIds.length) {
    holder?.append(
      card ? partsView(slot, partIds) : make('span', { class: 'part-ids-display', text: partIds.join(', ') }),
    );
  }
  card?.querySelector('.guideline-part-dropdown')?.remove();
  card?.append(partPicker(slot, candidatesOf));
}

function partsView(slot: Slot, partIds: readonly string[]): HTMLElement {
  if (slot !== 'skills') return make('div', { class: 'part-ids-display' }, ...partIds.map(partChip));
  const listed = partIds.flatMap((text) => numberedPartOf(text) ?? []);
  return make(
    'div',
    { class: 'part-ids-display skills' },
    ...heldSkills(currentItem(), listed).map(skillLine),
  );
}

function partChip(text: string): HTMLElement {
  const chip = (...content: (Node | false)[]) => make('span', { class: 'part-chip' }, ...content);
  const part = numberedPartOf(text);
  if (!part) return chip(datum(text));
  const { catalogue, typeId } = currentItem();
  const fullId = `${part.type === 'typed' ? part.typeId : typeId}:${part.value}`;
  const record = catalogue.partsMap.get(fullId) ?? catalogue.partsMap.get(part.value);
  const name = (field('descriptiveIdsGuidelines')?.checked ?? true) && record?.name;
  return chip(
    isNewPart(fullId, record) && newBadge(),
    datum(name ? `${text} - ${name}` : text),
    smallButton('✕', 'Remove this part', () => removePartFromGuidelines(part)),
  );
}

function skillLine(skill: HeldSkill, index: number): HTMLElement {
  const { name, points } = skill;
  const less = smallButton('−', 'Remove 1 point', () => changeParts(withPointLess(currentItem(), skill)));
  const more = smallButton('+', 'Add 1 point', () => changeParts(withPointMore(currentItem(), skill)));
  // By its id a button has the focus again after the refresh that it causes.
  less.id = `skill-less-${index}`;
  more.id = `skill-more-${index}`;
  more.disabled = points >= MAX_POINTS;
  const text = `${name} (${points} ${points === 1 ? 'point' : 'points'})`;
  return make('div', { class: 'part-chip' }, datum(text), less, more);
}
