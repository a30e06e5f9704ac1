/** Items that stand in a save outside the slots and lists that have cards. They can be looked at, not changed. */
import { NO_INVENTORY, type SaveInventoryItem } from './outline';

export interface OtherItem {
  /** The heading under which it is listed. */
  readonly location: string;
  readonly serial: string;
}

/** What the keys above an item say of its place; the first that fits counts. */
const LOCATIONS = [
  ['Backpack', /backpack/i],
  ['Equipped', /equipped/i],
  ['Lost Loot', /lost[_ ]?loot/i],
  ['Bank', /bank|stash|storage/i],
  ['Vault', /vault/i],
] as const;

const COMMENT_KEY_OR_SERIAL = /(?:^| )#.*|^([ -]*)([^\s#:@-][^:@\n]*):(?=\s)|(@Ug[^\s'",]{3,})/gm;

/** The items of a text, in its order, without those that are shown already. */
export function findOtherItems(text: string, shown: readonly SaveInventoryItem[]): OtherItem[] {
  // Most of a save follows its last item.
  const end = text.indexOf('\n', text.lastIndexOf('@Ug'));
  const found: OtherItem[] = [];
  const above: { column: number; key: string }[] = [];
  let next = 0;
  for (const match of (end < 0 ? text : text.slice(0, end)).matchAll(COMMENT_KEY_OR_SERIAL)) {
    const [, indent = '', key, serial] = match;
    while (key && (above.at(-1)?.column ?? -1) >= indent.length) above.pop();
    if (key) above.push({ column: indent.length, key });
    if (!serial) continue;
    while (shown[next] && shown[next]!.block.end <= match.index) next++;
    if (shown[next] && shown[next]!.block.start <= match.index) continue;
    const path = above.map((each) => each.key).join('/');
    if (NO_INVENTORY.test(path)) continue;
    found.push({ location: LOCATIONS.find(([, words]) => words.test(path))?.[0] ?? 'Unknown', serial });
  }
  return found;
}
