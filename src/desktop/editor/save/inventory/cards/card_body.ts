/** What "Details" opens on a card: the item's codes and its flags, all of which can be changed. */
import { make } from '../../../../../shared/dom/elements';
import { setText } from '../../../../../shared/dom/status_text';
import { gameData } from '../../../gamedata/game_data';
import { classicCatalogue } from '../../../host_catalogue/catalogue';
import { deserializeSerialsBulk } from '../../../serial/service';
import type { HeldItem } from '../../text/inventory';
import { isSaveSerial, setInMachine, setStateFlags } from '../../text/item_edits';
import type { ItemLocation } from '../../text/outline';
import { getFirstBarrelPartDisplay } from '../catalogue/unique_part';
import type { Written } from '../handoff/builder_items';
import { rememberLine } from '../items/item_lines';
import type { SaveItemValidationRow } from '../items/validation_rows';
import { showStateFlags } from './card_pieces';
import { createCodeField } from './code_field';
import { changeItem, changeLine, changeSerial, clearEquippedSlot, type ItemRef } from './item_changes';

/** A part of a card, and how it shows the item as it stands. */
export interface CardPart {
  readonly element: HTMLElement;
  show(item: HeldItem, row: SaveItemValidationRow): void;
}

const FIELD_CLASSES: Record<ItemLocation, string> = {
  backpack: 'backpack-slot',
  bank: 'backpack-slot',
  equipped: 'equipped-slot',
  lost_loot: 'lost-loot-slot',
};

export function createCardBody(ref: ItemRef, location: ItemLocation): CardPart {
  const prefix = FIELD_CLASSES[location];
  const serial = createCodeField({
    label: 'Serial',
    class: `${prefix}-serial`,
    placeholder: 'Enter Base85 serial...',
    kind: 'serial',
    write(text, isFinal, isWanted) {
      if (text || location !== 'equipped' || !isFinal) return writeSerial(ref, text, isFinal, isWanted);
      clearEquippedSlot(ref);
      return '';
    },
  });
  const decoded = createCodeField({
    label: 'Deserialized',
    class: `${prefix}-decoded`,
    placeholder: 'Enter decoded serial (auto-reserializes)...',
    kind: 'decoded',
    async write(line, _isFinal, isWanted) {
      if (!line.includes('|')) return 'This is no item-code line: one begins like 259, 0, 1, 50|';
      return refusalOf(await changeLine(ref, line, { isWanted }));
    },
  });
  const flags = location === 'lost_loot' ? inMachineRow(ref) : stateFlagsRow(ref, prefix);
  const partName = make('span', { class: 'unique-part', 'data-i18n-skip': true });
  const uniquePart = make('p', { class: 'muted' }, make('span', { text: 'Unique part:' }), ' ', partName);
  return {
    element: make('div', { class: 'backpack-slot-body' }, serial.row, decoded.row, flags.element, uniquePart),
    show(item, row) {
      serial.show(item.serial);
      decoded.show(row.line);
      flags.show(item, row);
      const part = getFirstBarrelPartDisplay(gameData(), classicCatalogue, row.line) || '—';
      partName.replaceChildren(...withBracketsMarked(part));
    },
  };
}

/** A part's code or second name follows in brackets, and stands out. */
const withBracketsMarked = (part: string) =>
  part
    .split(/(?<=\s)(\([^)]+\))/)
    .map((piece, index) => (index % 2 ? make('strong', { class: 'unique-part-name', text: piece }) : piece));

/** Half a serial looks like a whole one, so during typing only one that the service reads is written. */
async function writeSerial(
  ref: ItemRef,
  serial: string,
  isFinal: boolean,
  isWanted: () => boolean,
): Promise<string> {
  if (isFinal || !isSaveSerial(serial)) return refusalOf(changeSerial(ref, serial));
  return ref.inventory.buffer.whileBusy('Decoding item serials', async () => {
    const line = (await deserializeSerialsBulk([serial])).results[serial]?.deserialized;
    if (!line || !isWanted())
      return 'This serial could not be decoded. Press Enter to write it all the same.';
    rememberLine(serial, line);
    return refusalOf(changeSerial(ref, serial));
  });
}

const refusalOf = (written: Written) => (written.ok ? '' : written.message);

function stateFlagsRow(ref: ItemRef, prefix: string): CardPart {
  const select = make('select', { class: `${prefix}-state-flags` });
  select.addEventListener('change', () =>
    changeItem(ref, (outline, item) => setStateFlags(outline, item, select.value)),
  );
  const caption = make('span', { class: 'backpack-slot-field-label', text: 'State Flags' });
  return {
    element: make('div', { class: 'backpack-slot-row' }, make('label', {}, caption, select)),
    show: ({ state_flags }) => showStateFlags(select, state_flags ?? ''),
  };
}

function inMachineRow(ref: ItemRef): CardPart {
  const box = make('input', { type: 'checkbox', class: 'lost-loot-in-machine' });
  box.addEventListener('change', () =>
    changeItem(ref, (outline, item) => setInMachine(outline, item, box.checked)),
  );
  const status = make('span', { class: 'lost-loot-in-machine-status muted' });
  return {
    element: make(
      'div',
      { class: 'actions' },
      make('label', { class: 'actions' }, box, make('span', { text: 'In Machine' })),
      status,
    ),
    show({ in_machine }) {
      box.checked = in_machine;
      setText(status, in_machine ? 'Yes (in machine)' : 'No (not in machine)');
    },
  };
}
