import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { faultsInSettings } from './check_settings';

it.each([
  [readFileSync(`${import.meta.dirname}/../src/assets/settings.js`, 'utf8'), []],
  ['// None of our own.\n', []],
  [`window.VARNOKIT_ADDRESSES = { saves: location.origin + '/api.php' };`, []],
  [`window.VARNOKIT_ADDRESSES = { save: '/api.php', relay: '/relay' };`, ['There is no address "save".']],
  [`window.VARNOKIT_ADRESSES = { saves: '/api.php' };`, ['It sets no window.VARNOKIT_ADDRESSES.']],
  [`window.VARNOKIT_ADDRESSES = { saves: '/api.php' relay: '' };`, [expect.stringContaining('SyntaxError')]],
])('%s', (code, faults) => {
  expect(faultsInSettings(code)).toEqual(faults);
});
