/** Where a picker takes its parts from: one slot, or the whole catalogue. */
import { make } from '../../../../../shared/dom/elements';
import { fillSelect } from '../../../../../shared/dom/select';
import type { SlotModel } from '../../cards/slot_model';
import { moddedBuilder } from '../../instances';
import { PASSIVES } from '../../rules/passive_tiers';
import { browsable, type Candidate } from '../catalogue/candidate';
import { getMiGlobalPartCatalog } from '../catalogue/catalogue';
import { COMPOSITION } from '../line_edits';
import { partsOfSlot } from '../slots/slot_plan';

/**
 * Limits on drawn rows: 500 for most offers, 2000 for the passives slot. They travel with an offer
 * as its cap and don't shorten the list of candidates itself.
 */
const ROW_CAP = 500;
const PASSIVE_ROW_CAP = 2000;

/**
 * The cross-catalogue source passes its selected part type here, so choosing the passives type
 * there raises the cap too, while its empty "all types" value gets 500.
 */
const capOf = (slot: string) => (slot === PASSIVES ? PASSIVE_ROW_CAP : ROW_CAP);

interface Offer {
  readonly candidates: readonly Candidate[];
  /**
   * Also true when the box is unticked but the slot has no parts of its own, so it can differ from
   * what the box shows.
   */
  readonly isOfAllRoots: boolean;
  /** How many of them are drawn. */
  readonly cap: number;
}

export interface Source {
  /** What stands above the search field. A change in there asks for a new offer. */
  readonly controls: readonly HTMLElement[];
  readonly search: HTMLInputElement;
  readonly listName: string;
  /** What to do when there are more parts than the list shows. */
  readonly advice: string;
  /**
   * Call it again after each change in the controls. It also brings those controls up to date, so
   * it is more than a plain read.
   */
  offer(model: SlotModel): Offer;
}

const searchField = (className: string, placeholder: string, name: string) =>
  make('input', {
    type: 'text',
    class: className,
    placeholder,
    'aria-label': name,
    autocomplete: 'off',
    autocapitalize: 'off',
    spellcheck: 'false',
  });

const COMPOSITION_TEXTS = {
  hint: 'Pick a comp in the list below, then Set comp (replaces current).',
  box: 'List comps from all roots',
  tip: 'Lists inv_comp from every item root',
};
const PART_TEXTS = {
  hint: 'Tap rows to select multiple on mobile. Desktop: Ctrl+click / ⌘+click to multi-select (or Shift+click for a range). Set Qty below, then Add selected.',
  box: 'All manufacturers for this slot',
  tip: 'Lists this slot from every item root',
};

/** The parts that an item's lineage has for a slot; those of all roots on request, or where it has none. */
export function slotSource(rootKey: string, slot: string): Source {
  const texts = slot === COMPOSITION ? COMPOSITION_TEXTS : PART_TEXTS;
  // This set belongs to the builder, not to the source, so a tick outlives the picker that it was
  // made in.
  const unlocked = moddedBuilder.miSlotAllManufacturersUnlock;
  // The NUL between the two names keeps pairs apart that would read the same when joined: "a" with
  // "bc" and "ab" with "c".
  const unlockKey = `${rootKey}\0${slot}`;
  const box = make('input', { type: 'checkbox', class: 'mi-slot-all-manufacturers' });
  box.addEventListener('change', () => (box.checked ? unlocked.add(unlockKey) : unlocked.delete(unlockKey)));
  return {
    controls: [
      make('p', { class: 'mi-slot-picker-hint', text: texts.hint }),
      make(
        'label',
        { class: 'mi-slot-all-mfr-wrap', title: texts.tip },
        box,
        make('span', { text: texts.box }),
      ),
    ],
    search: searchField('mi-slot-search', 'Filter by name, key, or root…', 'Filter parts'),
    listName: slot === COMPOSITION ? 'Inventory composition' : slot,
    advice: 'narrow search',
    offer(model) {
      // The set decides, not the box: a new source for the same root and slot starts with the tick
      // that an earlier one left.
      box.checked = unlocked.has(unlockKey);
      const own = partsOfSlot(model, slot);
      // With no own parts the offer falls back to all roots without ticking the box, so the
      // fallback ends as soon as the slot has parts of its own.
      const isOfAllRoots = box.checked || !own.length;
      // The item's own parts still have to pass through browsable, while the catalogue's lists are
      // taken as they are. A slot that the catalogue doesn't know gives an empty list.
      const candidates = isOfAllRoots
        ? (getMiGlobalPartCatalog(model.data, model.isSimple).byType.get(slot) ?? [])
        : browsable(model.data, own);
      return { candidates, isOfAllRoots, cap: capOf(slot) };
    },
  };
}

/** Every part of every root, or those of one type. */
export function crossSource(): Source {
  const select = make('select', { class: 'mi-cross-type-select', 'aria-label': 'Filter by part type' });
  return {
    controls: [select],
    search: searchField(
      'mi-cross-search mi-slot-search',
      'Filter by name, key, item root, or token…',
      'Search cross-manufacturer catalog',
    ),
    listName: 'Cross-manufacturer parts catalog',
    advice: 'narrow part type or search',
    offer({ data, isSimple }) {
      const { parts, byType, types } = getMiGlobalPartCatalog(data, isSimple);
      const all = types.length
        ? `All part types (${types.length})`
        : 'No parts in catalog — load Ravor JSON files';
      // The choices are filled anew on each offer because they depend on the data and on the view.
      // The value that comes back picks the list below; one without an entry in byType falls back
      // to all parts.
      const type = fillSelect(select, [
        { value: '', label: all, ui: true },
        ...types.map((value) => ({ value, label: `${value} (${byType.get(value)?.length})`, data: true })),
      ]);
      return { candidates: byType.get(type) ?? parts, isOfAllRoots: true, cap: capOf(type) };
    },
  };
}
