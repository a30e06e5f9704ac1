import { all, make, maybeById } from '../../../shared/dom/elements';

type NotificationType = 'success' | 'error' | 'info';

interface Options {
  /** 0 keeps the toast until another one with its replace id comes. */
  durationMs?: number;
  replaceId?: string;
}

const FADE = 280;
const replaceable = new Map<string, { toast: HTMLElement; timer: number }>();

/** Shows a short message over the page. A new one takes the place of an older one with the same replace id. */
export function showNotification(
  message: string,
  type: NotificationType = 'success',
  { durationMs = 3000, replaceId }: Options = {},
): void {
  const toast = make('div', { class: 'notification', text: message, data: { type } });
  if (replaceId) {
    removeNotification(replaceId);
    toast.dataset.notificationReplaceId = replaceId;
  }
  // Screen readers only tell what enters a place that was there before.
  (maybeById('notifications') ?? document.body).append(toast);
  // Only a popover stands above an open dialog.
  toast.popover = 'manual';
  toast.showPopover?.();
  placeBelowOthers(toast);
  const timer = durationMs > 0 ? window.setTimeout(() => fade(toast), durationMs) : 0;
  if (replaceId) replaceable.set(replaceId, { toast, timer });
}

const GAP = 8;

/** Leaves the messages readable that are still there. None of them moves when another one goes. */
function placeBelowOthers(toast: HTMLElement): void {
  const others = all('.notification').filter((other) => other !== toast);
  if (!others.length) return;
  const top = Math.max(...others.map((other) => other.getBoundingClientRect().bottom)) + GAP;
  if (top + toast.offsetHeight <= innerHeight) toast.style.top = `${top}px`;
}

/** Takes the message with this replace id away; with a type only one of that type. */
export function removeNotification(replaceId: string, type?: NotificationType): void {
  const former = replaceable.get(replaceId);
  if (type && former?.toast.dataset.type !== type) return;
  clearTimeout(former?.timer);
  former?.toast.remove();
  replaceable.delete(replaceId);
}

function fade(toast: HTMLElement): void {
  toast.classList.add('fading');
  window.setTimeout(() => toast.remove(), FADE);
}
