import { callHost, onHost } from '../../bridges/desktop_contract';
import { all, byId } from '../../shared/dom/elements';
import { listen } from '../../shared/dom/events';
import { publish } from '../../shared/publish';
import { holdStartNotices, releaseStartNotices } from '../maintenance/start_notices';
import { applyLayoutToolbarVisible } from '../panel_layout/view/preferences';
import { appendActivity } from '../shell/activity';
import { switchTab, tabOf } from '../shell/tabs';
import { workspace } from '../workspace/workspace';
import { drawCard, fillChoices, type TourRole } from './card';
import { isOptedOut, loadOptOut, markMainTutorialSeen, saveOptOut } from './seen';
import { clearWalkthroughSpotlight, placeWalkthroughSpotlight } from './spotlight';
import { applyTutorialCopy, type Tour, type TourTables, tourTables } from './tables/tours';
import { previewItemDetail } from './target';

let tours: TourTables;
/** The tour that is showing, and its step. */
let running: { tour: Tour; index: number; role: TourRole } | undefined;
/** The user has gone to work on the page. Nothing that he didn't ask for leads him elsewhere then. */
let atWork = false;

const optOutBox = () => byId<HTMLInputElement>('walkthroughDontShow');

/** Binds the tour's card, and every button that starts a tour. */
export function wireWalkthroughs(): void {
  tours = tourTables(workspace.enabled);
  const { main, ...others } = tours.named;
  fillChoices('walkthroughFullChoices', Object.values(others), pick);
  fillChoices('walkthroughTabChoices', Object.values(tours.tabs), pick);
  listen('click', {
    walkthroughHeaderBtn: reopenMainChooser,
    walkthroughReplayBtn: () => start(main),
    afkWalkthroughBtn: () => start(others.afk),
    devSpawnerWalkthroughBtn: () => startTabTutorial('dev-spawner'),
    hoardWalkthroughBtn: () => startTabTutorial('hoard-builder'),
    walkthroughNextBtn: () => move(1),
    walkthroughBackBtn: () => move(-1),
    walkthroughSkipBtn: () => endWalkthrough('skipped'),
  });
  for (const type of ['click', 'keydown'])
    addEventListener(type, ({ target }) => (atWork ||= !(target as Element).closest('dialog')), true);
  // Wherever the focus is, but after everybody else who has something to close.
  addEventListener('keydown', (event) => {
    const isTaken = event.defaultPrevented || (event.target as Element).closest('dialog');
    if (event.key === 'Escape' && !isTaken) endWalkthrough('skipped');
  });
  for (const button of all('#viewMenu [data-tour]'))
    button.addEventListener('click', () => {
      byId<HTMLDetailsElement>('viewMenu').open = false;
      start(tours.named[button.dataset.tour as keyof TourTables['named']]);
    });
  // Layout toolbars come and go.
  document.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest('.qelt-layout-walkthrough');
    if (button) startTabTutorial(tabOf(button));
  });
  onHost('onDataCatalogRefreshed', applyRemoteTutorialCopy);
  publish({
    qeltStartMainTutorial: ({ force = false } = {}) => (force ? start(main) : maybeStartWalkthrough()),
    qeltStartLayoutTutorial: () => start(others.layout),
    qeltStartQuickMenuSetupTutorial: () => start(others['quick-menu-setup']),
    qeltStartAfkTutorial: () => start(others.afk),
    qeltStartTabTutorial: startTabTutorial,
    qeltResetTutorials: () => {
      markMainTutorialSeen(false);
      start(main);
    },
  });
}

/** Takes over the newer tour texts that come with the PC's data. */
export async function applyRemoteTutorialCopy(): Promise<void> {
  const reply = await callHost('getTutorialCopy');
  const count = reply.ok ? applyTutorialCopy(tours, reply.data) : 0;
  if (count > 0) appendActivity(`Applied ${count} tutorial copy overlay(s) from ${reply.source || 'cache'}.`);
}

/** Starts the main tour, unless the user has turned it off or has already gone to work. */
export async function maybeStartWalkthrough(): Promise<void> {
  const optedOut = await loadOptOut();
  if (running) optOutBox().checked ||= optedOut;
  else if (!optedOut && !atWork) show(tours.named.main, 0, 'main');
}

/** Whether a tour is on the screen. */
export function isTourRunning(): boolean {
  return running !== undefined;
}

function start(tour: Tour, role: TourRole = tour === tours.named.main ? 'main' : 'single'): void {
  if (tour === tours.named.layout && !workspace.enabled) applyLayoutToolbarVisible(true);
  show(tour, 0, role);
  appendActivity(tour.started);
}

function startTabTutorial(tab: string): void {
  const tour = tab === 'quick-menu' ? tours.named['quick-menu-setup'] : tours.tabs[tab];
  if (tour) start(tour);
  else appendActivity(`No walkthrough for tab "${tab}" yet.`);
}

/**
 * Has the PC remember what the main tour's box says. One that the user has left alone changes nothing there, though the
 * tour was opened before the PC told its record.
 */
async function keepOptOut(): Promise<void> {
  const { checked, defaultChecked } = optOutBox();
  await saveOptOut(checked === defaultChecked ? await loadOptOut() : checked);
}

/** Picking ends the main tour, so what its box says is kept. */
function pick(tour: Tour): void {
  void keepOptOut();
  start(tour, 'picked');
}

function reopenMainChooser(): void {
  const { main } = tours.named;
  show(
    main,
    main.steps.findIndex(({ type }) => type === 'choices'),
    'main',
  );
}

function move(by: 1 | -1): void {
  if (!running) return;
  const { tour, index, role } = running;
  if (index + by === tour.steps.length) endWalkthrough('finished');
  else show(tour, index + by, role);
}

function show(tour: Tour, index: number, role: TourRole): void {
  const step = tour.steps[index]!;
  if (!running) {
    holdStartNotices();
    optOutBox().checked = optOutBox().defaultChecked = isOptedOut();
  }
  running = { tour, index, role };
  if (step.section) workspace.open(step.tab, step.section);
  else switchTab(step.tab);
  byId('walkthroughModal').classList.remove('hidden');
  drawCard(tour, index, role);
  void placeWalkthroughSpotlight(step);
}

function endWalkthrough(how: 'skipped' | 'finished'): void {
  if (!running) return;
  const { tour, role } = running;
  previewItemDetail(false);
  clearWalkthroughSpotlight();
  if (role === 'picked') {
    appendActivity(`${tour.label} ${how} — back to chooser.`);
    reopenMainChooser();
    return;
  }
  running = undefined;
  byId('walkthroughModal').classList.add('hidden');
  if (role === 'main') void keepOptOut();
  appendActivity(role === 'main' ? `App walkthrough ${how}.` : `${tour.label} ${how}.`);
  releaseStartNotices();
}
