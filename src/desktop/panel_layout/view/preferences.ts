import { all, byId } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { readStoredText, writeStoredText } from '../../../shared/platform/storage';
import { clamp } from '../../../shared/text';
import { pressSwitch } from '../chrome';

const TEXT_SCALE_KEY = 'qelt.uiTextScale';
const DENSITY_KEY = 'qelt.uiDensity.v1';
const TOOLBAR_KEY = 'qelt.layoutToolbar.visible.v1';

/** In percent, where the steps are exact. */
const TEXT_SIZE = { min: 85, max: 140, step: 5 };

/** What is in force, also where nothing can be stored. */
export const viewPreferences = { textPercent: 100, compact: false, toolbar: false };

/** Applies what the user chose last time. */
export function applyStoredPreferences(): void {
  applyTextScale(Number(readStoredText(TEXT_SCALE_KEY) || 1));
  applyCompactDensity(readStoredText(DENSITY_KEY) === 'compact');
  applyLayoutToolbarVisible(readStoredText(TOOLBAR_KEY) === '1');
}

/** Sets the size of the tabs' text; 1 is the usual one. */
export function applyTextScale(scale: number): void {
  const { min, max, step } = TEXT_SIZE;
  const percent = Number.isFinite(scale) ? clamp(Math.round((scale * 100) / step) * step, min, max) : 100;
  viewPreferences.textPercent = percent;
  document.documentElement.style.setProperty('--qelt-text-scale', String(percent / 100));
  writeStoredText(TEXT_SCALE_KEY, String(percent / 100));
  setText(byId('viewTextScaleValue'), `${percent}%`);
  byId<HTMLInputElement>('viewTextScale').value = String(percent);
}

/** One step larger or smaller. */
export function bumpTextScale(direction: 1 | -1): void {
  applyTextScale((viewPreferences.textPercent + direction * TEXT_SIZE.step) / 100);
}

/** Tightens or loosens the spacing of every tab. */
export function applyCompactDensity(compact: boolean): void {
  const density = compact ? 'compact' : 'comfortable';
  viewPreferences.compact = compact;
  document.body.classList.toggle('qelt-density-compact', compact);
  writeStoredText(DENSITY_KEY, density);
  pressSwitch(document, 'data-qelt-density-mode', density);
  for (const toggle of all('[data-qelt-density-toggle]')) {
    setText(toggle, compact ? 'Compact spacing: On' : 'Compact spacing: Off');
    toggle.setAttribute('aria-pressed', String(compact));
    toggle.title = compact
      ? 'Use comfortable panel and control spacing'
      : 'Tighten panel, page, and control spacing';
  }
}

/** Shows or hides the layout toolbar of every tab. */
export function applyLayoutToolbarVisible(visible: boolean): void {
  viewPreferences.toolbar = visible;
  document.documentElement.classList.toggle('qelt-show-layout-toolbar', visible);
  writeStoredText(TOOLBAR_KEY, visible ? '1' : '0');
  for (const toggle of all('[data-qelt-layout-toolbar-toggle]')) {
    setText(toggle, visible ? 'Layout toolbar: On' : 'Layout toolbar: Off');
    toggle.setAttribute('aria-pressed', String(visible));
  }
}
