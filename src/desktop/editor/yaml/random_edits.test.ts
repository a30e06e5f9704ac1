import { expect, it } from 'vitest';
import { Random } from '../../../../simulator/sample_data/random';
import { copyYaml, parseYaml, writeYaml, type YamlRecord } from './yaml_document';
import { copyInto, valueAt, type YamlPath } from './yaml_paths';

// Each edit is made twice: on the parsed document, and on a tree that holds nothing but spellings.
// The written document has to be the text of that tree, letter for letter.

type Scalar = { tag: string; text: string };
type List = { tag: string; entries: Tree[] };
type Table = { tag: string; members: [name: string, tree: Tree][]; numbered: boolean };
type Tree = Scalar | List | Table;

/** All stand for different values: two spellings of one value in a list can only be told apart by their place. */
const SPELLINGS = `007 1.0 1234E567 12e3 0x1F -0 +5 .5 9007199254740993 00123456789012345678901234567890
  '0123' "quoted" 'single' "\\xC4" True no 2024-01-01 1:30 plain '@Ug{'`.split(/\s+/);
const TAGS = ['', '', '', ' !tags', ' !<a b>'];
const NAMES = ['state', 'level', "'quoted'", '"twice"', 'constructor', '__proto__', '007', 'y'];
const NUMBERS = ['10', '9', '2', '1', '0'];

function someOf<T>(random: Random, all: readonly T[], least = 0): T[] {
  const rest = [...all];
  return Array.from(
    { length: random.whole(least, 4) },
    () => rest.splice(random.whole(0, rest.length - 1), 1)[0]!,
  );
}

function growTable(random: Random, depth: number): Table {
  const numbered = random.chance(0.3);
  const texts = someOf(random, [...SPELLINGS, ''], 4);
  const names = someOf(random, numbered ? NUMBERS : NAMES, numbered ? 1 : 0);
  const members = names.map((name, at): [string, Tree] => [name, grow(random, depth, texts[at]!)]);
  return { tag: random.pick(TAGS), numbered, members };
}

function grow(random: Random, depth: number, text: string): Tree {
  const tag = random.pick(TAGS);
  if (depth === 0 || random.chance(0.4)) return { tag: text && tag, text };
  if (random.chance(0.5)) return growTable(random, depth - 1);
  return { tag, entries: someOf(random, [...SPELLINGS, '']).map((text) => grow(random, depth - 1, text)) };
}

function spell(tree: Tree, indent: string, afterDash: boolean): string {
  if ('text' in tree) return tree.tag + (tree.text && ` ${tree.text}`);
  const deeper = `${indent}  `;
  const lines =
    'entries' in tree
      ? tree.entries.map((entry) => `-${spell(entry, deeper, true)}`)
      : tree.members.map(([name, it]) => `${name}:${spell(it, 'entries' in it ? indent : deeper, false)}`);
  if (!lines.length) return `${tree.tag} ${'entries' in tree ? '[]' : '{}'}`;
  return (afterDash && !tree.tag ? ' ' : `${tree.tag}\n${indent}`) + lines.join(`\n${indent}`);
}

const bare = (name: string) => name.replace(/['"]/g, '');

function placesIn(tree: Tree, path: YamlPath): [List | Table, YamlPath][] {
  if ('text' in tree) return [];
  const below =
    'entries' in tree
      ? tree.entries.flatMap((entry, at) => placesIn(entry, [...path, at]))
      : tree.members.flatMap(([name, member]) => placesIn(member, [...path, bare(name)]));
  return [[tree, path], ...below];
}

/** What an edit works with. `fresh` is a number that the document doesn't hold yet. */
interface Chance {
  document: YamlRecord;
  path: YamlPath;
  at: number;
  fresh: number;
  random: Random;
  /** Puts another value into the place of the edited one. */
  replace(value: unknown): void;
}

const newName = ({ numbered }: Table, fresh: number) => (numbered ? `${fresh}` : `new_${fresh}`);

const isNewName = (name: string) => /^new_|^\d{4}/.test(name);

const LIST_EDITS: ((list: unknown[], tree: List, chance: Chance) => void)[] = [
  function remove(list, { entries }, { at }) {
    for (const each of [list, entries]) each.splice(at, 1);
  },
  function insert(list, { entries }, { at, fresh }) {
    list.splice(at, 0, fresh);
    entries.splice(at, 0, { tag: '', text: `${fresh}` });
  },
  function move(list, { entries }, { at }) {
    list.push(...list.splice(at, 1));
    entries.push(...entries.splice(at, 1));
  },
  function sortIntoNewList(list, tree, { random, replace }) {
    const ranks = list.map((_, at) => [random.next(), at] as const).sort(([a], [b]) => a - b);
    replace(ranks.map(([, at]) => list[at]));
    tree.entries = ranks.map(([, at]) => tree.entries[at]!);
  },
  function copyDeeply(list, _, { replace }) {
    replace(copyYaml(list));
  },
];

const RECORD_EDITS: ((record: YamlRecord, tree: Table, chance: Chance) => void)[] = [
  function add(record, tree, { fresh }) {
    record[newName(tree, fresh)] = fresh;
    tree.members.push([newName(tree, fresh), { tag: '', text: `${fresh}` }]);
  },
  function remove(record, tree, { at }) {
    for (const [name] of tree.members.splice(at, 1)) delete record[bare(name)];
    if (!tree.members.length) tree.numbered = false;
  },
  function rename(record, tree, { at, fresh }) {
    for (const [name, member] of tree.members.splice(at, 1)) {
      record[newName(tree, fresh)] = record[bare(name)];
      delete record[bare(name)];
      tree.members.push([newName(tree, fresh), member]);
    }
  },
  function setScalar(record, { members }, { at, fresh }) {
    const [name, member] = members[at] ?? [];
    if (!name || !member || !('text' in member) || isNewName(name)) return;
    record[bare(name)] = fresh;
    member.text = `${fresh}`;
  },
  function duplicate(_, tree, { at, fresh, document, path }) {
    const [name, member] = tree.members[at] ?? [];
    if (!name || !member) return;
    copyInto(document, [...path, newName(tree, fresh)], document, [...path, bare(name)]);
    tree.members.push([newName(tree, fresh), structuredClone(member)]);
  },
  function spread(record, _, { replace }) {
    replace({ ...record });
  },
  function copyDeeply(record, _, { replace }) {
    replace(copyYaml(record));
  },
];

function editAtRandom(random: Random, document: YamlRecord, root: Table, fresh: number): string {
  const [tree, path] = random.pick(placesIn(root, []).slice(1));
  const parent = valueAt(document, path.slice(0, -1)) as YamlRecord;
  const value = parent[path.at(-1)!];
  const replace = (other: unknown) => {
    // A record or list that is built anew inherits only under a name that was read.
    if (!Array.isArray(parent) && !isNewName(`${path.at(-1)}`)) parent[path.at(-1)!] = other;
    else if (Array.isArray(value)) value.splice(0, value.length, ...(other as unknown[]));
  };
  const size = 'entries' in tree ? tree.entries.length : tree.members.length;
  const chance = { document, path, at: random.whole(0, Math.max(0, size - 1)), fresh, random, replace };
  const edit = random.pick<(value: never, tree: never, chance: Chance) => void>(
    'entries' in tree ? LIST_EDITS : RECORD_EDITS,
  );
  edit(value as never, tree as never, chance);
  return `${edit.name} at ${path.join('.')}`;
}

it('changes nothing but what was edited, in 5,000 awkward documents', () => {
  for (let seed = 1; seed <= 5000; seed++) {
    const random = new Random(seed);
    const root: Table = { tag: '', numbered: false, members: [['save', growTable(random, 3)]] };
    const text = () => `${spell(root, '', true).slice(1)}\n`;
    let document = parseYaml(text()) as YamlRecord;
    const done: string[] = [];
    for (let fresh = 1000; fresh < 1004; fresh++) {
      done.push(editAtRandom(random, document, root, fresh));
      expect(writeYaml(document), `seed ${seed}: ${done.join(', ')}`).toBe(text());
      const last = done.at(-1)!;
      // A scalar is known by its name or by its value, so it cannot lose both between two readings.
      if (/^(setScalar|rename)/.test(last)) document = parseYaml(text()) as YamlRecord;
      // What is built anew is known by its place alone, until a copy is taken.
      else if (/^(sort|spread|duplicate)/.test(last) || random.chance(0.5)) document = copyYaml(document);
    }
  }
});
