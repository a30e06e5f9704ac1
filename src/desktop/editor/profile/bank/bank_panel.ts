/*
 * Keeps the bank's item cards in step with the profile text and adds pasted serials to the bank.
 * Changes of the text, the game data or the classic catalogue lead to one refresh, which marks the
 * inventory as changed and queues a decode. Decodes run one after another through a shared
 * promise, and each gives up once its profile is no longer the open one. Adding a serial edits the
 * text through the same inventory and then reveals the new card.
 */
import { byId, fieldText } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { onGameData } from '../../gamedata/game_data';
import { onClassicCatalogue } from '../../host_catalogue/catalogue';
import { serialOfPasted } from '../../save/inventory/adding/encode_lines';
import { ItemList } from '../../save/inventory/cards/item_list';
import { decodeOnceServed } from '../../save/inventory/items/decode_again';
import { decodeItems } from '../../save/inventory/items/decode_items';
import { forgetFailures } from '../../save/inventory/items/item_lines';
import { wireBankTools } from '../../save/presets/mass_edit/bank_tools';
import { addSlots } from '../../save/text/item_edits';
import { SEEN } from '../../save/text/state_flags';
import { pastedItem } from '../../serial/pasted_items';
import { showNotification } from '../../shell/notifications';
import { showSaveStatus } from '../../shell/status_line';
import { onProfileChange, parsedProfile, profileChanges, profileState } from '../file/profile_buffer';
import { type ProfilePanel, readProfile } from '../profile_panels';
import { bankInventory } from './bank_inventory';

const STATUS = 'bank-items-status';
const FIELD = 'add-to-bank-serial-input';
const TYPING_PAUSE = 1000;
const SERVICE_DOWN =
  '❌ The serial service does not answer, so items could not be decoded. They stay in the bank as they are, and are ' +
  'decoded once it answers.';

/** Ends when the last decode that was asked for has ended. */
let decoding: Promise<unknown> = Promise.resolve();
let typingTimer = 0;

/** Shows the bank as the text has it, and decodes the items that are new. */
function refreshProfileBankItemsPanel(): void {
  // Keeps the profile that was open when the refresh was asked for. A decode that gets its turn
  // after another profile was opened sees a different object and stops; with no profile open, none
  // is wanted.
  const { opened } = profileState;
  const isWanted = () => opened !== null && profileState.opened === opened;
  bankInventory.changed();
  decoding = decoding
    .then(async () => {
      if (!isWanted()) return;
      const { isServiceDown } = await decodeItems(bankInventory, { isWanted });
      // Asks `isWanted` again because the profile can be replaced while the decode is awaited, and
      // the message would then stand beside the wrong bank.
      if (!isServiceDown || !isWanted()) return;
      showSaveStatus(STATUS, SERVICE_DOWN, false);
      decodeOnceServed(bankInventory, { isWanted, served: showDecoded });
    })
    .catch((error) => console.warn('[QELT] bank not decoded:', error));
}

function showDecoded(): void {
  showSaveStatus(STATUS, '', true);
  refreshProfileBankItemsPanel();
}

function followProfile(): void {
  onGameData(refreshProfileBankItemsPanel);
  onClassicCatalogue(refreshProfileBankItemsPanel);
  onProfileChange((event) => {
    // Any event makes a waiting refresh pointless: it is either postponed by more typing or done
    // at once below.
    clearTimeout(typingTimer);
    if (event === 'replaced') {
      // The former profile's decode may hang; this one's must not wait for it.
      decoding = Promise.resolve();
      forgetFailures();
      bankInventory.reset();
    }
    // Three keystrokes 300 ms apart give one refresh, 1000 ms after the last of them.
    if (event === 'typed') typingTimer = window.setTimeout(refreshProfileBankItemsPanel, TYPING_PAUSE);
    else refreshProfileBankItemsPanel();
  });
}

/** Always makes a new slot, also while a builder edits another. */
async function addSerialToBank(list: ItemList): Promise<void> {
  const refuse = (message: string) => showSaveStatus(STATUS, `❌ ${message}`, false);
  const text = fieldText(FIELD);
  if (!text) return refuse('Please enter a serial to add.');
  const item = pastedItem(text);
  if (item.includes('\n')) return refuse('Please enter one item on one line.');
  const { opened } = profileState;
  const reply = await serialOfPasted(item);
  if (!reply.ok) return refuse(reply.message);
  // The serial was awaited, so the profile may have been swapped or its text broken meanwhile.
  // Without this check the item could land in another profile's bank.
  if (profileState.opened !== opened || !readProfile().ok)
    return refuse('Invalid profile data. Please load a valid profile.sav file.');
  // Both no result and an empty list leave `added` undefined, which the next line reports as a
  // missing bank section.
  const [added] =
    bankInventory.edit((outline) =>
      addSlots(outline, 'bank', [{ serial: reply.serial, stateFlags: SEEN }]),
    ) ?? [];
  if (!added) return refuse('Bank section not found in YAML.');
  // Empties the field only if it still holds the text that was added, so a serial typed during the
  // wait is kept.
  if (fieldText(FIELD) === text) byId<HTMLTextAreaElement>(FIELD).value = '';
  const message = `✅ Added to bank slot ${added.slot}.`;
  showSaveStatus(STATUS, message, true);
  // The page scrolls away to the new card.
  showNotification(message, 'success', { replaceId: STATUS });
  await list.reveal(added);
}

/** The panel "Bank items". Its cards follow the text by themselves. */
export const bankPanel: ProfilePanel = {
  contentId: 'bank-items-content',
  overlayId: 'bankOverlay',
  wire() {
    const list = new ItemList(bankInventory, {
      location: 'bank',
      name: 'bank',
      containerId: 'bank-items-container',
      paging: { storageKey: 'bankItemsPerPage', sizes: [10, 20, 50, 100, 1000], allPagesUpTo: 7 },
    });
    onPress(byId('add-to-bank-btn'), () => profileChanges.run(() => addSerialToBank(list)));
    wireBankTools(bankInventory, parsedProfile);
    followProfile();
  },
};
