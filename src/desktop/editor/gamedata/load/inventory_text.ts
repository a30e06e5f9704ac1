import { NO_INVENTORY_LIST } from '../merge/tables';
import { JsonSkimmer } from './json_skimmer';

/** Large enough to be few, small enough that the page parses one in a few milliseconds. */
const LENGTH = 300_000;

/**
 * Cuts the text of a raw inventory file into lists of whole entries, in file order, without parsing it.
 * Files that begin with anything else give nothing. Throws when the file ends too early, or holds no lists.
 */
export function* inventoryTexts(bytes: Uint8Array): Generator<string> {
  const file = new JsonSkimmer(bytes);
  const decoder = new TextDecoder();
  const text = (start: number, end: number) => `[${decoder.decode(bytes.subarray(start, end))}]`;
  for (const table of file.members()) {
    if (table !== 'inv') return;
    for (const member of file.members()) {
      if (member !== 'records') continue;
      for (const _ of file.elements()) {
        for (const name of file.members()) {
          if (name !== 'entries') continue;
          if (!file.atList()) throw new Error(NO_INVENTORY_LIST);
          let start = -1;
          let end = -1;
          for (const entry of file.elements()) {
            file.skip();
            if (start < 0) start = entry;
            end = file.at;
            if (end - start < LENGTH) continue;
            yield text(start, end);
            start = -1;
          }
          if (start >= 0) yield text(start, end);
        }
      }
    }
  }
}
