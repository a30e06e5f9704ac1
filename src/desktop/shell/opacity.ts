import { callHost } from '../../bridges/desktop_contract';
import { byId } from '../../shared/dom/elements';
import { setText } from '../../shared/dom/status_text';
import { clamp } from '../../shared/text';

const SAVE_DELAY = 250;
let opacitySaveTimer: ReturnType<typeof setTimeout> | undefined;

const slider = () => byId<HTMLInputElement>('appOpacity');

/** A percentage between barely readable and solid; solid for what is no number. An empty text counts as 0. */
export function clampOpacityPercent(value: unknown): number {
  const percent = Math.round(Number(value));
  return Number.isNaN(percent) ? 100 : clamp(percent, 35, 100);
}

function setOpacityControl(value: unknown): number {
  const percent = clampOpacityPercent(value);
  slider().value = String(percent);
  setText(byId('appOpacityValue'), `${percent}%`);
  return percent;
}

/** Shows how see-through the PC's window is. */
export async function loadWindowSettings(): Promise<boolean> {
  const reply = await callHost('getWindowSettings');
  if (reply.ok) setOpacityControl((reply.opacity || 1) * 100);
  return reply.ok || reply.failure === 'missing';
}

async function saveWindowOpacity(): Promise<void> {
  clearTimeout(opacitySaveTimer);
  await callHost('setWindowOpacity', setOpacityControl(slider().value) / 100);
}

/** Binds the slider: the window follows while it moves, at the latest when it is released. */
export function wireOpacity(): void {
  slider().addEventListener('input', () => {
    setOpacityControl(slider().value);
    clearTimeout(opacitySaveTimer);
    opacitySaveTimer = setTimeout(saveWindowOpacity, SAVE_DELAY);
  });
  slider().addEventListener('change', saveWindowOpacity);
}
