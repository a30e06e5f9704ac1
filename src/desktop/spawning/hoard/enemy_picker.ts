import { numberText } from '../../../i18n/number_text';
import { announceSoon } from '../../../shared/dom/announce';
import { byId, fieldText, make } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { checkingFields } from '../../../shared/dom/field_problem';
import { pageFields } from '../../../shared/dom/form_fields';
import { reconcile } from '../../../shared/dom/list';
import { cursorAfter } from '../../../shared/dom/list_keys';
import { listSelectionGesture } from '../../../shared/dom/list_selection';
import { setLine, setText } from '../../../shared/dom/status_text';
import {
  addActorToHoardWave,
  HOARD_MAX_WAVE_TOTAL,
  type HoardWave,
  hoardWaveTotal,
  insertWave,
  selectedHoardWave,
} from '../../../shared/game/wave_plan';
import { clamp } from '../../../shared/text';
import { getInt } from '../../shell/form';
import { state } from '../../state';
import { type Actor, ALL } from '../actors/actor_index';
import { knownActors } from '../actors/actor_store';
import { tell } from './hoard_run';
import { changePlan, nextWave } from './wave_list';

/** From the top of one row to the next, and the height of the list, as the style sheet has them. */
const HOARD_ACTOR_ROW_HEIGHT = 58;
const PICKER_HEIGHT = 310;
/** So many rows are built beyond each edge of the list. */
const SPARE_ROWS = 3;
const TYPING_PAUSE = 120;
const NOT_LOADED = 'Dev Spawner catalog not loaded yet.';

let hoardActorSearchTimer: ReturnType<typeof setTimeout> | undefined;
/** The actor that was clicked last or that the keys have reached. It is added when nothing is selected. */
let hoardHighlightedActor = '';

const keysOf = (actors: readonly Actor[]) => actors.map(({ key }) => key);

/** Binds the list of enemies and the buttons that add them to a wave. */
export function wireEnemyPicker(): void {
  byId('hoardActorPicker').addEventListener('scroll', () => renderHoardVirtualRows(), { passive: true });
  const list = byId('hoardActorList');
  list.addEventListener('keydown', obeyKey);
  // The list keeps the focus: its rows come and go as it scrolls.
  list.addEventListener('mousedown', (event) => {
    event.preventDefault();
    list.focus({ preventScroll: true });
  });
  listen('input', {
    hoardActorSearch() {
      clearTimeout(hoardActorSearchTimer);
      hoardActorSearchTimer = setTimeout(renderHoardActorSearch, TYPING_PAUSE);
      announceSoon(byId('hoardActorSummary'));
    },
  });
  listen('change', {
    hoardShowAllActors() {
      state.hoardShowAllActors = pageFields.ticked('hoardShowAllActors');
      renderHoardActorSearch();
    },
    hoardMultiSelectToggle() {
      state.hoardMultiSelect = pageFields.ticked('hoardMultiSelectToggle');
      renderHoardVirtualRows();
    },
  });
  listen('click', {
    hoardSelectAllBtn: () => select([...state.hoardSelectedActors, ...keysOf(state.hoardFilteredActors)]),
    hoardClearSelectionBtn: () => select([], '', ''),
    hoardApplyActorBtn: () => withPicked(addToSelectedWave),
    hoardAddAsNewWaveBtn: () => withPicked(addAsNewWave),
  });
  renderHoardActorSearch();
}

/** Lists the actors that match the search, from the top. */
export function renderHoardActorSearch(): void {
  const { enemies, members } = knownActors();
  const everyone = members(ALL);
  const source = state.hoardShowAllActors ? everyone : enemies;
  const query = fieldText('hoardActorSearch').toLowerCase();
  state.hoardFilteredActors = source.filter(({ label }) => label.toLowerCase().includes(query));
  byId('hoardActorPicker').scrollTop = 0;
  renderHoardVirtualRows(0);
  const size = (actors: Actor[]) => numberText(actors.length);
  const summary = `${size(state.hoardFilteredActors)} matching / ${size(source)} ${state.hoardShowAllActors ? 'all actors' : 'enemy actors'} · ${size(enemies)} enemies from ${size(everyone)} catalog actors · virtualized full list`;
  if (everyone.length) setLine(byId('hoardActorSummary'), summary, 'ok');
  else setLine(byId('hoardActorSummary'), NOT_LOADED, 'warning');
}

/** Only the rows in sight are built. They lie in a box as high as all of them, so the scroll bar is right. */
function renderHoardVirtualRows(offset = byId('hoardActorPicker').scrollTop): void {
  const actors = state.hoardFilteredActors;
  const first = Math.max(0, Math.floor(offset / HOARD_ACTOR_ROW_HEIGHT) - SPARE_ROWS);
  const end = Math.ceil((offset + PICKER_HEIGHT) / HOARD_ACTOR_ROW_HEIGHT) + SPARE_ROWS;
  const list = byId('hoardActorList');
  list.style.height = `${actors.length * HOARD_ACTOR_ROW_HEIGHT}px`;
  const rows = actors.slice(first, end).map((actor, at) => ({ actor, place: first + at }));
  reconcile(list, rows, {
    key: ({ actor }) => actor.key,
    create: ({ actor }) => makeRow(actor.key),
    update: fillRow,
  });
  const cursor = list.querySelector('.cursor');
  if (cursor) list.setAttribute('aria-activedescendant', cursor.id);
  else list.removeAttribute('aria-activedescendant');
  const empty = byId('hoardActorEmpty');
  empty.hidden = actors.length > 0;
  setText(empty, state.devSpawnerCatalog ? 'No actors match that search.' : NOT_LOADED);
}

function makeRow(key: string): HTMLElement {
  const row = make('button', {
    type: 'button',
    role: 'option',
    class: 'hoard-actor',
    tabindex: -1,
    'data-i18n-skip': 'content',
  });
  row.addEventListener('click', (click) => choose(key, click));
  row.addEventListener('dblclick', () => {
    // With "Select Multiple", the click before may have taken it out of the selection.
    select([...state.hoardSelectedActors, key]);
    void checkingFields(row, () => withPicked(addToSelectedWave));
  });
  return row;
}

function choose(key: string, press: MouseEvent | KeyboardEvent, toggles = state.hoardMultiSelect): void {
  const { hoardSelectedActors: before, hoardSelectionAnchor: from } = state;
  const order = keysOf(state.hoardFilteredActors);
  const { selected, anchor } = listSelectionGesture(before, order, key, from, press, toggles);
  select(selected, anchor, key);
}

/** The arrow keys lead through the list, with Shift they select on the way; the space bar adds or removes. */
function obeyKey(event: KeyboardEvent): void {
  const order = keysOf(state.hoardFilteredActors);
  const cursor = order.indexOf(hoardHighlightedActor);
  const next = cursorAfter(event, cursor, order.length);
  const presses = event.key === ' ' || event.key === 'Enter';
  const key = order[next ?? cursor];
  if (!key || (next === undefined && !presses)) return;
  event.preventDefault();
  if (next !== undefined) {
    const top = next * HOARD_ACTOR_ROW_HEIGHT;
    const picker = byId('hoardActorPicker');
    picker.scrollTop = clamp(picker.scrollTop, top + HOARD_ACTOR_ROW_HEIGHT - PICKER_HEIGHT, top);
  }
  if (presses || event.shiftKey) choose(key, event, event.key === ' ' || state.hoardMultiSelect);
  else select(state.hoardSelectedActors, state.hoardSelectionAnchor, key);
}

function fillRow(row: HTMLElement, { actor, place }: { actor: Actor; place: number }): void {
  const selected = state.hoardSelectedActors.has(actor.key);
  const click = state.hoardMultiSelect
    ? 'Select Multiple is on, click: add/remove'
    : 'click: select · Ctrl/Cmd+click: add/remove';
  setText(row, actor.label);
  row.title = `${actor.key} — ${click} · Shift+click: range · double-click: quick add`;
  row.id = `hoardActor${place}`;
  row.classList.toggle('cursor', actor.key === hoardHighlightedActor);
  row.style.top = `${place * HOARD_ACTOR_ROW_HEIGHT}px`;
  row.classList.toggle('selected', selected);
  row.setAttribute('aria-selected', String(selected));
}

function select(
  keys: Iterable<string>,
  anchor = state.hoardSelectionAnchor,
  highlighted = hoardHighlightedActor,
): void {
  state.hoardSelectedActors = new Set(keys);
  state.hoardSelectionAnchor = anchor;
  hoardHighlightedActor = highlighted;
  setText(byId('hoardSelectedCount'), `${numberText(state.hoardSelectedActors.size)} selected`);
  renderHoardVirtualRows();
}

function withPicked(add: (actors: string[], count: number) => void): void {
  const actors = state.hoardSelectedActors.size
    ? [...state.hoardSelectedActors]
    : [hoardHighlightedActor].filter(Boolean);
  if (actors.length) add(actors, getInt('hoardWaveCount', 1, HOARD_MAX_WAVE_TOTAL, 1));
  else tell('Select one or more actors from the list first.', 'warning');
}

/** Adds so many of each actor to a wave, and tells what became of it. A wave takes only what fits. */
function fill(wave: HoardWave, name: string, actors: string[], count: number): void {
  const before = hoardWaveTotal(wave);
  const types = actors.filter((actor) => addActorToHoardWave(wave, actor, count)).length;
  const [added, wanted] = [hoardWaveTotal(wave) - before, actors.length * count];
  if (!added) tell('Wave limit: 60 enemies and 12 types per wave.', 'warning');
  else if (added < wanted)
    tell(`${name}: added ${added} of ${wanted} enemies. There is no room for more.`, 'warning');
  else tell(`${name}: added ${types} selected actor type(s) × ${count}.`, 'ok');
}

function addToSelectedWave(actors: string[], count: number): void {
  changePlan((plan) => fill(selectedHoardWave(plan), `Wave ${plan.selectedIndex + 1}`, actors, count));
}

function addAsNewWave(actors: string[], count: number): void {
  changePlan((plan) => {
    const wave = nextWave(plan);
    insertWave(plan, wave);
    fill(wave, `New wave ${plan.waves.length}`, actors, count);
  });
}
