import { all } from '../../shared/dom/elements';
import { focusOn } from '../../shared/dom/focus';
import { revealDockedPanel } from '../panel_layout/panel_layout';
import { switchTab, tabOf, uncover } from '../shell/tabs';
import { workspace } from './workspace';
import { sectionWith } from './workspace_routes';

/** Shows the page that holds a panel: its tab, and in the task layout its section. */
export function openPageOf(panel: HTMLElement): void {
  const tab = tabOf(panel);
  if (workspace.enabled) workspace.open(tab, sectionWith(tab, panel)?.id);
  else switchTab(tab);
}

/** Shows a panel wherever it stands. */
export function showPanel(id: string): void {
  const panel = document.querySelector<HTMLElement>(`[data-qelt-panel="${CSS.escape(id)}"]`);
  if (!panel) return;
  openPageOf(panel);
  workspace.revealPanel(panel);
  revealDockedPanel(panel);
  uncover(panel);
  focusOn(panel);
  panel.scrollIntoView({ block: 'start' });
}

/** Binds the buttons that lead to a panel elsewhere. */
export function wirePanelShortcuts(): void {
  for (const button of all('[data-open-panel]'))
    button.addEventListener('click', () => showPanel(button.dataset.openPanel!));
}
