import { all } from '../../shared/dom/elements';
import { switchTab } from './tabs';
import { workspace } from './workspace';

/** Shows a panel wherever it stands: its tab, its section, and whatever is folded around it. */
export function showPanel(id: string): void {
  const panel = document.querySelector<HTMLElement>(`[data-qelt-panel="${CSS.escape(id)}"]`);
  const tab = panel?.closest('.tab-panel')?.id.replace('tab-', '');
  if (!panel || !tab) return;
  const section = workspace.sections[tab]?.find(({ panels }) => panels?.includes(id));
  if (workspace.enabled && section) workspace.open(tab, section.id);
  else switchTab(tab);
  if (workspace.enabled) workspace.revealPanel(panel);
  for (let node = panel.parentElement; node; node = node.parentElement)
    if (node instanceof HTMLDetailsElement) node.open = true;
  panel.scrollIntoView({ block: 'start' });
}

/** Binds the buttons that lead to a panel elsewhere. */
export function wirePanelShortcuts(): void {
  for (const button of all('[data-open-panel]'))
    button.addEventListener('click', () => showPanel(button.dataset.openPanel!));
}
