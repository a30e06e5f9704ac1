/*
 * Puts a blank feedback form, with the app version filled in, on the clipboard when its button is
 * pressed, and tells the user how that went.
 */
import { copyToClipboard } from '../../shared/dom/clipboard';
import { showMessage } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { appVersionFromNative } from '../frame/android_host';

/** Binds the button that copies the questions for a feedback message. */
export function wireFeedback(): void {
  byId('copyFeedbackTemplate').addEventListener('click', copyTemplate);
}

async function copyTemplate(): Promise<void> {
  // Built anew on each press, so the version is the one the host reports at that moment.
  const template = feedbackTemplate(appVersionFromNative());
  const copied = await copyToClipboard(template);
  // When copying fails, the dialog carries the whole form, so the user can still take it from
  // there by hand.
  showMessage(
    copied
      ? 'Feedback template copied. Send it with screenshots to Pellwick in Discord.'
      : `Copy this feedback template:\n\n${template}`,
  );
}

const feedbackTemplate = (version: string) =>
  [
    'QELT MOBILE FEEDBACK',
    '',
    'Phone make/model:',
    'Android version:',
    `Varnokit Mobile version: ${version}`,
    'Desktop app version (if connected):',
    '',
    'Screen/feature:',
    'What I expected:',
    'What happened:',
    'Steps to reproduce:',
    'Does it happen every time? Yes / No / Sometimes',
    '',
    'Screenshots attached: Yes / No',
    'Anything else:',
  ].join('\n');
