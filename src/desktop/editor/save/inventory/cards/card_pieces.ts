/** What a card says of its item, and the list of marks, which the adders and the mass edits have too. */
import { make } from '../../../../../shared/dom/elements';
import { oneLine, shorten } from '../../../../../shared/text';
import { getRarityStyle } from '../../../serial/rarity';
import { isMarkedAsWorn, type SaveInventoryItem } from '../../text/outline';
import { stateFlagChoices, stateFlagLabel } from '../../text/state_flags';
import { getEquippedSlotShortLabel, placePieces } from '../items/slot_labels';
import type { SaveItemValidationRow } from '../items/validation_rows';

const SUMMARY_LENGTH = 140;

const STATUS_KINDS: Record<SaveItemValidationRow['statusLabel'], string> = {
  Valid: 'valid',
  'Reorder to make vuzed': 'warn',
  Invalid: 'invalid',
  'No decode': 'invalid',
  'No item code': 'neutral',
  'Not checked': 'neutral',
  'Validator N/A': 'neutral',
  'Decoding…': 'neutral',
};

/** Which colour a verdict has. */
export const getSaveEditorValidationStatusKind = ({ statusLabel }: SaveItemValidationRow) =>
  STATUS_KINDS[statusLabel];

/** The equipped slot in which a backpack item is worn, if it is marked so. */
export function wornIn(item: SaveInventoryItem): string {
  return item.location === 'backpack' && item.copy && isMarkedAsWorn(item) ? item.copy.key : '';
}

/** What an item is called; empty while nothing is known of it. */
export const nameOf = ({ npName, title, typeLine }: SaveItemValidationRow) => npName || title || typeLine;

const dataSpan = (className: string, text: string) =>
  make('span', { class: className, text, title: text, 'data-i18n-skip': true });

/** Where an item lies and what it is called. */
export function headingPieces(item: SaveInventoryItem, row: SaveItemValidationRow): HTMLElement[] {
  const worn = wornIn(item);
  const name = nameOf(row);
  const mark = item.location !== 'lost_loot' && item.state_flags;
  return [
    make('span', { class: 'save-inv-place' }, ...placePieces(item).flatMap((piece) => [piece, ' '])),
    name && dataSpan('save-inv-header-unique-chip', name),
    worn &&
      make(
        'span',
        { class: 'backpack-slot-meta-chip backpack-slot-meta-equipped' },
        make('span', { text: 'Equipped' }),
        ' ',
        make('span', { text: getEquippedSlotShortLabel(worn) }),
      ),
    mark && make('span', { class: 'backpack-slot-meta-chip', text: stateFlagLabel(mark) }),
  ].filter((piece) => piece instanceof HTMLElement);
}

/** Level, manufacturer and type, and rarity, as far as the heading has not said them. */
export function summaryPieces(row: SaveItemValidationRow): (Node | string)[] {
  const { level, typeLine, title, rarity } = row;
  const rarityName =
    rarity && make('strong', { class: 'save-inv-sum-rarity', text: rarity, 'data-i18n-ui': true });
  if (rarityName) rarityName.style.color = getRarityStyle(rarity).textColor ?? '';
  const name = nameOf(row);
  return [
    level && make('span', { class: 'save-inv-sum-lvl', text: `Lv ${level}`, 'data-i18n-ui': true }),
    typeLine && typeLine !== name && dataSpan('save-inv-sum-type', typeLine),
    title && !`${name} ${typeLine}`.includes(title) && dataSpan('save-inv-sum-friendly', title),
    rarityName,
  ]
    .filter((piece) => piece instanceof HTMLElement)
    .flatMap((piece, at) => (at > 0 ? [' · ', piece] : [piece]));
}

/** An item-code line as far as a closed card shows it. */
export const compactSummary = (line: string) => shorten(oneLine(line), SUMMARY_LENGTH);

/** Fills a list with the marks that an item can have and chooses this one. */
export function showStateFlags(select: HTMLSelectElement, current: string): void {
  const choices = stateFlagChoices(current);
  if (select.length !== choices.length || select.value !== current) {
    select.replaceChildren(
      ...choices.map(({ value, label, color }) =>
        make('option', { value, text: label, style: color && `color: ${color}`, 'data-i18n-ui': true }),
      ),
    );
  }
  select.value = current;
}
