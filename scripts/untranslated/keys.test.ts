// biome-ignore-all lint/suspicious/noTemplateCurlyInString: the cases are code
import { expect, it } from 'vitest';
import { keysOf } from './keys';
import { literalsOf } from './literals';

it.each([
  ['say(`Sent ${name} to ${on ? "all" : "one"}.`)', ['Sent {0} to all.', 'Sent {0} to one.']],
  ['say("Delete it?\\n\\n" + "This is final.")', ['Delete it?', 'This is final.']],
  ['say(`${rows.length} maps shown`)', ['{0} maps shown']],
  ['say(`${name} was not found`)', ['{0} was not found']],
  ['say(`${name} mod`)', []],
  ['say(`Selected: ${name || "none"}`)', ['Selected: {0}', 'Selected: none']],
  ['say("Enter a part like {247:76}.", "{ name: 1 }")', ['Enter a part like {247:76}.']],
  ['const who = "all players"; run(["status loop", "wide-card panel-fold"])', ['all players']],
  ['say(`${reason} Try it again.`)', ['Try it again.']],
  ['make("p", { class: "Big card", text: "not yet" })', ['not yet']],
  ['const key = await ask({ message: "Which one?", key: "Big Gun" })', ['Which one?']],
  ['if (kind === "Legendary") console.warn("It failed.")', []],
  ['const sign = old ? "a pick" : "no pick"; if (sign === "a pick") follow()', ['no pick']],
])('%s', (code, keys) => {
  expect(literalsOf('case.ts', code).flatMap(keysOf)).toEqual(keys);
});
