import { openDialog } from '../../../shared/dom/dialogs';
import { byId } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { showNotification } from '../shell/notifications';
import { type Theme, themeOf } from '../themes/theme_table';
import { changeTheme, isUnlocked, lockThemes, unlockTheme } from '../themes/themes';
import { PEOPLE, type Person } from './people';
import { disableBackground, enableBackground, isBackgroundShown } from './secret_backgrounds';

/** Clicks count together while each follows the last within this time. */
const CLICK_PAUSE = 3000;
const CLICKS = { firstSecret: 3, secondSecret: 5, reset: 10 };
const POPUP_SHOWN = 5000;
const TOAST_SHOWN = 2000;

let popupTimer: ReturnType<typeof setTimeout> | undefined;

/** Counts quick clicks, and begins anew after the last of them. */
function clickCounter(last: number): () => number {
  let count = 0;
  let clickedAt = 0;
  return () => {
    const goesOn = count < last && Date.now() - clickedAt < CLICK_PAUSE;
    clickedAt = Date.now();
    count = goesOn ? count + 1 : 1;
    return count;
  };
}

/** Binds the names in the credits, and the heart that locks the hidden themes again. */
export function wireEasterEggs(): void {
  for (const person of PEOPLE) {
    const onlyTheme = !person.picture && !person.videos;
    byId(`${person.id}-name`).addEventListener('click', onlyTheme ? themeEgg(person) : backgroundEgg(person));
  }
  const count = clickCounter(CLICKS.reset);
  byId('resetUnlocksHeart').addEventListener('click', () => {
    if (count() < CLICKS.reset) return;
    lockThemes();
    openDialog(byId('reset-unlocks-popup-overlay'));
  });
}

/** A name without a background gives its theme at once. */
function themeEgg(person: Person): () => void {
  const theme = themeOf(person.theme ?? null);
  const count = clickCounter(CLICKS.firstSecret);
  return () => {
    if (!isUnlocked(theme) && count() < CLICKS.firstSecret) return;
    if (isUnlocked(theme)) changeTheme(theme);
    reveal(theme);
  };
}

/** A name with a background shows that first. A click that hides it again doesn't count. */
function backgroundEgg(person: Person): () => void {
  const count = clickCounter(person.theme ? CLICKS.secondSecret : CLICKS.firstSecret);
  return () => {
    if (isBackgroundShown(person)) return disableBackground();
    const clicks = count();
    if (person.theme && clicks === CLICKS.secondSecret) reveal(themeOf(person.theme));
    else if (clicks >= CLICKS.firstSecret) enableBackground(person);
  };
}

function reveal(theme: Theme): void {
  if (isUnlocked(theme)) {
    showNotification('Theme already Unlocked', 'info', {
      replaceId: 'theme-already-unlocked-popup',
      durationMs: TOAST_SHOWN,
    });
    return;
  }
  unlockTheme(theme);
  const popup = byId<HTMLDialogElement>('theme-unlock-popup-overlay');
  setText(byId('themeUnlockLabel'), theme.label);
  openDialog(popup);
  clearTimeout(popupTimer);
  popupTimer = setTimeout(() => popup.close(), POPUP_SHOWN);
}
