import { byId } from '../../shared/dom/elements';
import { setText } from '../../shared/dom/status_text';
import { bringToLight } from '../finder/finder_jump';
import { applyLayoutToolbarVisible } from '../panel_layout/view/preferences';
import { state } from '../state';
import { panel, type WalkthroughStep } from './tables/step';

const find = (selector: string) => document.querySelector<HTMLElement>(selector);

let previewing = false;

/** The element that a step lights now. */
export function resolveWalkthroughTarget({ targets }: WalkthroughStep): HTMLElement | undefined {
  return targets.map(find).find((target) => target?.checkVisibility()) ?? undefined;
}

/** Brings a step's target out from behind whatever hides it, and scrolls to it. The step's tab must be shown. */
export function prepareWalkthroughTarget(step: WalkthroughStep): void {
  previewItemDetail(Boolean(step.revealInvDetail));
  for (const other of (step.revealPanels ?? []).map(panel).map(find)) if (other) bringToLight(other);
  for (const target of step.targets.map(find)) {
    if (!target) continue;
    if (target.closest('.qelt-layout-toolbar')) applyLayoutToolbarVisible(true);
    bringToLight(target);
    if (target.checkVisibility()) break;
  }
}

/** Of a tall target the beginning says most. */
export function scrollWalkthroughTargetIntoView(target: HTMLElement): void {
  const tall = target.offsetHeight > innerHeight / 4;
  target.scrollIntoView({ block: tall ? 'start' : 'center', inline: 'nearest' });
}

/** Opens the inventory's detail pane for a tour, or closes it again. An item that the user selected stays. */
export function previewItemDetail(wanted: boolean): void {
  if (!wanted && !previewing) return;
  previewing = wanted;
  if (state.invSelectedEntry) return;
  byId('invDetail').classList.toggle('hidden', !wanted);
  const texts = {
    invDetailTitle: 'Selected item detail',
    invDetailMeta:
      'Opens when you click an equipped or backpack item. Tour preview shown so the controls are visible.',
  };
  for (const [id, text] of Object.entries(texts)) {
    byId(id).removeAttribute('data-i18n-skip');
    setText(byId(id), text);
  }
}
