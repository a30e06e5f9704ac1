import { byId } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { setText } from '../../../shared/dom/status_text';
import { refreshPanelsMenu } from '../panels_menu';
import type { TabLayout } from '../tab_layout';
import { wireNavTabs } from './nav_tabs';
import {
  applyCompactDensity,
  applyLayoutToolbarVisible,
  applyStoredPreferences,
  applyTextScale,
  bumpTextScale,
  viewPreferences,
} from './preferences';

const slider = (id: string) => byId<HTMLInputElement>(id);

/** Applies the stored view preferences, and binds the View menu. */
export function initViewChrome(): void {
  applyStoredPreferences();
  wireNavTabs();
  listen('click', {
    viewTextSmallerBtn: () => bumpTextScale(-1),
    viewTextLargerBtn: () => bumpTextScale(1),
    viewDensityBtn: () => applyCompactDensity(!viewPreferences.compact),
    viewToolbarBtn: () => applyLayoutToolbarVisible(!viewPreferences.toolbar),
  });
  listen('input', { viewTextScale: () => applyTextScale(slider('viewTextScale').valueAsNumber / 100) });
  const menu = byId<HTMLDetailsElement>('viewMenu');
  menu.querySelector('summary')!.addEventListener('click', ({ shiftKey }) => {
    byId('viewWipTabs').hidden = !shiftKey;
  });
  menu.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || !menu.open) return;
    event.preventDefault();
    menu.open = false;
    menu.querySelector('summary')!.focus();
  });
  mirrorOpacity(menu);
}

/** Lists the panels of the tab that is shown, or says that it has none. */
export function refreshViewPanelsSection(layout: TabLayout | undefined): void {
  byId('viewNoPanels').hidden = Boolean(layout);
  byId('viewPanels').hidden = !layout;
  if (layout) refreshPanelsMenu(byId('viewPanels'), layout);
}

/** The header's slider does the work; this one only moves it. */
function mirrorOpacity(menu: HTMLElement): void {
  const [own, header] = [slider('viewAppOpacity'), slider('appOpacity')];
  const follow = () => {
    own.value = header.value;
    setText(byId('viewAppOpacityValue'), `${header.value}%`);
  };
  menu.addEventListener('toggle', follow);
  header.addEventListener('input', follow);
  for (const type of ['input', 'change'])
    own.addEventListener(type, () => {
      header.value = own.value;
      header.dispatchEvent(new Event(type, { bubbles: true }));
    });
}
