import { all, byId } from '../../../shared/dom/elements';
import { markPressed } from '../../../shared/dom/press';
import { chooseSingly } from './name_list';
import { refresh } from './refresh';

/** The scopes that name one mission. */
const SINGLE_SCOPES = ['current', 'named'];

let replayWasShown = false;

const select = (id: string) => byId<HTMLSelectElement>(id);
const viewsOf = (element: HTMLElement) => element.dataset.missionViews!.split(' ');

/** Binds the switch between the panel's three views, and the choice of what to work on. */
export function wireViews(): void {
  for (const button of all('[data-mission-view-button]'))
    button.addEventListener('click', () => showView(button.dataset.missionViewButton!));
  select('missionScope').addEventListener('change', scopeChanged);
}

/** Shows the view that holds a control, for those who are about to point at it. */
export function revealControl(control: Element): void {
  const holder = control.closest<HTMLElement>('[data-mission-views]');
  if (holder?.hidden) showView(viewsOf(holder)[0]!);
}

function showView(view: string): void {
  for (const part of all('[data-mission-views]')) part.hidden = !viewsOf(part).includes(view);
  for (const button of all('[data-mission-view-button]'))
    markPressed(button, button.dataset.missionViewButton === view);
  fitSelection(view === 'practice');
  window.dispatchEvent(new CustomEvent('qelt-mission-view', { detail: view }));
}

/** A replay is about one mission, chosen by name. */
function fitSelection(single: boolean): void {
  const scope = select('missionScope');
  if (single && !replayWasShown) {
    replayWasShown = true;
    select('missionCampaignFilter').value = 'story';
    for (const id of ['missionTypeFilter', 'missionStateFilter']) select(id).value = 'all';
  }
  scope.closest('label')!.hidden = single;
  for (const option of scope.options) option.hidden = single && !SINGLE_SCOPES.includes(option.value);
  const dropped = chooseSingly(single);
  if (!single || (!dropped && scope.value === 'named')) return;
  scope.value = 'named';
  scopeChanged();
}

function scopeChanged(): void {
  byId('missionNamesLabel').hidden = select('missionScope').value !== 'named';
  void refresh();
}
