/** The row that shows one part line. */
import { datum, make } from '../../../../../shared/dom/elements';
import { NUMBER_FIELD } from '../../../../../shared/dom/number_fields';
import type { GameDataRecord, RootDefinition } from '../../../gamedata/record';
import { skillIcon } from '../../cards/passive_head';
import { richText } from '../../stats/rich_text';
import { statTextLines } from '../../stats/stat_view';
import { getUiStatDescriptionAndRedtext } from '../../stats/ui_stats';
import { formatDeserializedPartToken, resolvePartEntryForSerialOutput } from '../../text/part_tokens';
import { type Candidate, candidateOf } from '../catalogue/candidate';
import { supplementalPart } from '../catalogue/supplemental';
import { MAX_QUANTITY, type MiPartLine } from '../part_lines';
import { parseMiMissingPartRef, plainKeyOf } from '../part_refs';

/** A field for how often a part is taken. */
export const quantityField = (className: string, title: string) =>
  make('input', { ...NUMBER_FIELD, class: className, min: 1, max: MAX_QUANTITY, value: 1, title });

/**
 * The kind ends up in the class name, and the slot card tells the buttons apart by it: "move-up"
 * becomes mi-picked-line-move-up, which its click handler matches. Rename both together. No
 * listener is bound here.
 */
const button = (kind: string, text: string, name: string, title?: string) =>
  make('button', { type: 'button', class: `mi-picked-line-${kind}`, text, title, 'aria-label': name });

/**
 * The slot card finds the quantity with the row's first input element, so no other input may come
 * before it. The field starts at 1 until the card writes the line's quantity.
 */
function controls(): HTMLElement {
  const quantity = quantityField('mi-compact-line-qty mi-picked-line-qty', 'Quantity');
  quantity.setAttribute('aria-label', 'Quantity');
  return make(
    'div',
    { class: 'mi-slot-picked-line-top' },
    // The two buttons beside it do the same without a pointer.
    make('span', {
      class: 'mi-picked-line-drag-handle',
      text: '⋮⋮',
      title: 'Drag to reorder (same item)',
      'aria-hidden': 'true',
    }),
    button('move-up', '↑', 'Move this row up', 'Move up'),
    button('move-down', '↓', 'Move this row down', 'Move down'),
    quantity,
    button('remove', '×', 'Remove row'),
  );
}

/**
 * Pieces may be undefined, as for a part without an icon.
 */
const labelRow = (...pieces: (Node | string | undefined)[]) =>
  make('div', { class: 'mi-slot-picked-line-labelrow' }, ...pieces);

/**
 * The key follows the name only where the two differ, so a part that is named by its key doesn't
 * show it twice. The tooltip has the root, the key and the token in any case.
 */
function partLabel({ entry, name, note, rarity, iconUrl }: Candidate, token: string): HTMLElement {
  const label = make(
    'div',
    {
      class: `mi-cross-line-label${rarity === 'pearlescent' ? ' mi-rarity-pearlescent' : ''}`,
      title: `${entry.rootKey} · ${entry.key} → ${token}`,
      'data-i18n-skip': true,
    },
    make('b', { text: name }),
    name !== entry.key && datum(` — ${entry.key}`, 'mi-cand-cross-meta'),
    ' ',
    datum(token, 'mi-cand-token'),
  );
  const debug = note && make('div', { class: 'mi-picked-line-debug-desc', title: note }, datum(note));
  return labelRow(iconUrl && skillIcon(iconUrl), make('div', {}, label, debug));
}

/**
 * Gives false when there is neither a description nor a stat line, so that no empty body is drawn.
 * The caller turns that into an empty string, since append would write the word "false" into the
 * row.
 */
function details(data: GameDataRecord, { entry, description }: Candidate): HTMLElement | false {
  const stats = statTextLines(getUiStatDescriptionAndRedtext(entry, data));
  const blocks = [
    description &&
      make('div', { class: 'mi-picked-passive-formattext', 'data-i18n-skip': true }, richText(description)),
    stats.length > 0 && make('div', { class: 'mi-picked-line-uistat' }, ...stats),
  ];
  return blocks.some(Boolean) && make('div', { class: 'mi-slot-picked-line-body' }, ...blocks);
}

/** Makes the row for a line; the card sets its quantity. */
export function pickedLine(
  data: GameDataRecord,
  root: RootDefinition,
  { partKey, token: written }: MiPartLine,
): HTMLElement {
  // A line's partKey is either a reference to a missing part, which carries the raw token, or the
  // key of a regular part. This is undefined for the second kind.
  const unknown = parseMiMissingPartRef(partKey)?.rawToken;
  const supplemental = unknown ? supplementalPart(data, unknown) : undefined;
  // A missing reference is looked up among the supplemental parts and nowhere else; any other key
  // is resolved against the item's root. Either way, null or no entry leads to the "Not in
  // dataset" row.
  const entry = unknown
    ? (supplemental?.entry ?? null)
    : resolvePartEntryForSerialOutput(data, root, partKey);
  // lineRef keeps the line's own key even when nothing was found, while sourceRoot and partKey are
  // then empty.
  const row = make('div', {
    class: `mi-slot-picked-line mi-gl-pick ${entry ? 'mi-cross-line' : 'mi-missing-part-line'}`,
    role: 'group',
    data: { lineRef: partKey, sourceRoot: entry?.rootKey ?? '', partKey: entry?.key ?? '' },
  });
  if (entry) {
    // A supplemental part is already a candidate and is shown as such; a regular entry is turned
    // into one first.
    const part = supplemental ?? candidateOf(data, entry);
    row.setAttribute('aria-label', part.name);
    // A token that the line brought along wins over the one worked out from the entry, so the row
    // shows what was written.
    row.append(
      partLabel(part, written ?? formatDeserializedPartToken(data, root, entry)),
      controls(),
      details(data, part) || '',
    );
  } else {
    // A regular key that no longer resolves has no raw token, so its plain key stands in.
    const token = unknown ?? plainKeyOf(partKey);
    const label = make(
      'div',
      { title: `Not in dataset — ${token}` },
      'Not in dataset:',
      ' ',
      datum(token, 'mi-cand-token'),
    );
    row.setAttribute('aria-label', token);
    // An unresolved row gets the same controls, so it can still be moved, counted or removed.
    row.append(labelRow(label), controls());
  }
  return row;
}
