import { make } from '../../../shared/dom/elements';
import { nameWith } from '../../../shared/dom/focus';
import { reconcile } from '../../../shared/dom/list';
import { onPress } from '../../../shared/dom/press';
import { setText } from '../../../shared/dom/status_text';
import { state } from '../../state';
import { type Actor, bossTag, CHARACTERS } from '../actors/actor_index';
import type { LabelInfo } from '../actors/actor_labels';

/** What the buttons of a row do with its actor. */
export interface RowActions {
  spawn(key: string): unknown;
  star(key: string): unknown;
  edit(key: string): void;
  pick(key: string, click: MouseEvent): void;
}

/** A list of actors in groups that fold. */
export interface ActorList {
  groups: Map<string, Actor[]>;
  heading(group: string, count: number): string;
  /** What a row calls its actor; the display name when this has nothing to say. */
  labelOf(actor: Actor): (LabelInfo & { note?: string }) | undefined;
  /** Whether the small print names the group instead of the actor's own category. */
  namesGroup?: boolean;
  /** What stands there instead of no rows. */
  empty: string;
}

/** Draws a list. Rows that stay are kept, and with them the focus. */
export function drawActorList(container: HTMLElement, list: ActorList, actions: RowActions): void {
  const groups = [...list.groups].filter(([, actors]) => actors.length);
  reconcile(container, groups, {
    key: ([name]) => name,
    create: () => make('details', { class: 'dev-actor-group', open: true }, make('summary'), make('div')),
    update(section, [name, actors]) {
      setText(section.firstElementChild, list.heading(name, actors.length));
      reconcile(section.lastElementChild as HTMLElement, actors, {
        key: ({ key }) => key,
        create: ({ key }) => makeDevActorRow(key, actions),
        update: (row, actor) => fillRow(row, actor, list, list.namesGroup ? name : actor.primaryCategory),
      });
    },
  });
  if (!groups.length) container.append(make('p', { class: 'muted-line', text: list.empty }));
}

function makeDevActorRow(key: string, actions: RowActions): HTMLElement {
  const spawn = make('button', { type: 'button', text: 'Spawn', title: `Spawn ${key}` });
  const star = make('button', { type: 'button', class: 'dev-actor-star' });
  const edit = make('button', { type: 'button', text: 'Edit', title: 'Edit favorite label/note' });
  const label = make(
    'button',
    { type: 'button', class: 'dev-actor-label', title: key, 'data-i18n-skip': true },
    make('strong'),
    make('span', { text: ` | ${key} ` }),
    make('small'),
  );
  for (const button of [spawn, star, edit]) nameWith(button, label.firstElementChild!);
  onPress(spawn, () => actions.spawn(key));
  onPress(star, () => actions.star(key));
  edit.addEventListener('click', () => actions.edit(key));
  label.addEventListener('click', (click) => actions.pick(key, click));
  return make('div', { class: 'dev-actor-row' }, spawn, star, edit, label);
}

function fillRow(row: HTMLElement, actor: Actor, list: ActorList, group: string): void {
  const [, star, edit, label] = [...row.children] as [HTMLElement, HTMLElement, HTMLElement, HTMLElement];
  const info = list.labelOf(actor);
  const marked = state.devSpawnerSelectedActors.has(actor.key);
  // The key stands in the row already.
  const meta = [
    info?.secondary !== actor.key && info?.secondary,
    bossTag(actor),
    info?.note,
    group !== CHARACTERS && group,
  ];
  row.dataset.kind = bossTag(actor) ? 'boss' : actor.favorite ? 'favorite' : 'plain';
  row.classList.toggle('selected', marked);
  star.title = star.ariaLabel = actor.favorite ? 'Remove from My Favorites' : 'Add to My Favorites';
  setText(star, actor.favorite ? '★' : '☆');
  edit.hidden = !actor.favorite;
  label.setAttribute('aria-pressed', String(marked));
  setText(label.firstElementChild, info?.primary || actor.displayName || actor.key);
  setText(label.lastElementChild, meta.filter(Boolean).join(' · '));
}
