import { byId, fieldText, make } from '../../../shared/dom/elements';
import { setLine, setText } from '../../../shared/dom/status_text';
import { oneLine } from '../../../shared/text';
import { state } from '../../state';
import { actorDetails } from '../actors/actor_details';
import type { Actor } from '../actors/actor_index';
import { knownActors } from '../actors/actor_store';

/** What the details and the favourite's fields show. While it stays, so does what the user typed there. */
let shown: Actor | undefined | null = null;

/** The actor whose label and note the favourite's fields were filled with. */
let filledFor: string | undefined;

/** The actor that commands, details and the favourite controls are about. */
export function selectedActor(): Actor | undefined {
  const key = state.devSpawnerSelectedActor;
  return key ? knownActors().actor(key) : undefined;
}

/** The actor that a spawn command takes: the one in the field, else the selected one, else the first of the list. */
export const actorToSpawn = () =>
  fieldText('devAiName') || state.devSpawnerSelectedActor || state.devSpawnerFilteredActors[0]?.key || '';

/** Names that actor beside the button. Many rows can be selected, and only one is spawned. */
export function renderSpawnTarget(): void {
  const key = actorToSpawn();
  byId('devSpawnTarget').hidden = !key;
  setText(byId('devSpawnTarget').querySelector('strong'), key && knownActors().actor(key).label);
  byId('devSpawnMarksNote').hidden = state.devSpawnerSelectedActors.size < 2;
}

/** Selects an actor, or with the empty key none. The lists are not drawn. */
export function useDevActor(key: string): void {
  state.devSpawnerSelectedActor = key;
  for (const id of ['devActorName', 'devAiName']) byId<HTMLInputElement>(id).value = key;
  if (key) setLine(byId('devSpawnerWarning'), `Selected actor: ${selectedActor()?.label}`, 'ok');
  renderDevActorDetails();
}

/** Shows what is known of the selected actor, and what can be done with it as a favourite. */
export function renderDevActorDetails(): void {
  renderSpawnTarget();
  const actor = selectedActor();
  if (actor === shown) return;
  shown = actor;
  renderDevMyFavoriteControls(actor);
  const note = actor
    ? 'Notes come from the local actor list, not live game checks.'
    : 'Select an actor row to view local catalog details.';
  byId('devActorDetails').replaceChildren(
    actor ? detailList(actor) : '',
    make('p', { class: 'muted-line', text: note }),
  );
}

function detailList(actor: Actor): HTMLElement {
  const catalog = { known: knownActors().has(actor.key), source: state.devSpawnerCatalog?.source };
  const rows = actorDetails(actor, catalog).flatMap(({ label, value, kind }) => [
    make('dt', { text: label }),
    make(
      'dd',
      { 'data-i18n-skip': kind !== 'words' },
      kind === 'code' ? make('code', { text: value }) : value,
    ),
  ]);
  return make('dl', {}, ...rows);
}

function renderDevMyFavoriteControls(actor: Actor | undefined): void {
  const favorite = actor?.favorite;
  const add = byId<HTMLButtonElement>('devMyFavoriteAddBtn');
  add.disabled = !actor || Boolean(favorite);
  setText(add, favorite ? '★ Saved' : '★ Favorite');
  for (const id of ['devMyFavoriteRemoveBtn', 'devMyFavoriteSaveBtn'])
    byId<HTMLButtonElement>(id).disabled = !favorite;
  const isOther = actor?.key !== filledFor;
  filledFor = actor?.key;
  const fill = (id: string, value = '', hint: string) => {
    const field = byId<HTMLInputElement>(id);
    const isTyped = !['', field.defaultValue, value].includes(oneLine(field.value));
    // What is typed while the star is being saved is not saved yet.
    const text = favorite && isTyped && !isOther ? field.value : value;
    const placeholder = favorite ? hint : 'Select a favorite first';
    Object.assign(field, { disabled: !favorite, defaultValue: value, value: text, placeholder });
  };
  fill('devMyFavoriteLabel', favorite && (favorite.label || actor.key), 'Favorite display name');
  fill('devMyFavoriteNote', favorite?.note, 'Optional personal note');
}
