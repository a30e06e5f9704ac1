/*
 * Keeps the favourite actors in a document store that reads and writes them through the host, and
 * words each outcome for the user. Adding, editing and removing all hand save a function from the
 * old favourites to the new ones, which the store applies to its document. The result comes back
 * by two ways: show gets the favourites that now stand, say gets the message. The last warning of
 * the host is shared between the reading, the writing and the messages.
 */
import { callHost, type FavoriteActors, type HostReply, hostOffers } from '../../../bridges/desktop_contract';
import { createDocumentStore, type Loaded } from '../../../shared/document_store';
import type { LineKind } from '../../../shared/dom/status_text';
import { fieldsOf, listOf } from '../../../shared/loose_data';
import { isUnknown, unknownText } from '../../../shared/outcome';
import { withChanges } from '../../../shared/records';
import { oneLine, textOf } from '../../../shared/text';
import type { Actor } from '../actors/actor_index';
import { devFavoriteLabelForActor } from '../actors/actor_labels';

type Favorites = FavoriteActors['favorites'];
type Reply = HostReply<'loadDevSpawnerFavorites'>;

interface FavoritesView {
  /** Other favourites stand: loaded, changed, or restored after a refused save. */
  show(file: FavoriteActors): void;
  say(text: string, kind: LineKind): void;
}

/**
 * Stands for the favourites when the host has none to give or offers no storage.
 */
const EMPTY: FavoriteActors = { version: 1, favorites: {} };
const NO_STORAGE = 'My Favorites storage is not available in this build.';

/** Without both methods the favourites last as long as the page. */
const hasStorage = () => hostOffers('loadDevSpawnerFavorites') && hostOffers('saveDevSpawnerFavorites');

/** The user's favourite actors, which the PC keeps as one file. */
export function createActorFavorites({ show, say }: FavoritesView) {
  /** What the host remarked in its last answer. */
  let warning = '';

  // Turns the host's answer to a load or a save into what the store expects. A refusal passes
  // through and leaves the earlier warning; a success replaces it with the first of its own. When
  // the answer carries no document, "unsaid" counts: the empty one after a load, the file just
  // sent after a save.
  function taken(reply: Reply, unsaid: FavoriteActors): Loaded<FavoriteActors> {
    if (!reply.ok) return reply;
    warning = textOf(listOf(reply.warnings)[0]);
    return { ok: true, document: reply.data ?? unsaid };
  }

  const store = createDocumentStore({
    empty: EMPTY,
    hasOtherWriters: hasStorage,
    onChange: show,
    read: async () =>
      hasStorage() ? taken(await callHost('loadDevSpawnerFavorites'), EMPTY) : { ok: true, document: EMPTY },
    async write(file) {
      // Reported as a success, so that the change holds on the page; save then tells the user that
      // there is no storage.
      if (!hasStorage()) return { ok: true, document: file };
      const reply = await callHost('saveDevSpawnerFavorites', file);
      // An unknown outcome is passed on as it is, for the file may have been written all the same.
      return isUnknown(reply) ? reply : taken(reply, file);
    },
  });

  const sayLoadFailed = (reason: string) =>
    say(reason ? `My Favorites failed to load: ${reason}` : 'My Favorites failed to load.', 'bad');

  async function save(done: string, edit: (favorites: Favorites, now: string) => Favorites): Promise<void> {
    // The edit is a function and not a finished file, so it works on the document that the store
    // holds when it applies the change. Other fields of the file are kept.
    const result = await store.change((file) => ({
      ...file,
      version: 1,
      favorites: edit(fieldsOf(file.favorites) as Favorites, new Date().toISOString()),
    }));
    // The order matters: without storage the result is a success too, and would otherwise be
    // announced as saved. A failure while nothing has been loaded yet is told as a failed load,
    // not a failed save.
    if (!hasStorage()) say(NO_STORAGE, 'warning');
    else if (result.ok) say(`${done} ${warning}`.trim(), warning ? 'warning' : 'ok');
    else if (isUnknown(result)) say(unknownText('My Favorites may have been saved.', result), 'warning');
    else if (store.isLoaded())
      say(`My Favorites failed to save: ${result.message || 'Unknown save error'}`, 'bad');
    else sayLoadFailed(result.message);
  }

  return {
    async load(): Promise<boolean> {
      const result = await store.load();
      // Once they are known, a later reading that fails is tried again, and is no news.
      if (!result.ok && !store.isLoaded()) sayLoadFailed(result.message);
      else if (result.ok && (!hasStorage() || warning)) say(warning || NO_STORAGE, 'warning');
      // Tells whether the reading worked, even where no message was given.
      return result.ok;
    },

    add(actor: Actor): Promise<void> {
      const label = devFavoriteLabelForActor(actor);
      return save(`Added ${label} to My Favorites.`, (favorites, now) => ({
        ...favorites,
        // The file may have been read only just now, and hold the actor already, with the user's own words.
        [actor.key]: favorites[actor.key] ?? { label, note: '', created_at: now, updated_at: now },
      }));
    },

    edit(actor: Actor, label: string, note: string): Promise<void> {
      const usual = devFavoriteLabelForActor(actor);
      // A label left blank falls back to the usual one, while a note may be blank.
      const typed = { label: oneLine(label) || usual, note: oneLine(note) };
      // The entry as it stands before the save, for comparison with what was typed. An actor that
      // is no favourite yet has an empty one.
      const shown = (fieldsOf(store.current().favorites) as Favorites)[actor.key] ?? {};
      // The typed words lie beneath the file's entry, so an actor without one gets both. The time
      // of creation is kept where there is one.
      return save(`Updated ${usual} in My Favorites.`, (favorites, now) => ({
        ...favorites,
        [actor.key]: {
          ...withChanges({ ...typed, ...favorites[actor.key] }, shown, typed),
          created_at: favorites[actor.key]?.created_at || now,
          updated_at: now,
        },
      }));
    },

    // Builds a new record without the key; if the key is not there, the entries stay the same.
    remove: (actor: Actor) =>
      save(`Removed ${devFavoriteLabelForActor(actor)} from My Favorites.`, (favorites) =>
        Object.fromEntries(Object.entries(favorites).filter(([key]) => key !== actor.key)),
      ),
  };
}
