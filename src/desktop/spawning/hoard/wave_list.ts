import { byId, fieldText, make } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { reconcile } from '../../../shared/dom/list';
import { onPress } from '../../../shared/dom/press';
import { setText } from '../../../shared/dom/status_text';
import {
  bumpHoardEntry,
  defaultHoardWave,
  emptyWaveNumbers,
  type HoardWave,
  hoardWaveTotal,
  insertWave,
  moveSelectedWave,
  removeActorFromHoardWave,
  removeSelectedWave,
  selectedHoardWave,
  WAVE_NUMBERS,
  type WaveNumber,
} from '../../../shared/game/wave_plan';
import { getFloat, getInt } from '../../shell/form';
import { state } from '../../state';
import { devActorLabel } from '../actors/actor_store';
import { showArena, storePlan, tell } from './hoard_run';
import { followHoardPlan, type HoardPlan, whenHoardPlanChanges } from './hoard_storage';

const OPTION_FIELDS: readonly [WaveNumber, id: string, read: typeof getInt][] = [
  ['distance', 'hoardWaveDistance', getFloat],
  ['spacing', 'hoardWaveSpacing', getFloat],
  ['scale', 'hoardWaveScale', getFloat],
  ['spawn_points', 'hoardSpawnPoints', getInt],
  ['burst', 'hoardBurstSize', getInt],
  ['stagger', 'hoardStagger', getFloat],
];

const field = (id: string) => byId<HTMLInputElement>(id);

/** Changes the plan, stores it and draws it. The options follow the selected wave, so they never land in another. */
export function changePlan(edit: (plan: HoardPlan) => unknown): void {
  const plan = state.hoardPlan;
  followHoardPlan(plan);
  const before = selectedHoardWave(plan);
  edit(plan);
  if (selectedHoardWave(plan) !== before) syncHoardEditFieldsFromSelected();
  storePlan();
  renderHoardWaveList();
}

/** An empty wave that is paced like the selected one. */
export const nextWave = (plan: HoardPlan) =>
  defaultHoardWave({ ...selectedHoardWave(plan), entries: [], distance: WAVE_NUMBERS.distance.usual });

/** Shows the waves, and binds their order and their options. */
export function wireWaveList(): void {
  syncHoardEditFieldsFromSelected();
  renderHoardWaveList();
  whenHoardPlanChanges(showStoredPlan);
  listen('click', {
    hoardAddWaveBtn: () => changePlan((plan) => insertWave(plan, nextWave(plan))),
    hoardMoveUpBtn: () => changePlan((plan) => moveSelectedWave(plan, -1)),
    hoardMoveDownBtn: () => changePlan((plan) => moveSelectedWave(plan, 1)),
    hoardApplyOptionsBtn: () => changePlan(applyOptions),
  });
  onPress(byId('hoardRemoveWaveBtn'), () =>
    changePlan((plan) => removeSelectedWave(plan, plan.selectedIndex)),
  );
}

function showStoredPlan(): void {
  if (!followHoardPlan(state.hoardPlan)) return;
  syncHoardEditFieldsFromSelected();
  showArena();
  renderHoardWaveList();
}

function syncHoardEditFieldsFromSelected(): void {
  const wave = selectedHoardWave(state.hoardPlan);
  for (const [name, id] of OPTION_FIELDS) field(id).value = String(wave[name]);
  field('hoardWaveAggro').value = wave.aggro;
  field('hoardAutoCleanup').checked = wave.cleanup_loot;
}

function applyOptions(plan: HoardPlan): void {
  const wave = selectedHoardWave(plan);
  for (const [name, id, read] of OPTION_FIELDS) {
    const { min, max, usual } = WAVE_NUMBERS[name];
    wave[name] = read(id, min, max, wave[name] || usual);
  }
  wave.aggro = fieldText('hoardWaveAggro') || 'passive';
  wave.cleanup_loot = field('hoardAutoCleanup').checked;
  syncHoardEditFieldsFromSelected();
  tell(`Wave ${plan.selectedIndex + 1} options updated.`, 'ok');
}

function planSummary(waves: readonly HoardWave[]): string {
  const [enemies, empty] = [hoardWaveTotal(...waves), emptyWaveNumbers(waves).length];
  const facts = [
    `${waves.length} ${waves.length === 1 ? 'wave' : 'waves'}`,
    `${enemies} ${enemies === 1 ? 'enemy' : 'enemies'}`,
    empty && `${empty} empty`,
  ];
  return facts.filter(Boolean).join(' · ');
}

/** Draws the waves in the order of the run. */
export function renderHoardWaveList(): void {
  const { waves, selectedIndex } = state.hoardPlan;
  setText(byId('hoardPlanSummary'), planSummary(waves));
  setText(byId('hoardRemoveWaveBtn'), waves.length > 1 ? 'Remove Wave' : 'Clear Wave');
  byId<HTMLButtonElement>('hoardMoveUpBtn').disabled = selectedIndex === 0;
  byId<HTMLButtonElement>('hoardMoveDownBtn').disabled = selectedIndex === waves.length - 1;
  reconcile(byId('hoardWaveList'), [...waves.keys()], {
    key: String,
    create: makeWaveRow,
    update: fillWaveRow,
  });
}

/** Selects a wave, and changes it. */
function changeWave(at: number, edit?: (wave: HoardWave) => void): void {
  changePlan((plan) => {
    plan.selectedIndex = at;
    edit?.(selectedHoardWave(plan));
  });
}

function makeWaveRow(at: number): HTMLElement {
  const heading = make(
    'button',
    { type: 'button', class: 'hoard-wave-head' },
    make('strong', { text: `Wave ${at + 1}` }),
    make('span'),
  );
  const row = make('div', { class: 'hoard-wave' }, heading, make('div', { class: 'hoard-chips' }));
  heading.addEventListener('click', () => changeWave(at));
  row.addEventListener('click', ({ target }) => (target as Element).closest('button') || changeWave(at));
  return row;
}

function fillWaveRow(row: HTMLElement, at: number): void {
  const { waves, selectedIndex } = state.hoardPlan;
  const { entries } = waves[at]!;
  const [heading, chips] = [...row.children] as [HTMLElement, HTMLElement];
  const size = `${entries.length} type(s) · ${hoardWaveTotal(waves[at]!)} total`;
  row.classList.toggle('selected', at === selectedIndex);
  heading.setAttribute('aria-pressed', String(at === selectedIndex));
  setText(heading.lastElementChild, entries.length ? size : 'empty — click actors below');
  reconcile(chips, entries, {
    key: ({ actor_id }) => actor_id,
    create: ({ actor_id }) => makeChip(at, actor_id),
    update(chip, { actor_id, count }) {
      setText(chip.firstElementChild, devActorLabel(actor_id));
      setText(chip.querySelector('b'), `×${count}`);
    },
  });
  if (!entries.length) chips.append(make('span', { class: 'muted-line', text: '(pick actors)' }));
}

function makeChip(at: number, actor: string): HTMLElement {
  const button = (text: string, title: string, edit: (wave: HoardWave) => void) => {
    const control = make('button', {
      type: 'button',
      text,
      title,
      'aria-label': title,
      'data-repeats': text !== '×',
    });
    control.addEventListener('click', () => changeWave(at, edit));
    return control;
  };
  return make(
    'div',
    { class: 'hoard-chip', role: 'group', 'aria-label': actor },
    make('span', { title: actor, 'data-i18n-skip': true }),
    button('−', 'Fewer', (wave) => bumpHoardEntry(wave, actor, -1)),
    make('b'),
    button('+', 'More', (wave) => bumpHoardEntry(wave, actor, 1)),
    button('×', 'Remove from wave', (wave) => removeActorFromHoardWave(wave, actor)),
  );
}
