/*
 * Draws the waves of the hoard plan as rows with a chip for each actor, and turns presses on them
 * into edits of that plan. Edits go through changePlan, which takes over what another window
 * stored, then the typed options, and only then edits, stores and redraws. The plan is the one
 * object in the state, changed in place. Rows and chips hold a position and an actor id, and look
 * the wave up when pressed. A plan stored by another window is drawn by showStoredPlan, which
 * stores nothing itself.
 */
import { byId, make } from '../../../shared/dom/elements';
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
} from '../../../shared/game/wave_plan';
import { state } from '../../state';
import { devActorLabel } from '../actors/actor_store';
import { showArena, storePlan, tell } from './hoard_run';
import { followHoardPlan, type HoardPlan, whenHoardPlanChanges } from './hoard_storage';
import { checkWaveOptions, showWaveOptions, takeWaveOptions } from './wave_options';

/**
 * Changes the plan, stores it and draws it. What was typed into the options is taken over first, while the wave that it
 * was typed for is still the selected one. Whoever has something to tell of an edit tells it before or within `edit`,
 * never afterwards: a refusal to store it must have the last word.
 */
export function changePlan(edit: (plan: HoardPlan) => unknown): void {
  const plan = state.hoardPlan;
  // When another window has stored a plan, the fields are refilled before they are read. Otherwise
  // the next step could write one wave's options into another that is selected now.
  if (followHoardPlan(plan)) showWaveOptions(selectedHoardWave(plan));
  const before = selectedHoardWave(plan);
  takeWaveOptions(before);
  edit(plan);
  // The waves are compared as objects, so an edit within the same wave leaves the fields alone.
  if (selectedHoardWave(plan) !== before) showWaveOptions(selectedHoardWave(plan));
  storePlan();
  renderHoardWaveList();
}

/** An empty wave that is paced like the selected one. */
export const nextWave = (plan: HoardPlan) =>
  defaultHoardWave({ ...selectedHoardWave(plan), entries: [], distance: WAVE_NUMBERS.distance.usual });

/** Shows the waves, and binds their order and their options. */
export function wireWaveList(): void {
  // The fields must hold the selected wave before the first edit, since changePlan copies them
  // into it.
  showWaveOptions(selectedHoardWave(state.hoardPlan));
  renderHoardWaveList();
  whenHoardPlanChanges(showStoredPlan);
  listen('click', {
    // The new wave is made within the edit, after the typed options were taken over, so it gets
    // the pace just typed.
    hoardAddWaveBtn: () => changePlan((plan) => insertWave(plan, nextWave(plan))),
    hoardMoveUpBtn: () => changePlan((plan) => moveSelectedWave(plan, -1)),
    hoardMoveDownBtn: () => changePlan((plan) => moveSelectedWave(plan, 1)),
    hoardApplyOptionsBtn: applyOptions,
  });
  // The index is read within the edit too: by then the plan may have taken over another window's
  // waves.
  onPress(byId('hoardRemoveWaveBtn'), () =>
    changePlan((plan) => removeSelectedWave(plan, plan.selectedIndex)),
  );
}

/**
 * Does nothing when the plan has been followed already, for instance by an edit that came first.
 */
function showStoredPlan(): void {
  if (!followHoardPlan(state.hoardPlan)) return;
  showWaveOptions(selectedHoardWave(state.hoardPlan));
  showArena();
  renderHoardWaveList();
}

/**
 * A field without a number ends the press at the check, before the message and the edit. The edit
 * only refills the fields with what the wave now holds; changePlan would not, as the selected wave
 * stays the same object.
 */
function applyOptions(): void {
  checkWaveOptions();
  tell(`Wave ${state.hoardPlan.selectedIndex + 1} options updated.`, 'ok');
  changePlan((plan) => showWaveOptions(selectedHoardWave(plan)));
}

function planSummary(waves: readonly HoardWave[]): string {
  const [enemies, empty] = [hoardWaveTotal(...waves), emptyWaveNumbers(waves).length];
  const facts = [
    `${waves.length} ${waves.length === 1 ? 'wave' : 'waves'}`,
    `${enemies} ${enemies === 1 ? 'enemy' : 'enemies'}`,
    empty && `${empty} empty`,
  ];
  // Without empty waves the last fact is 0 and drops out: three waves of 12 enemies in all give "3
  // waves · 12 enemies".
  return facts.filter(Boolean).join(' · ');
}

/** Draws the waves in the order of the run. */
export function renderHoardWaveList(): void {
  const { waves, selectedIndex } = state.hoardPlan;
  setText(byId('hoardPlanSummary'), planSummary(waves));
  setText(byId('hoardRemoveWaveBtn'), waves.length > 1 ? 'Remove Wave' : 'Clear Wave');
  // With a single wave the first and the last position are both 0, so both buttons are disabled.
  byId<HTMLButtonElement>('hoardMoveUpBtn').disabled = selectedIndex === 0;
  byId<HTMLButtonElement>('hoardMoveDownBtn').disabled = selectedIndex === waves.length - 1;
  // Rows are keyed by position ("0", "1", "2"), not by wave. After a move the rows are filled
  // anew, and the position that their listeners hold stays right.
  reconcile(byId('hoardWaveList'), [...waves.keys()], {
    key: String,
    create: makeWaveRow,
    update: fillWaveRow,
  });
}

/** Selects a wave, and changes it. */
function changeWave(at: number, edit?: (wave: HoardWave) => void): void {
  changePlan((plan) => {
    // The selection moves only now, after the fields were taken over for the wave selected before.
    // Pressing + on wave 3 while wave 1 is selected keeps the typed options in wave 1, sets the
    // index to 2 and then raises the count in wave 3.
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
  // A click on a button bubbles up to the row. The buttons have listeners of their own, so without
  // this test one click would change the plan twice.
  row.addEventListener('click', ({ target }) => (target as Element).closest('button') || changeWave(at));
  return row;
}

function fillWaveRow(row: HTMLElement, at: number): void {
  const { waves, selectedIndex } = state.hoardPlan;
  const { entries } = waves[at]!;
  // Relies on the order in which makeWaveRow puts the two children.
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
    // Going through changeWave, a chip's button also selects the wave that the chip stands in.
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
