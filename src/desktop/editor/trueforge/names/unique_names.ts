/**
 * A unique composition such as `comp_05_legendary_boom` stands for one named item. The game keeps that name on
 * the parts that the composition selects, so it is searched there, the surest place first.
 */
import { entriesOf, indexOf } from '../../gamedata/index';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type {
  DepEntry,
  DependencyTable,
  GameDataRecord,
  RootDefinition,
  TableItem,
} from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';
import { type Composition, compositionOn } from '../rules/composition';
import { type SlotRule, slotRulesOf } from '../rules/slot_rule';
import { lowerTags } from '../rules/tags';
import { aspectsOf, getDisplayNameForPartOrFallback, titleWords } from './part_names';

/** What the search reads of a composition. */
interface Unique {
  readonly data: GameDataRecord;
  readonly root: RootDefinition | null;
  readonly key: string;
  /** Its own tags, in lower case. */
  readonly tags: readonly string[];
  /** The parts that it selects, the slots that name an item best first. */
  readonly slots: readonly SlotRule[];
}

type Search = (unique: Unique) => string | null | undefined;

/** The first search that finds a name decides. */
const SEARCHES: readonly Search[] = [
  nameOfClassModBody,
  nameOfOwnPart,
  nameOfSelectedPart,
  nameOfPartSharing(/^leg_/),
  nameOfPartSharing(/^uni_(?!classmod_leg_)/),
  nameFromTag,
  nameFromKey,
];

const UNIQUE_KEY = /^comp_(?:05_legendary|06_pearl)/i;

const known = new WeakMap<GameDataRecord, Map<string, string>>();

/**
 * The name of the one item that a legendary or pearlescent composition stands for; null for plain ones.
 * Class mods of all classes share their compositions' keys, so the root counts.
 */
export function resolveInvCompDisplaySuffix(
  data: GameDataRecord,
  root: RootDefinition | null,
  composition: Composition,
): string | null {
  if (!UNIQUE_KEY.test(composition.key)) return null;
  const names = remembered(known, data, () => new Map<string, string>());
  const name = remembered(names, `${root?.key ?? ''}\n${composition.key}`, () => {
    const unique = uniqueOf(data, root, composition);
    for (const search of SEARCHES) {
      const found = search(unique);
      if (found) return found;
    }
    return '';
  });
  return name || null;
}

/** Compositions of some files lack their rules or tags; then the table's or another root's of the same key give them. */
function uniqueOf(data: GameDataRecord, root: RootDefinition | null, composition: Composition): Unique {
  const { key } = composition;
  const inTable = indexOf(data).tableComposition(key);
  const rules = slotRulesOf(composition) ?? slotRulesOf(inTable) ?? rulesOfAnyRoot(data, key) ?? [];
  const tagsOf = (list: 'basetags' | 'addtags') =>
    [composition, inTable].map((source) => tagsIn(source, list)).find((tags) => tags.length) ?? [];
  return {
    data,
    root,
    key: key.toLowerCase(),
    tags: [...tagsOf('basetags'), ...tagsOf('addtags')],
    slots: rules.filter(({ parts }) => parts.length).sort(bySlotRank),
  };
}

type TagList = 'basetags' | 'addtags' | 'dependencytags';

const tagsIn = (source: TableItem | undefined, list: TagList) =>
  lowerTags((source as Partial<DepEntry> | undefined)?.[list]);

function rulesOfAnyRoot(data: GameDataRecord, key: string) {
  for (const root of data.rootDefinitions) {
    const rules = slotRulesOf(compositionOn(root, key));
    if (rules) return rules;
  }
  return null;
}

const SLOTS = (
  'barrel class_mod_body primary_augment body energy_shield_body armor_shield_body shield_body ' +
  'grenade_gadget_body underbarrel magazine magazine_borg magazine_mal magazine_ted magazine_torgue magazine_cov ' +
  'magazine_hyp magazine_jak magazine_vla magazine_atl magazine_dad'
).split(' ');

function bySlotRank(a: SlotRule, b: SlotRule): number {
  const rank = ({ name }: SlotRule) => (SLOTS.includes(name) ? SLOTS.indexOf(name) : SLOTS.length);
  return rank(a) - rank(b) || a.name.localeCompare(b.name);
}

const nameOf = (data: GameDataRecord, part: TableItem | null | undefined) =>
  part && getDisplayNameForPartOrFallback(part, data.invNamePartDisplayNames);

const firstName = (data: GameDataRecord, parts: Iterable<TableItem | null | undefined>) => {
  for (const part of parts) {
    const name = nameOf(data, part);
    if (name) return name;
  }
  return null;
};

const SHARED_BY_CLASSES = 'uni_classmod_leg_';

/** A legendary class mod is named by its body: the one for the class's own tag, else for the tag of all classes. */
function nameOfClassModBody({ data, root, tags }: Unique): string | null {
  const shared = tags.find((tag) => tag.startsWith(SHARED_BY_CLASSES));
  if (!root || !shared) return null;
  const own = tags.find((tag) => tag.includes('classmod_leg') && !tag.startsWith(SHARED_BY_CLASSES));
  const bodies = entriesOf(root).slots.get('class_mod_body') ?? [];
  const needing = (wanted: string) =>
    bodies.filter(({ dependencytags }) => lowerTags(dependencytags).includes(wanted));
  return firstName(data, [...(own ? needing(own) : []), ...needing(shared)]);
}

function nameOfOwnPart({ data, root, slots }: Unique): string | null {
  if (!root) return null;
  const { entry } = entriesOf(root);
  return firstName(
    data,
    slots.flatMap(({ slot, parts }) => parts.map((key) => entry(key, slot))),
  );
}

/** Whether a part of another root may name the item. A class that has bodies is named by its own alone. */
const mayBorrow = (root: RootDefinition | null, slot: string) =>
  slot !== 'class_mod_body' || !root || !entriesOf(root).slots.has(slot);

/** Where a slot may take several parts, only one that is marked as the unique item's can name it. */
function nameOfSelectedPart({ data, root, slots, tags }: Unique): string | null {
  const marks = ['unique', ...tags.filter((tag) => tag.startsWith('uni_')).map((tag) => tag.slice(4))];
  const isMarked = (key: string) => marks.some((mark) => mark && key.toLowerCase().includes(mark));
  return firstName(
    data,
    slots
      .filter(({ slot }) => mayBorrow(root, slot))
      .flatMap(({ name, parts }) =>
        parts
          .filter((key) => parts.length === 1 || isMarked(key))
          .map((key) => findSubItemByTableAndPartKey(data, name, key)),
      ),
  );
}

function nameOfPartSharing(form: RegExp): Search {
  return ({ data, root, tags }) => {
    const wanted = new Set(tags.filter((tag) => form.test(tag)));
    if (!wanted.size) return null;
    const items = SLOTS.flatMap(
      (slot) =>
        (root && !mayBorrow(root, slot)
          ? entriesOf(root).slots.get(slot)
          : data.subItemsByTable.get(slot)?.items) ?? [],
    );
    return firstName(
      data,
      items.filter((item) =>
        (['dependencytags', 'addtags', 'basetags'] as const).some((list) =>
          tagsIn(item, list).some((tag) => wanted.has(tag)),
        ),
      ),
    );
  };
}

function nameFromTag({ tags }: Unique): string | undefined {
  const tag = tags.find((candidate) => /^uni_(?!classmod_leg_)/.test(candidate));
  return tag && titleWords(tag.slice(4)).join(' ');
}

function nameFromKey({ key }: Unique): string | undefined {
  const name = /^comp_(?:05_legendary_(?!\d\d$|raid\d+$)|06_pearl(?:escent)?_)(.+)$/.exec(key)?.[1];
  return name && titleWords(name).join(' ');
}

const tableItems = new WeakMap<DependencyTable, ReadonlyMap<string, TableItem>>();

/** A part as its table lists it, or as the first root does that knows more of it than the table. */
function findSubItemByTableAndPartKey(
  data: GameDataRecord,
  tableName: string,
  partKey: string,
): TableItem | null {
  const table = data.subItemsByTable.get(tableName);
  const key = partKey.toLowerCase();
  const item =
    table &&
    remembered(
      tableItems,
      table,
      () => new Map([...table.items].reverse().map((other) => [other.key.toLowerCase(), other])),
    ).get(key);
  if (!item || aspectsOf(item).length) return item ?? null;
  for (const root of data.rootDefinitions) {
    const entry = entriesOf(root).entry(key, normalizeDepTableName(tableName));
    if (entry && aspectsOf(entry).length) return entry;
  }
  return item;
}
