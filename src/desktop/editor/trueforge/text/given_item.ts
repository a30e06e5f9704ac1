import { ITEM_MAX_LEVEL } from '../../serial/level';
import { changedHead } from '../../serial/line_head';
import { partListStart } from '../../serial/line_segments';
import { holdsSeveralItems } from '../../serial/serial_calls';
import { type Skin, splitSkinTail, withSkin } from './skin_tail';

/** What a builder's fields say about its items, apart from their parts. */
export interface ItemFields {
  /** As typed, even outside the range that the game uses. */
  readonly level: string;
  readonly seed: string;
  readonly firmwareLock: boolean;
  readonly buyback: boolean;
  readonly skin: Skin;
}

/** What they say when the page opens. */
export const FIRST_FIELDS: ItemFields = {
  level: String(ITEM_MAX_LEVEL),
  seed: '1',
  firmwareLock: false,
  buyback: false,
  skin: null,
};

/** An item as it came into a builder. Whatever the user does not change there stays as it was written. */
export interface GivenItem {
  readonly line: string;
  /** The serial that stands for exactly this line, where it is known. */
  readonly serial?: string | null | undefined;
  /** What the builder's fields showed for it. */
  readonly fields: ItemFields;
  /** What was picked for it; missing while the builder holds the line only as a text. */
  readonly picks?: GivenPicks | undefined;
}

interface GivenPicks {
  readonly rootKey: string;
  /** The list of picks itself: any change of them makes another one. */
  readonly held: unknown;
  /** Its parts as the builder would write them. */
  readonly partList: string;
}

/** How an item-code line begins; notes and serials among several lines don't. */
const LINE = /^\s*(?:\d+|"[^"|]+")\s*,/;

/** The given text with those values that the fields now show otherwise, in the line of each of its items. */
export const changedText = (given: GivenItem, fields: ItemFields): string =>
  holdsSeveralItems(given.line)
    ? given.line
        .split('\n')
        .map((line) => (LINE.test(line) ? changedLine({ ...given, line }, fields) : line))
        .join('\n')
    : changedLine(given, fields);

/** The given line with those values that the fields now show otherwise, and with other parts if there are any. */
export function changedLine(
  { line, fields: before }: GivenItem,
  fields: ItemFields,
  partList?: string,
): string {
  const changeOf = <Name extends keyof ItemFields>(name: Name): ItemFields[Name] | undefined =>
    fields[name] === before[name] ? undefined : fields[name];
  const start = partListStart(line);
  const head = changedHead(line.slice(0, start), {
    level: changeOf('level'),
    seed: changeOf('seed'),
    firmwareLock: changeOf('firmwareLock'),
    buyback: changeOf('buyback'),
  });
  const parts = partList === undefined ? line.slice(start) : ` ${partList}|${splitSkinTail(line).tail}`;
  const skin = changeOf('skin');
  return skin === undefined ? head + parts : withSkin(head + parts, skin);
}
