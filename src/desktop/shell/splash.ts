import { addressOf } from '../../shared/addresses';
import { byId, maybeById } from '../../shared/dom/elements';
import { readStoredText, writeStoredText } from '../../shared/platform/storage';
import { openLink } from './links';

const DISMISSED = 'qelt.bootWelcome.dismissed.v2';
const FADE = 280;

/** Whether the user or the page's address asks for no welcome. */
function isUnwanted(): boolean {
  const switchedOff = new URLSearchParams(location.search).get('nosplash') === '1';
  return switchedOff || location.hash === '#nosplash' || readStoredText(DISMISSED) === '1';
}

/**
 * Ends the welcome that covers the page from its first paint: at once when nobody wants it, else when the user
 * closes it. Resolves when it is gone. It must not depend on any other step of the start.
 */
export function runBootSplash(): Promise<void> {
  const splash = maybeById<HTMLDialogElement>('qeltBootSplash');
  if (!splash) return Promise.resolve();
  return new Promise((resolve) => {
    let done = false;
    const leave = () => {
      if (done) return;
      done = true;
      if (splash.open) splash.close();
      // Closed, it would vanish at once. It fades beside the page, which can be used already.
      splash.setAttribute('open', '');
      splash.style.pointerEvents = 'none';
      splash.animate({ opacity: [1, 0] }, { duration: FADE, fill: 'forwards' });
      setTimeout(() => {
        splash.remove();
        resolve();
      }, FADE);
    };
    if (isUnwanted()) leave();
    else showWelcome(splash, leave);
  });
}

function showWelcome(splash: HTMLDialogElement, leave: () => void): void {
  const close = () => {
    if (byId<HTMLInputElement>('bootWelcomeDontShow').checked) writeStoredText(DISMISSED, '1');
    leave();
  };
  byId('bootWelcomeDiscordBtn').addEventListener('click', () => openLink(addressOf('community')));
  byId('bootWelcomeTipBtn').addEventListener('click', () => openLink(addressOf('support')));
  byId('bootWelcomeCloseBtn').addEventListener('click', close);
  splash.addEventListener('cancel', (event) => {
    event.preventDefault();
    close();
  });
  // Escape may close it without asking.
  splash.addEventListener('close', close);
  splash.removeAttribute('open');
  splash.showModal();
  byId('bootWelcomeCloseBtn').focus();
}
