import type { FavoriteActors } from '../../../bridges/desktop_contract';
import { fieldsOf, listOf } from '../../../shared/loose_data';
import { byText, textOf } from '../../../shared/text';
import { devActorDerivedLabel, devActorSearchText } from './actor_labels';
import { devActorLooksLikeCharacter, filterEnemyActors } from './enemy_filter';

type Fields = Record<string, unknown>;

/** The actor catalogue as the host gives it. Any member may be missing or malformed. */
export type DevSpawnerCatalog = Fields;

/** Something that the game can place into the world (an enemy, a character, an object), by its key. */
export interface Actor {
  key: string;
  displayName: string;
  /** Its label in the catalogue's hand-made list of examples. */
  reference: string;
  /** A readable name made from the key alone. */
  derived: string;
  /** "Display name | key", or the key: what it is sorted by and called in messages. */
  label: string;
  metadata: Fields;
  /** What the catalogue of interactive objects says about it. */
  spawn: Fields;
  favorite?: { label: string; note: string };
  categories: string[];
  primaryCategory: string;
}

/** All that the lists need, worked out beforehand, so that a search is one pass. */
export interface ActorIndex {
  /** Answers for any key, also one that the user typed. */
  actor(key: string): Actor;
  has(key: string): boolean;
  /** The categories to offer, in order. */
  categoryNames: string[];
  members(category: string): Actor[];
  /** Keeps the actors that match a normalised query. */
  matching(actors: Actor[], query: string): Actor[];
  enemies: Actor[];
}

export const ALL = 'All';
export const BOSS = 'Boss';
export const FAVORITES = '★ Favorites';
export const CHARACTERS = 'Characters';
export const OBJECTS = 'Interactive Objects';
const LOOT_REFERENCE = 'Loot Reference';
const IO_CATALOG = 'IO Spawn Catalog';

const devActorLooksLikeInteractiveObject = (key: string) =>
  /^(IO_|io_|InteractiveObject|BP_Interactive)/.test(key);
const isFilled = (record: Fields) => Object.keys(record).length > 0;
const mapOf = (record: unknown) => new Map(Object.entries(fieldsOf(record)));
const keySet = (keys: Iterable<unknown>) => new Set([...keys].map(textOf).filter(Boolean));

/** "True boss", "Boss", or nothing. */
export const bossTag = ({ metadata }: Actor) =>
  metadata.is_true_boss ? 'True boss' : metadata.is_boss ? 'Boss' : '';

function sourcesOf(catalog: DevSpawnerCatalog) {
  const lists = [...mapOf(catalog.categories)].map(([name, list]) => [name, keySet(listOf(list))] as const);
  return {
    lists: new Map(lists),
    displayNames: mapOf(catalog.display_names),
    references: mapOf(catalog.favorites),
    metadata: mapOf(catalog.actor_metadata),
    spawn: mapOf(catalog.spawn_metadata),
  };
}

type Sources = ReturnType<typeof sourcesOf>;

function devActorCategories(key: string, metadata: Fields, spawn: Fields, { lists }: Sources): string[] {
  const names = new Set<string>();
  for (const [name, keys] of lists) if (name !== ALL && keys.has(key)) names.add(name);
  if (textOf(metadata.reference_display_name) && devActorLooksLikeCharacter(key)) names.add(CHARACTERS);
  if (isFilled(spawn) && devActorLooksLikeInteractiveObject(key)) names.add(OBJECTS);
  if (isFilled(metadata)) names.add(LOOT_REFERENCE);
  if (isFilled(spawn)) names.add(IO_CATALOG);
  return [...names];
}

function describeActor(key: string, sources: Sources): Actor {
  const displayName = textOf(sources.displayNames.get(key));
  const metadata = fieldsOf(sources.metadata.get(key));
  const spawn = fieldsOf(sources.spawn.get(key));
  const categories = devActorCategories(key, metadata, spawn, sources);
  const own = categories.find((name) => name !== LOOT_REFERENCE && name !== IO_CATALOG);
  return {
    key,
    displayName,
    reference: textOf(sources.references.get(key)),
    derived: devActorDerivedLabel(key),
    label: displayName ? `${displayName} | ${key}` : key,
    metadata,
    spawn,
    categories,
    primaryCategory: own ?? categories[0] ?? 'Other / Uncategorized',
  };
}

function knownKeys({ lists, displayNames, references, metadata, spawn }: Sources): Set<string> {
  const collections = [...lists.values(), displayNames, references, metadata, spawn];
  return keySet(collections.flatMap((collection) => [...collection.keys()]));
}

function devCategoryNames({ lists, metadata, spawn }: Sources): string[] {
  const optional = [
    lists.has(ALL) && ALL,
    ...lists.keys(),
    metadata.size && LOOT_REFERENCE,
    spawn.size && IO_CATALOG,
  ];
  return [...new Set([BOSS, FAVORITES, ...optional.filter((name) => typeof name === 'string')])];
}

/**
 * Who belongs to a category although its list does not say so. `CHARACTERS` also has those without a reference name,
 * who don't count it among their own categories.
 */
const JOINERS = new Map<string, (key: string, sources: Sources) => boolean>([
  [ALL, () => true],
  [CHARACTERS, (key, { metadata }) => metadata.has(key) && devActorLooksLikeCharacter(key)],
  [OBJECTS, (key, { spawn }) => spawn.has(key) && devActorLooksLikeInteractiveObject(key)],
  [LOOT_REFERENCE, (key, { metadata }) => metadata.has(key)],
  [IO_CATALOG, (key, { spawn }) => spawn.has(key)],
]);

const byLabel = (a: Actor, b: Actor) => byText(a.label, b.label);
const withSearchTexts = (actors: Actor[]) =>
  new Map(actors.map((actor) => [actor, devActorSearchText(actor)]));

/** The costly part of an index, which no favourite changes. */
export function indexCatalog(catalog: DevSpawnerCatalog = {}) {
  const sources = sourcesOf(catalog);
  const sorted = [...knownKeys(sources)].map((key) => describeActor(key, sources)).sort(byLabel);
  const byKey = new Map(sorted.map((actor) => [actor.key, actor]));
  const enemyKeys = filterEnemyActors([...byKey.keys()], catalog);
  return { sources, sorted, byKey, enemyKeys, searchTexts: withSearchTexts(sorted) };
}

export type CatalogIndex = ReturnType<typeof indexCatalog>;

/** Lays the user's favourites over a catalogue. One that it does not know is an actor all the same. */
export function indexActors(catalog: CatalogIndex, favorites?: FavoriteActors['favorites']): ActorIndex {
  const { sources, byKey } = catalog;
  const plain = (key: string) => byKey.get(key) ?? describeActor(key, sources);
  const starred = new Map<string, Actor>();
  for (const [key, entry] of mapOf(favorites)) {
    const { label, note } = fieldsOf(entry);
    if (textOf(key))
      starred.set(key, { ...plain(key), favorite: { label: textOf(label), note: textOf(note) } });
  }
  const actor = (key: string) => starred.get(key) ?? plain(key);
  const strangers = [...starred.values()].filter(({ key }) => !byKey.has(key));
  const sorted = catalog.sorted.map(({ key }) => actor(key)).concat(strangers);
  if (strangers.length) sorted.sort(byLabel);
  const starredTexts = withSearchTexts([...starred.values()]);
  const searchText = (one: Actor) => (one.favorite ? starredTexts : catalog.searchTexts).get(one);
  const members = new Map([
    // Only those among the catalogue's references, in the order of that list.
    [BOSS, [...keySet(sources.references.keys())].map(actor).filter(bossTag)],
    [FAVORITES, sorted.filter(({ favorite }) => favorite)],
  ]);
  const gather = (name: string) =>
    sorted.filter(({ key }) => sources.lists.get(name)?.has(key) || JOINERS.get(name)?.(key, sources));
  return {
    actor,
    has: (key) => byKey.has(key) || starred.has(key),
    categoryNames: devCategoryNames(sources),
    members(name) {
      if (!members.has(name)) members.set(name, gather(name));
      return members.get(name)!;
    },
    matching: (actors, query) => (query ? actors.filter((one) => searchText(one)?.includes(query)) : actors),
    enemies: catalog.enemyKeys.map(actor),
  };
}
