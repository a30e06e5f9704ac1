import { fieldsOf, listOf } from '../../../shared/loose_data';
import { classicLayoutTour, classicMainTour } from './classic_tours';
import { afkTour, quickMenuTour } from './setup_tours';
import type { WalkthroughStep } from './step';
import { tabTours } from './tab_tips';
import { workspaceTours } from './workspace_tours';

/** Texts from the PC are written for one set of steps, which has this number. */
const LAYOUT_REVISION = 2;

export interface Tour {
  /** What the progress line and the log call it. */
  label: string;
  /** Its button in the chooser. */
  choice: string;
  /** What the log says when the user starts it. */
  started: string;
  steps: WalkthroughStep[];
}

type TourId = 'main' | 'layout' | 'quick-menu-setup' | 'afk';

/** Every tour of one layout: the full ones by their id, the tips by their tab. */
export interface TourTables {
  taskLayout: boolean;
  named: Record<TourId, Tour>;
  tabs: Record<string, Tour>;
}

/** Makes the tours for the task layout or the classic one. */
export function tourTables(taskLayout: boolean): TourTables {
  const { main, layout } = taskLayout
    ? workspaceTours()
    : { main: classicMainTour(), layout: classicLayoutTour() };
  const full = (label: string, steps: WalkthroughStep[]) => ({
    label,
    choice: label,
    started: `${label} walkthrough started.`,
    steps,
  });
  const tips = Object.entries(tabTours(taskLayout)).map(([tab, tour]) => [
    tab,
    { ...tour, started: `Tab walkthrough: ${tab}` },
  ]);
  return {
    taskLayout,
    named: {
      main: { ...full('App', main), label: 'App tour' },
      layout: full('Layout editor', layout),
      'quick-menu-setup': full('Quick Menu setup', quickMenuTour()),
      afk: full('AFK Lobby', afkTour()),
    },
    tabs: Object.fromEntries(tips),
  };
}

/** Takes newer titles and bodies of the full tours from the PC, and nothing else. Answers how many. */
export function applyTutorialCopy({ taskLayout, named }: TourTables, copy: unknown): number {
  const { layout_revision, layout, tours } = fieldsOf(copy);
  if (layout_revision !== LAYOUT_REVISION || layout !== (taskLayout ? 'workspace' : 'classic')) return 0;
  let replaced = 0;
  for (const [id, patches] of Object.entries(fieldsOf(tours))) {
    const steps = named[id.replace(/^workspace-/, '') as TourId]?.steps;
    for (const patch of listOf(patches).map(fieldsOf)) {
      const step = steps?.[Number(patch.index)];
      for (const field of ['title', 'body'] as const) {
        const text = patch[field];
        if (!step || typeof text !== 'string' || !text.trim()) continue;
        // Some copy still greets with the app's former name.
        step[field] = text === 'Welcome to QELT' ? 'Welcome to Varnokit' : text;
        replaced++;
      }
    }
  }
  return replaced;
}
