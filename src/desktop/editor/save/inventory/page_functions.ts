/** Operations on the save's items that no control of the page starts. Hosts and the console call them by name. */
import { copyToClipboard } from '../../../../shared/dom/clipboard';
import { byId } from '../../../../shared/dom/elements';
import { publish } from '../../../../shared/publish';
import { pretty } from '../../../../shared/text';
import { gameData } from '../../gamedata/game_data';
import { classicCatalogue } from '../../host_catalogue/catalogue';
import { deserializeSerialHelper } from '../../serial/service';
import { toggleSection } from '../../shell/panels';
import { showSaveStatus } from '../../shell/status_line';
import { saveEditorState } from '../file/save_state';
import { isSaveSerial, setOwnSerial, setOwnStateFlags } from '../text/item_edits';
import { itemOfControl } from './cards/item_card';
import { debugPartLookup, getOrderedPartTypeKeys, searchItemsForRarity } from './catalogue/export_lookup';
import { getItemInfoFromDecoded } from './catalogue/item_info';
import { getFirstBarrelPartDisplay } from './catalogue/unique_part';
import { cancelFullDecode, scheduleFullDecode } from './decoding';
import { openSaveInventoryInVuzedValidator } from './handoff/card_hand_offs';
import { lineOf } from './items/item_lines';
import { saveInventory } from './save_inventory';

export function publishInventoryFunctions(): void {
  publish({
    addNewBackpackSlot,
    copyDecodedItems,
    syncDuplicateItems,
    updateLostLootStateFlags,
    searchItemsForRarity,
    _scheduleSaveEditorPostDecryptDecode: scheduleFullDecode,
    _cancelSaveEditorPostDecryptDecode: cancelFullDecode,
    debugPartLookup: (fullId?: string) => debugPartLookup(classicCatalogue, fullId),
    getOrderedPartTypeKeys: (typeId: number) => getOrderedPartTypeKeys(classicCatalogue, typeId),
    getItemInfoFromDecoded: (line: string) => getItemInfoFromDecoded(classicCatalogue, line),
    getFirstBarrelPartDisplay: (line: string) => ({
      name: getFirstBarrelPartDisplay(gameData(), classicCatalogue, line),
    }),
    openSaveInventoryInVuzedValidator(control: Element) {
      const ref = itemOfControl(control);
      return ref && openSaveInventoryInVuzedValidator(ref);
    },
  });
}

/** A slot exists only with its serial, so a new one begins in the box that takes that. */
function addNewBackpackSlot(): void {
  if (byId('backpack-items-content').hidden) toggleSection('backpack-items-content');
  byId('add-to-backpack-serial-input').focus();
}

async function copyDecodedItems(): Promise<void> {
  const items = saveInventory.items().map(({ serial, location, slot, state_flags, flags, in_machine }) => {
    return { serial, deserialized: lineOf(serial) ?? '', location, slot, state_flags, flags, in_machine };
  });
  const isCopied = await copyToClipboard(pretty(items));
  const message = isCopied
    ? '✅ Decoded items JSON copied to clipboard!'
    : '❌ The clipboard refused the text.';
  showSaveStatus('save-decrypt-status', message, isCopied);
}

/** Carries a serial from the backpack to the equipped items, or back, to those that decode to the same line. */
async function syncDuplicateItems(serial: string, source: string): Promise<void> {
  const target = { equipped: 'backpack', backpack: 'equipped' }[source];
  const { opened } = saveEditorState;
  if (!target || !opened || !isSaveSerial(serial)) return;
  const reply = await saveInventory.buffer.whileBusy('Decoding item serials', () =>
    deserializeSerialHelper(serial),
  );
  if (!reply.ok) return console.warn('Error syncing duplicate items:', reply.message);
  if (saveEditorState.opened !== opened) return;
  saveInventory.editEach((outline, item) =>
    item.location === target && lineOf(item.serial) === reply.deserialized.trim()
      ? setOwnSerial(outline, item, serial)
      : [],
  );
}

/** Marks the first lost item with this serial. It is the open save that changes, whatever text is given. */
function updateLostLootStateFlags(_text: string, serial: string, stateFlags: string): void {
  const item = saveInventory.items().find((each) => each.location === 'lost_loot' && each.serial === serial);
  if (item && /^\d*$/.test(stateFlags))
    saveInventory.edit((outline) => setOwnStateFlags(outline, item, stateFlags));
}
