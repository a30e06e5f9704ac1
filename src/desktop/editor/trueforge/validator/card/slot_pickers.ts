/** The lists from which a player adds a part that an item lacks, or may still take. */
import { datum, make, type Piece } from '../../../../../shared/dom/elements';
import { byText } from '../../../../../shared/text';
import type { DepEntry } from '../../../gamedata/record';
import type { SlotToFill } from '../inspection';
import { GREEN, ORANGE } from '../outcome';
import { MODDING_WARNING } from '../part_origins';
import type { SerialValidationDetails } from '../result';
import { button, callout, marked } from './pieces';

type AddPart = (entry: DepEntry) => unknown;

/**
 * Texts and colour of the two sections. The keys also become part of the data attributes on the
 * rows and selects, so renaming one changes what a selector on the page has to look for.
 */
const POOLS = {
  missing: {
    color: GREEN,
    title: 'Fix missing slots',
    help: 'Pick a qualifying part and apply: selections sync to the Trueforge and the human-readable serial is regenerated.',
    empty: 'No parts qualify under the current tag pool for this slot.',
  },
  extra: {
    color: 'var(--accent)',
    title: 'Extra options',
    help: "Add optional parts up to each slot's maximum. Only parts compatible with the current tag pool are listed; parts already in the serial for that slot are hidden.",
    empty: 'No additional qualifying parts for this slot.',
  },
};

const SUPPRESSED =
  'Fix missing slots and Extra options are disabled while this serial has structural problems (duplicate parts, wrong-root parts, unknown parts, or exceeding a slot maximum). Correct those before using slot repair.';

/** The sections for the slots that lack parts and for those with room, or why there are none. */
export function slotPickers(details: SerialValidationDetails, add: AddPart): Piece[] {
  // Both sections give way to a single explanation while repair is suppressed. It is shown only
  // for a modded item; otherwise the list holds just false and no callout is made.
  if (details.suppressSlotRepairPickers) return [details.isModded && callout(ORANGE, null, SUPPRESSED)];
  return [
    section(
      'missing',
      details.missingRequiredSlots,
      add,
      (slot) => ` — need ${slot.required}, have ${slot.current}`,
    ),
    section(
      'extra',
      details.extraOptionalSlots,
      add,
      (slot) => ` — ${slot.current} / ${slot.max} (can add more)`,
    ),
  ];
}

/**
 * Generic over the kind of slot, so that countsOf may read fields that only its own pool has:
 * required for missing slots, max for optional ones.
 */
function section<Slot extends SlotToFill>(
  pool: keyof typeof POOLS,
  slots: readonly Slot[],
  add: AddPart,
  countsOf: (slot: Slot) => string,
): Piece {
  const { color, title, help, empty } = POOLS[pool];
  // A slot without candidates keeps its row and shows the pool's empty text in place of a select,
  // so the user still learns that it lacks a part or has room.
  const rows = slots.map((slot, place) =>
    make(
      'div',
      { class: 'slot-picker', [`data-${pool}-slot-row`]: place },
      make(
        'p',
        {},
        make('b', {}, datum(slot.slotName)),
        slot.compatibility && marked(ORANGE, ' (compatibility)'),
        countsOf(slot),
      ),
      ...(slot.candidates.length ? picker(pool, slot, add) : [make('p', { class: 'muted', text: empty })]),
      slot.makesModded && make('p', {}, marked(ORANGE, MODDING_WARNING)),
    ),
  );
  // With no slots at all the title and help text are left out too.
  return (
    rows.length > 0 &&
    callout(
      color,
      title,
      make('p', { class: 'muted', text: help }),
      make('div', { class: 'slot-pickers' }, ...rows),
    )
  );
}

function picker(pool: string, { slotName, candidates }: SlotToFill, add: AddPart): HTMLElement[] {
  // Sorted into a copy, which leaves the candidates of the result in their order. The options are
  // made from this same copy, and the button relies on that.
  const sorted = candidates.toSorted((a, b) => byText(a.label, b.label));
  const select = make(
    'select',
    { [`data-${pool}-slot-select`]: true, 'aria-label': slotName, 'data-i18n-skip': true },
    ...sorted.map(({ partKey, label }) => make('option', { value: partKey, text: label })),
  );
  // The selection is read at the press and used as an index into the sorted copy, so the third
  // option gives `sorted[2]`. Going by place and not by value keeps two candidates with the same
  // key apart. The caller makes a picker only when there are candidates, so the select has an
  // option chosen from the start.
  return [select, button('Apply & update serial', () => add(sorted[select.selectedIndex]!.entry))];
}
