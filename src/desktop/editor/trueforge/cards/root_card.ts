/** The card of one item root: a head that opens it, and its slots. */

import { all, byId, datum, make } from '../../../../shared/dom/elements';
import { applicationMode } from '../../gamedata/load/modes';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { dataFact } from '../facts';
import type { TrueforgeInstance } from '../instances';
import { slotGrid } from '../modded/slots/slot_grid';
import { getFriendlyName } from '../names/root_names';
import { categorizeRoot, extractManufacturer } from '../roots/classify';
import { fold } from '../roots/fold';
import { compositionFact } from '../rules/composition';
import { formatValidationTags } from '../rules/tags';
import { rulesPanel } from './rules_panel';
import { type SlotsView, slotList } from './slot_list';
import { buildSlotModel, type SlotModel } from './slot_model';

/**
 * Lets openRootCard and redrawRootCards start from an element found in the page and reach the
 * functions closed over by its card. The keys are weak, so a card that leaves the page needs no
 * clean-up here.
 */
const cards = new WeakMap<Element, { redraw(): void; open(): void }>();

const CLASSES = { header: 'root-header root-header-clickable', icon: 'expand-icon', content: 'root-content' };

/** Makes a closed card. Anywhere in its builder's tab it follows that builder's picks. */
export function rootCard(
  instance: TrueforgeInstance,
  data: GameDataRecord,
  root: RootDefinition,
): HTMLElement {
  // Both modes are read once, when the card is made, and redraw goes on using them. A change of
  // either takes effect only on a new card.
  const isSimple = applicationMode() === 'simple';
  const isModded = instance.relaxedPicker;
  const head = make('span', { class: 'root-head' });
  const banner = make('p', { class: 'vuzed-filter-banner' });
  // Set by the callback handed to fold. Until that has run, redraw refreshes only the head and the
  // banner.
  let slots: SlotsView | undefined;

  function redraw(): void {
    // A root without an entry has no picks. The copy gives the model a list of its own, in the
    // order in which the picks are held.
    const picks = [...(instance.selectedParts.get(root.key) ?? [])];
    const model = buildSlotModel({ data, root, picks, isModded, isSimple });
    head.replaceChildren(...(isSimple ? simpleHead(model) : advancedHead(model)), ...baseTags(model));
    // The note belongs to a composition's rules, so it is hidden without them and in the relaxed
    // picker. The next line relies on this: filterNote is called only when there are rules to
    // name.
    banner.hidden = !model.rules || isModded;
    banner.replaceChildren(banner.hidden ? '' : filterNote(model));
    slots?.show(model);
  }

  // The callback has to set slots before it calls redraw, or the new slots would stay empty until
  // the next change of picks. The facts and the rules panel depend on the data and the root alone,
  // so later redraws leave them as they are.
  const { header, content, open } = fold(CLASSES, [head], () => {
    slots = isModded ? slotGrid() : slotList(instance, root);
    redraw();
    if (isSimple) return [banner, ...slots.elements];
    return [rootFacts(root), banner, ...slots.elements, ...(isModded ? [] : rulesPanel(data, root))];
  });
  const card = make(
    'div',
    { class: `root-item${isSimple ? ' simple-view-item' : ''}`, data: { rootKey: root.key } },
    header,
    content,
  );
  cards.set(card, { redraw, open });
  redraw();
  return card;
}

/** Opens a card that may be closed. */
export const openRootCard = (card: Element) => cards.get(card)?.open();

/** Shows a builder's picks on the cards of one root, or on all. */
export function redrawRootCards({ tabId }: TrueforgeInstance, rootKey?: string): void {
  // The search stays within the builder's own tab. The key is compared with undefined, not tested
  // for truth, so an empty key still means one root and not all. Elements that rootCard did not
  // make are passed over.
  for (const card of all('.root-item', byId(tabId)))
    if (rootKey === undefined || card.dataset.rootKey === rootKey) cards.get(card)?.redraw();
}

const metaLine = (...pieces: (HTMLElement | false | null)[]) =>
  make('span', { class: 'root-meta' }, ...pieces);
/**
 * Any falsy value reads as 'N/A', so a number 0 does too, not only null or an empty string.
 */
const labelled = (label: string, value: unknown) =>
  make('span', {}, label, ' ', datum(String(value || 'N/A')));

function simpleHead({ root, tables, rules, isModded }: SlotModel): HTMLElement[] {
  const [category, maker] = [categorizeRoot(root), extractManufacturer(root)];
  // Compositions are not counted as a part type: with the tables inv_comp, barrel and scope the
  // head says '2 part types'.
  const slotCount = [...tables.keys()].filter((table) => table !== 'inv_comp').length;
  return [
    make(
      'span',
      { class: 'root-title' },
      datum(getFriendlyName(root.key)),
      category !== 'Other' && make('span', { class: 'root-category', text: category }),
    ),
    metaLine(
      maker !== 'Unknown' && labelled('🏭', maker),
      slotCount > 0 && make('span', {}, '🔧 ', `${slotCount} part type${slotCount === 1 ? '' : 's'}`),
      rules && !isModded && make('span', { class: 'root-filtered', text: '✨ Filtered' }),
    ),
  ];
}

function advancedHead({ root, rules }: SlotModel): HTMLElement[] {
  return [
    make(
      'span',
      { class: 'root-title' },
      datum(root.key || 'Unknown'),
      root.sourceFile && datum(`[${root.sourceFile}]`, 'root-source'),
    ),
    metaLine(
      labelled('Serial:', root.serialIndex),
      labelled('Inv:', root.inv),
      root.depEntries.length > 0 && labelled('Deps:', root.depEntries.length),
      rules && labelled('Comp:', rules.compKey),
    ),
  ];
}

/**
 * Answers a list, so that redraw can spread it after either head. Without rules or without tags it
 * is empty, and no bare label is left behind.
 */
function baseTags({ rules }: SlotModel): HTMLElement[] {
  const tags = formatValidationTags(rules && compositionFact(rules.compEntry, 'basetags'));
  return tags.length ? [metaLine(make('span', {}, '◆ ', labelled('BaseTags:', tags.join(', '))))] : [];
}

/**
 * Only the advanced text names the composition; the simple one speaks of the selection in general.
 */
function filterNote({ isSimple, rules }: SlotModel): HTMLElement {
  const [title, text] = isSimple
    ? ['🔍 Filtered View:', 'Only showing parts compatible with your current selection']
    : ['⚠ Filtered by selected comp:', `Only showing parts allowed by "${rules?.compKey}" rules and tags.`];
  return make('span', { class: 'vuzed-filter-banner-text' }, make('b', { text: title }), ' ', text);
}

const rootFacts = ({ itembasename, basetype, manufacturer }: RootDefinition) =>
  make(
    'div',
    {},
    dataFact('Base Name:', itembasename || 'N/A'),
    dataFact('Base Type:', basetype || 'N/A'),
    dataFact('Manufacturer:', manufacturer || 'N/A'),
  );
