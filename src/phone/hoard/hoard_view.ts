import { numberText } from '../../i18n/number_text';
import { byId, fieldText, make } from '../../shared/dom/elements';
import { reconcile } from '../../shared/dom/list';
import { latestNumberIn } from '../../shared/dom/number_fields';
import { createPager, pageOf } from '../../shared/dom/pager';
import { markPressed } from '../../shared/dom/press';
import { fillSelect } from '../../shared/dom/select';
import { setText } from '../../shared/dom/status_text';
import {
  addActorToHoardWave,
  bumpHoardEntry,
  defaultHoardWave,
  emptyWaveNumbers,
  favoriteChoice,
  type HoardWave,
  hoardWaveTotal,
  removeActorFromHoardWave,
  selectedHoardWave,
  type WaveNumber,
  withUsualSizes,
} from '../../shared/game/wave_plan';
import { drawActorButtons, matchingActors } from '../spawn/actor_list';
import { state } from '../state';
import { followHoard, persistHoard, type SavedPlan, savedPlans } from './hoard_record';
import { showHoardStatus } from './hoard_run';

const PAGE_SIZE = 40;
const NUMBER_FIELDS = Object.entries({
  distance: 'hoardDistance',
  spacing: 'hoardSpacing',
  scale: 'hoardScale',
  spawn_points: 'hoardSpawnPoints',
  burst: 'hoardBurst',
  stagger: 'hoardStagger',
}) as [WaveNumber, string][];

const field = (id: string) => byId<HTMLInputElement>(id);
let showPager: ReturnType<typeof createPager>;

/**
 * Changes the plan, stores it and draws it. What stands in the settings is taken over first, while the wave
 * that it was typed for is still the selected one. Answers whether the plan is stored.
 */
export function changeHoard(edit?: (wave: HoardWave) => unknown): boolean {
  const plan = state.hoard;
  if (followHoard(plan)) writeHoardWaveFields(selectedHoardWave(plan));
  readHoardWaveFields();
  edit?.(selectedHoardWave(plan));
  const { selectedIndex } = plan;
  const waves = structuredClone(plan.waves);
  return keep((record) => ({ ...record, waves, selectedIndex }));
}

/** Changes the list of saved plans, stores it and draws it. Answers whether it is stored. */
export function changeSavedPlans(edit: (plans: SavedPlan[]) => SavedPlan[]): boolean {
  return keep((record) => ({ ...record, favorites: edit(record.favorites) }));
}

function keep(edit: Parameters<typeof persistHoard>[0]): boolean {
  const stored = persistHoard(edit);
  if (!stored) showHoardStatus('Not stored on this phone. The change lasts until the app closes.', 'bad');
  else if (!state.hoard.stored) showHoardStatus('Plan is saved on this phone.');
  state.hoard.stored = stored;
  state.hoard.favorites = savedPlans();
  renderHoardPlan();
  return stored;
}

/** Shows what another tab has changed in the plans. */
export function showStoredHoard(): void {
  if (followHoard(state.hoard)) renderHoardPlan();
}

function readHoardWaveFields(): void {
  const wave = selectedHoardWave(state.hoard);
  const typed = defaultHoardWave({
    ...Object.fromEntries(
      NUMBER_FIELDS.map(([name, id]) => [name, field(id).value && latestNumberIn(field(id))]),
    ),
    aggro: fieldText('hoardAggro'),
    cleanup_loot: field('hoardCleanupLoot').checked,
  });
  Object.assign(wave, withUsualSizes(typed), { entries: wave.entries });
}

function writeHoardWaveFields(wave: HoardWave): void {
  for (const [name, id] of NUMBER_FIELDS) field(id).value = String(wave[name]);
  field('hoardAggro').value = wave.aggro === 'aggressive' ? 'aggressive' : 'passive';
  field('hoardCleanupLoot').checked = wave.cleanup_loot;
}

/** Draws the whole screen. */
export function renderHoardPlan(): void {
  const { waves, selectedIndex, favorites } = state.hoard;
  setText(byId('hoardPlanSummary'), planSummary());
  field('hoardMoveWaveEarlier').disabled = selectedIndex === 0;
  field('hoardMoveWaveLater').disabled = selectedIndex === waves.length - 1;
  renderWaveTabs();
  writeHoardWaveFields(selectedHoardWave(state.hoard));
  renderEntries(selectedHoardWave(state.hoard));
  renderHoardActors();
  const none = [{ value: '', label: '(none saved)' }];
  // Only the name in it is data, which the translator leaves alone by itself.
  const saved = favorites.map((plan) => ({ ...favoriteChoice(plan), data: false }));
  fillSelect(byId('hoardFavoriteSelect'), saved.length ? saved : none);
}

function planSummary(): string {
  const { waves, stored } = state.hoard;
  const empty = emptyWaveNumbers(waves).length;
  return [
    `${waves.length} wave(s) · ${hoardWaveTotal(...waves)} enemies`,
    empty && `${empty} empty`,
    stored && 'saved on this phone',
  ]
    .filter(Boolean)
    .join(' · ');
}

function editButton(properties: Parameters<typeof make>[1], edit: (wave: HoardWave) => unknown): HTMLElement {
  const button = make('button', { type: 'button', 'data-i18n-ui': true, ...properties });
  button.addEventListener('click', () => changeHoard(edit));
  return button;
}

const waveTitle = (at: number) => `Wave ${at + 1} (${hoardWaveTotal(state.hoard.waves[at]!)})`;

function renderWaveTabs(): void {
  const { waves, selectedIndex } = state.hoard;
  reconcile(byId('hoardWaveTabs'), [...waves.keys()], {
    key: String,
    create: (at) => editButton({}, () => Object.assign(state.hoard, { selectedIndex: at })),
    update(tab, at) {
      setText(tab, waveTitle(at));
      markPressed(tab, at === selectedIndex, 'picked');
    },
  });
}

/** An actor's id that breaks between its words where it is too long for the line. */
const breakingBetweenWords = (id: string) =>
  id.split('_').flatMap((word, at) => (at ? ['_', make('wbr'), word] : [word]));

function renderEntries({ entries }: HoardWave): void {
  const list = byId('hoardEntryRows');
  reconcile(list, entries, {
    key: ({ actor_id }) => actor_id,
    create: ({ actor_id: actor }) =>
      make(
        'div',
        { class: 'hoard-entry', role: 'group', 'aria-label': actor, 'data-i18n-skip': true },
        make('span', {}, ...breakingBetweenWords(actor), make('span')),
        editButton({ text: '−', 'aria-label': 'Fewer', 'data-repeats': true }, (wave) =>
          bumpHoardEntry(wave, actor, -1),
        ),
        editButton({ text: '+', 'aria-label': 'More', 'data-repeats': true }, (wave) =>
          bumpHoardEntry(wave, actor, 1),
        ),
        editButton({ text: '✕', 'aria-label': 'Remove from wave', class: 'danger' }, (wave) =>
          removeActorFromHoardWave(wave, actor),
        ),
      ),
    update: (row, { count }) => setText(row.querySelector('span > span'), ` ×\u00a0${count}`),
  });
  if (!entries.length)
    list.append(make('p', { class: 'note', text: 'No enemies yet. Search and tap an actor to add it.' }));
}

/** Binds the list from which actors are added. */
export function wireHoardActors(): void {
  const turnTo = (page: number) => {
    state.hoard.actorPage = page;
    byId('hoardActorRows').scrollTop = 0;
    renderHoardActors();
  };
  const search = () => {
    state.hoard.actorQuery = fieldText('hoardActorSearch');
    state.hoard.showAllActors = field('hoardShowAllActors').checked;
    turnTo(1);
  };
  showPager = createPager(byId('hoardActorPrev'), byId('hoardActorNext'), turnTo);
  byId('hoardActorSearch').addEventListener('input', search);
  byId('hoardShowAllActors').addEventListener('change', search);
}

function hoardActorSource(): string[] {
  const enemies = state.dev.categories.get('Characters');
  return enemies?.length && !state.hoard.showAllActors ? enemies : (state.dev.categories.get('All') ?? []);
}

/** Draws the page of actors that can be added. */
export function renderHoardActors(): void {
  const { actorQuery, actorPage, showAllActors, selectedIndex } = state.hoard;
  const source = hoardActorSource();
  const shown = pageOf(matchingActors(source, actorQuery), actorPage, PAGE_SIZE);
  drawActorButtons('hoardActorRows', shown.pageItems, { tap: addActor });
  showPager(shown);
  if (!source.length) {
    setText(byId('hoardActorSummary'), 'Actor catalog not loaded yet.');
    return;
  }
  const total = numberText(shown.total);
  const count = showAllActors ? `${total} all actors` : `${total} enemy actors`;
  const summary = `${count} · page ${shown.page}/${shown.totalPages} · tap to add to Wave ${selectedIndex + 1}`;
  setText(byId('hoardActorSummary'), summary);
}

function addActor(name: string): void {
  const count = Number(fieldText('hoardAddCount'));
  const listTop = () => byId('hoardActorRows').getBoundingClientRect().top;
  const before = listTop();
  changeHoard((wave) => {
    if (!addActorToHoardWave(wave, name, count)) {
      showHoardStatus('Wave limit: 60 enemies and 12 types.', 'warning');
      return;
    }
    // The wave itself is out of sight.
    const added = wave.entries.find(({ actor_id }) => actor_id === name)!;
    showHoardStatus(`${waveTitle(state.hoard.selectedIndex)} · ${name} × ${added.count}`, 'ok');
  });
  // The wave grows above the list. A second tap on the same spot must find the same actor.
  window.scrollBy(0, listTop() - before);
}
