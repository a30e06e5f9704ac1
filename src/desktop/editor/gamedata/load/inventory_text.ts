import { NO_INVENTORY_LIST } from '../merge/tables';
import { CLOSE_LIST, JsonSkimmer, OPEN_LIST } from './json_skimmer';

/** Large enough to be few, small enough that the page parses one in about a millisecond. */
const LENGTH = 30_000;

/**
 * Cuts the text of a raw inventory file into lists of whole entries, in file order, without parsing it.
 * Files that begin with anything else give nothing. Throws when the file ends too early, or holds no lists.
 */
export function* inventoryTexts(bytes: Uint8Array): Generator<string> {
  const file = new JsonSkimmer(bytes);
  const text = listMaker(bytes);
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

/** Makes the text of a list from a stretch of bytes. Brackets put around the finished text would have it copied anew. */
function listMaker(bytes: Uint8Array): (start: number, end: number) => string {
  const decoder = new TextDecoder();
  let list = new Uint8Array();
  return (start, end) => {
    const length = end - start + 2;
    if (list.length < length) list = new Uint8Array(2 * length);
    list[0] = OPEN_LIST;
    list.set(bytes.subarray(start, end), 1);
    list[length - 1] = CLOSE_LIST;
    return decoder.decode(list.subarray(0, length));
  };
}
