import { all } from '../../shared/dom/elements';
import { switchTab } from './tabs';
import { workspace } from './workspace';

/** Shows the page that holds a panel: its tab, and in the task layout its section. */
export function openPageOf(panel: HTMLElement): void {
  const tab = panel.closest('.tab-panel')?.id.replace('tab-', '') ?? '';
  const section = workspace.sections[tab]?.find(({ panels }) =>
    panels?.includes(panel.dataset.qeltPanel ?? ''),
  );
  if (workspace.enabled) workspace.open(tab, section?.id);
  else switchTab(tab);
}

/** Opens every fold around an element. */
export function uncover(node: HTMLElement): void {
  for (let parent = node.parentElement; parent; parent = parent.parentElement)
    if (parent instanceof HTMLDetailsElement) parent.open = true;
}

/** Shows a panel wherever it stands. */
export function showPanel(id: string): void {
  const panel = document.querySelector<HTMLElement>(`[data-qelt-panel="${CSS.escape(id)}"]`);
  if (!panel) return;
  openPageOf(panel);
  workspace.revealPanel(panel);
  uncover(panel);
  panel.scrollIntoView({ block: 'start' });
}

/** Binds the buttons that lead to a panel elsewhere. */
export function wirePanelShortcuts(): void {
  for (const button of all('[data-open-panel]'))
    button.addEventListener('click', () => showPanel(button.dataset.openPanel!));
}
