import { all } from '../../shared/dom/elements';
import { focusOn } from '../../shared/dom/focus';
import { publish } from '../../shared/publish';
import { readMissing, untilThere } from '../../shared/read_until_there';
import { runSteps } from '../../shared/steps';
import { nextFrame } from '../../shared/time';

interface ShownStep {
  name: string;
  /** The tabs it is for; all when absent. */
  tabs?: readonly string[];
  run: (tab: string) => unknown;
}

const shownSteps: ShownStep[] = [];
/** Counts the tabs that were shown. */
let showings = 0;

/**
 * Has something done whenever one of these tabs is shown, such as loading its list.
 * Nobody waits for it, and a failure stays with its own step. One that answers false is done again for as long as the
 * user stays there. Steps run in the order in which they were added.
 */
export function whenTabShown(step: ShownStep): void {
  shownSteps.push(step);
}

/** The tab that holds an element; empty for none. */
export function tabOf(node: Element): string {
  return node.closest('.tab-panel')?.id.replace('tab-', '') ?? '';
}

/** Opens every fold around an element. */
export function uncover(node: HTMLElement): void {
  for (let parent = node.parentElement; parent; parent = parent.parentElement)
    if (parent instanceof HTMLDetailsElement) parent.open = true;
}

/** Shows a tab and starts what it needs. */
export function switchTab(tab: string): void {
  const panel = document.getElementById(`tab-${tab}`);
  if (!panel) return;
  // All tabs scroll in one area; another tab begins at its top.
  if (!panel.classList.contains('active')) panel.closest('.tab-shell')?.scrollTo(0, 0);
  const left = document.activeElement?.closest('.tab-panel');
  for (const other of all('.tab-panel')) other.classList.toggle('active', other === panel);
  // What was pressed there hides with its tab.
  if (left && left !== panel) focusOn(panel.querySelector<HTMLElement>('h2[tabindex]') ?? panel);
  for (const button of all('.tab-bar [data-tab]')) markButton(button, button.dataset.tab === tab);
  const showing = ++showings;
  readMissing();
  const wanted = shownSteps.filter((step) => !step.tabs || step.tabs.includes(tab));
  const steps = wanted.map((step) => [step.name, () => step.run(tab)] as const);
  runSteps(untilThere(steps, () => showing === showings));
}

function markButton(button: HTMLElement, shown: boolean): void {
  button.classList.toggle('active', shown);
  if (shown) button.setAttribute('aria-current', 'page');
  else button.removeAttribute('aria-current');
  // The task layout hides the bar, and the user can hide single buttons.
  if (!shown || button.hidden || document.body.classList.contains('qelt-workspace')) return;
  void nextFrame().then(() =>
    button.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: 'smooth' }),
  );
}

/** Binds the tab bar. */
export function wireTabs(): void {
  publish({ switchTab });
  for (const button of all('.tab-bar [data-tab]')) {
    button.addEventListener('click', () => switchTab(button.dataset.tab!));
  }
}
