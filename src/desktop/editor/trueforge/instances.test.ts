// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { getActiveTrueforgeBase85 } from './instances';

test.each([
  ['the visible builder', 'trueforge-tab', '@Ugame', '@Umodded', '@Ugame'],
  ['the other one while it works', 'item-editor-tab', ' @Ugame ', 'Serializing...', '@Ugame'],
  ['the other one when it failed', 'trueforge-tab', 'Error: 503', '@Umodded', '@Umodded'],
  ['the Modded builder behind another tab', 'save-tab', '@Ugame', '@Umodded', '@Umodded'],
  ['neither', 'trueforge-tab', '', 'Error: 503', ''],
])('the item code comes from %s', (_, tab, game, modded, code) => {
  document.body.innerHTML =
    '<div id="trueforge-tab"><textarea id="finalOutputBase85"></textarea></div>' +
    '<div id="item-editor-tab"><textarea id="mi_finalOutputBase85"></textarea></div><div id="save-tab"></div>';
  document.getElementById(tab)?.classList.add('active');
  for (const [id, output] of [
    ['finalOutputBase85', game],
    ['mi_finalOutputBase85', modded],
  ] as const)
    (document.getElementById(id) as HTMLTextAreaElement).value = output;
  expect(getActiveTrueforgeBase85()).toBe(code);
});
