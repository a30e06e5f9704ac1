// @vitest-environment happy-dom

import { beforeEach, expect, it } from 'vitest';
import { showDesktopPage } from '../../../../../tests/desktop_page';
import { applyRyxSubmitCardFields, readValues, writeCodes, writeValues } from './submission_fields';

const CARD = { display_name: 'Boom', manufacturer: 'Jakobs', item_type: 'Pistol', red_text: ['Bang.'] };

beforeEach(showDesktopPage);

// A card for another code clears what the form filled in but keeps typed values. A typed type also
// keeps the filled-in manufacturer it depends on. With the same code, nothing is cleared.
it.each([
  { code: '@Uother', typed: {}, left: { name: '', category: '', type: '', notes: '' } },
  { code: '@Uother', typed: { name: 'Mine' }, left: { name: 'Mine', notes: '' } },
  { code: '@Uother', typed: { type: 'Shotgun' }, left: { category: 'Jakobs', type: 'Shotgun' } },
  { code: '@Ufirst', typed: {}, left: { name: 'Boom', type: 'Pistol' } },
])('leaves $left when the card of $code tells nothing', ({ code, typed, left }) => {
  // The code must be in place before the card is applied, because that step remembers whose card
  // filled the fields.
  writeValues({ base85: '@Ufirst' });
  applyRyxSubmitCardFields(CARD, true);
  writeValues(typed);
  writeCodes({ base85: code, deserialized: '' });
  applyRyxSubmitCardFields({}, false);
  expect(readValues()).toMatchObject(left);
});
