import { all, byId } from '../../shared/dom/elements';
import { focusOn } from '../../shared/dom/focus';
import { revealDockedPanel } from '../panel_layout/panel_layout';
import { switchTab, uncover } from '../shell/tabs';
import { openPageOf } from '../workspace/panel_shortcuts';
import { workspace } from '../workspace/workspace';
import type { FinderEntry } from './finder_score';

/** How long what was found stays marked, in milliseconds. */
const FLASH = 1400;

const revealers: ((control: HTMLElement) => void)[] = [];

/** Lets a panel with views of its own show the one that holds a control, before the finder goes there. */
export function whenControlSought(revealControl: (control: HTMLElement) => void): void {
  revealers.push(revealControl);
}

/** Opens whatever covers a control within its tab: its section, its panel, the panel's view and the folds. */
export function bringToLight(control: HTMLElement): void {
  workspace.revealPanel(control.closest('[data-qelt-panel]'));
  for (const reveal of revealers) reveal(control);
  const closed = all('[data-opened-by][hidden]').filter((part) => part.contains(control));
  for (const { dataset } of closed) byId(dataset.openedBy!).click();
  uncover(control);
  // Its tile takes the height of what is open by now, and so moves nothing later.
  revealDockedPanel(control);
}

/** Goes to what was found: its page, everything folded around it, and the control itself. */
export function jump({ tab, section, panel, node }: FinderEntry): void {
  if (section !== undefined) {
    workspace.open(tab, section);
    return;
  }
  const home = document.querySelector<HTMLElement>(
    panel ? `[data-qelt-panel="${CSS.escape(panel)}"]` : `#tab-${tab}`,
  );
  if (panel && home) openPageOf(home);
  else switchTab(tab);
  const target = node?.isConnected ? node : home;
  if (!target) return;
  bringToLight(target);
  const control = controlIn(target);
  // Whoever presses Enter once more was only led there: the button itself would act at once.
  focusOn(control.matches('button') ? control.parentElement! : control);
  target.scrollIntoView({ block: 'start', behavior: 'smooth' });
  target.classList.add('app-finder-flash');
  setTimeout(() => target.classList.remove('app-finder-flash'), FLASH);
}

function controlIn(node: HTMLElement): HTMLElement {
  const inside =
    node instanceof HTMLLabelElement
      ? node.control
      : node.querySelector<HTMLElement>(':scope > [data-farming-feature]:enabled');
  return inside ?? node;
}
