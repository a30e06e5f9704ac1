import { ITEM_MAX_LEVEL } from '../../serial/level';
import { isRecord, type YamlRecord } from '../../yaml/yaml_document';
import { namesOf, recordAt } from '../../yaml/yaml_paths';
import { failed, LOCAL, mentions, type ProfileData, type Result } from '../profile_data';
import { type Range, refusalOfNumber } from '../whole_numbers';

// What the black market sells. How a profile stores it is not known for sure: a row is changed only when every
// text of it is understood, and each keeps the form that it had.

/** A legendary item that the market can sell. */
interface MarketItem {
  /** `root.composition`. */
  readonly value: string;
  readonly itemtype: string;
  readonly compKey: string;
}

/** A row whose texts all name one item. */
interface UnderstoodRow<Item> {
  readonly item: Item;
  /** For each text of the row, how it would name another item. */
  readonly forms: ReadonlyMap<string, Form>;
  /** The key of its game stage, if exactly one can be that. */
  readonly stageKey: string | undefined;
}

type Form = (item: MarketItem) => string;

const SLOTS = 2;
const GAME_STAGES: Range = [1, ITEM_MAX_LEVEL];

const WHOLE_FORMS: readonly Form[] = [({ value }) => value, ({ value }) => `inv'${value}'`];
const FORMS: readonly Form[] = [...WHOLE_FORMS, ({ itemtype }) => itemtype, ({ compKey }) => compKey];

function* marketLists(record: YamlRecord): Generator<YamlRecord[]> {
  for (const [key, value] of Object.entries(record)) {
    if (isRecord(value)) yield* marketLists(value);
    else if (mentions(key, 'blackmarket') && Array.isArray(value) && value.length && value.every(isRecord))
      yield value;
  }
}

/** The market's slots; none unless exactly one list of the profile can be the market. */
export function profileDataGetBlackMarketItemsArray(profile: Readonly<ProfileData>): YamlRecord[] {
  const lists = [...marketLists(recordAt(profile, LOCAL) ?? {})];
  return lists.length === 1 ? lists[0]!.slice(0, SLOTS) : [];
}

/** What a row says; nothing for one that is not wholly understood. */
export function profileDataParseBlackMarketRow<Item extends MarketItem>(
  row: YamlRecord,
  items: readonly Item[],
): UnderstoodRow<Item> | undefined {
  // What lies deeper may belong to the item too.
  if (Object.values(row).some((value) => typeof value === 'object' && value !== null)) return undefined;
  const textKeys = namesOf(row).filter((key) => typeof row[key] === 'string');
  const formOf = (key: string, item: Item, forms: readonly Form[]) =>
    forms.find((form) => form(item).toLowerCase() === String(row[key]).toLowerCase());
  const item = items.find((each) => textKeys.some((key) => formOf(key, each, WHOLE_FORMS)));
  if (!item || !textKeys.every((key) => formOf(key, item, FORMS))) return undefined;
  const stages = namesOf(row).filter((key) => mentions(key, 'stage') && Number.isInteger(row[key]));
  return {
    item,
    forms: new Map(textKeys.map((key) => [key, formOf(key, item, FORMS)!])),
    stageKey: stages.length === 1 ? stages[0] : undefined,
  };
}

/** Gives a slot another item or game stage. */
export function profileDataApplyBlackMarketItems(
  profile: ProfileData,
  slot: number,
  items: readonly MarketItem[],
  { item, stage }: { item?: MarketItem; stage?: number },
): Result {
  const row = profileDataGetBlackMarketItemsArray(profile)[slot];
  const understood = row && profileDataParseBlackMarketRow(row, items);
  if (!understood) return failed('This slot is not understood, so nothing is written.');
  if (stage !== undefined) {
    const refusal = understood.stageKey
      ? refusalOfNumber(stage, GAME_STAGES)
      : 'This slot has no game stage.';
    if (refusal) return failed(refusal);
    row[understood.stageKey!] = stage;
  }
  if (item) for (const [key, form] of understood.forms) row[key] = form(item);
  return { ok: true };
}
