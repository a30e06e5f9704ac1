// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { decodeSerial, encodeSerial } from '../../../../../../simulator/services/serial_format';
import { byId } from '../../../../../shared/dom/elements';
import { nextFrame } from '../../../../../shared/time';
import { tryParse } from '../../../yaml/kept_parse';
import { applySplices } from '../../../yaml/splices';
import { setYamlTextareaValue } from '../../file/save_buffer';
import { Inventory } from '../../text/inventory';
import { wireBankTools } from './bank_tools';
import tools from './bank_tools.html?raw';

it("gives the bank's items the level of the open save, once there is one", async () => {
  // The tools come from the real markup, so the button's id is tested along with the code.
  document.body.innerHTML = `<div id="save-yaml-textarea"></div><p id="bank-items-status"></p>${tools}`;
  let text = `items:\n  bank:\n    slot_0:\n      serial: '${encodeSerial('9, 0, 1, 12| 2, 7|| {5}|')}'\n`;
  // A plain string stands in for the profile's file: reads return it, splices replace it, and busy
  // work runs at once without a lock.
  const bank = new Inventory({
    read: () => text,
    splice(splices) {
      text = applySplices(text, splices);
    },
    whileBusy: (_, work) => work(),
  });
  wireBankTools(bank, () => tryParse(text));
  const match = async () => {
    byId('profile-match-save-level-btn').click();
    await nextFrame();
    return byId('bank-items-status').textContent;
  };
  // The save's text is still empty here, so there is no experience list to read a level from.
  expect(await match()).toContain('❌ Load a character save');
  setYamlTextareaValue('state: {experience: [{type: Character, level: 44}]}');
  expect(await match()).toBe('✅ Set 1 bank item(s) to level 44 (from loaded save).');
  // Only the fourth number, the level, goes from 12 to 44; the rest of the item survives the round
  // trip.
  expect(decodeSerial(bank.items()[0]!.serial)).toBe('9, 0, 1, 44| 2, 7|| {5}|');
});
