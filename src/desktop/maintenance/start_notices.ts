import type { ModDetection } from '../../bridges/desktop_contract';
import { openDialog } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { isTyping } from '../../shared/dom/focus';
import { letSettle } from '../../shared/dom/press';
import { setText } from '../../shared/dom/status_text';
import { delay } from '../../shared/time';
import { state } from '../state';
import { hideMobileAnnounceModal, showMobileAnnounceModal } from './pairing/announcement';
import { drawNotice, renderBoostUpdateNotice, suppressUpdateStrip } from './updates/notice_view';
import { updateNoticeInfo } from './updates/update_notice';
import { currentVersions } from './updates/versions_view';

const NO_LOADER =
  'rez2-mod-manager v0.3 was not detected. Install it from here or the Updates tab — the rest of the app still works offline.';

/** The start tells the user three things, one at a time: an update, a missing mod loader, the phone app. */
let held = true;
/** The user has gone to work on a notice. A further one would cover the progress and result, and waits for the next start. */
let busy = false;

const DISMISSING = '#startupUpdateDismissBtn, #startupRez2DismissBtn';

const updateDialog = () => byId<HTMLDialogElement>('startupUpdateModal');
const loaderDialog = () => byId<HTMLDialogElement>('startupRez2Modal');

/** Takes the notices off the screen while something else needs it, such as a tour. Open ones come back later. */
export function holdStartNotices(): void {
  held = true;
  if (updateDialog().open) state.deferredStartupUpdateInfo = currentVersions();
  if (loaderDialog().open) state.deferredStartupRez2Info = currentVersions();
  for (const dialog of [updateDialog(), loaderDialog()]) dialog.close();
  hideMobileAnnounceModal();
  suppressUpdateStrip(true);
  renderBoostUpdateNotice(currentVersions());
}

/** Lets the waiting notices have their turn: when the welcome is gone, and after a tour. */
export function releaseStartNotices(): void {
  held = false;
  suppressUpdateStrip(false);
  renderBoostUpdateNotice(currentVersions());
  void showNextNotice();
}

async function showNextNotice(): Promise<void> {
  // Whoever is in the editor's frame may be typing there.
  while (isTyping() || document.activeElement instanceof HTMLIFrameElement) await delay(1000);
  if (held || busy || updateDialog().open || loaderDialog().open) return;
  // The user may have dealt with the update while it waited.
  const notice = state.deferredStartupUpdateInfo && updateNoticeInfo(currentVersions());
  state.deferredStartupUpdateInfo = undefined;
  if (notice) {
    drawNotice('dialog', notice);
    open(updateDialog());
  } else if (state.deferredStartupRez2Info) {
    renderStartupRez2Modal(state.deferredStartupRez2Info);
    state.deferredStartupRez2Info = undefined;
  } else if (state.deferredMobileAnnounce) {
    state.deferredMobileAnnounce = false;
    void showMobileAnnounceModal();
  }
}

function renderStartupRez2Modal({ rez2, message }: ModDetection & { message?: string }): void {
  setText(byId('startupRez2Message'), rez2?.message || message || NO_LOADER);
  open(loaderDialog());
}

function open(dialog: HTMLDialogElement): void {
  dialog.classList.remove('hidden');
  // Whoever has just pressed something, as the button that closes another notice, didn't ask for this one.
  openDialog(dialog, dialog);
  letSettle(dialog);
}

/** Every button of the two dialogs closes its dialog before it acts. */
export function wireStartNotices(): void {
  for (const dialog of [updateDialog(), loaderDialog()]) {
    const closeOnButton = ({ target }: Event) => {
      const button = (target as Element).closest('button');
      if (!button) return;
      busy ||= !button.matches(DISMISSING);
      dialog.close();
    };
    dialog.addEventListener('click', closeOnButton, { capture: true });
    dialog.addEventListener('close', () => {
      dialog.classList.toggle('hidden', !dialog.open);
      void showNextNotice();
    });
  }
}
