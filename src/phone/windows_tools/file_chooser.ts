/*
 * Shows a dialog in which the user picks a file on the phone or walks through folders of the PC,
 * and turns the result into one promise. The phone picker and the PC browser write their messages
 * into the same list element and hand a finished file to the same take function. That function
 * settles the promise and closes the dialog; closing it in another way answers undefined.
 */
import { type ChosenFile, callPc, type MobileDesktopBridge, ON_PHONE } from '../../bridges/phone_bridge';
import { openDialog, showMessage } from '../../shared/dom/dialogs';
import { make } from '../../shared/dom/elements';
import { toBase64 } from '../../shared/platform/bytes';
import { errorText } from '../../shared/text';

/**
 * Applies to the raw bytes of a phone file. Base64 makes them a third larger, so 48 MB becomes 64
 * MB of text.
 */
const LARGEST_FILE = 48 * 1024 * 1024;
const TITLE = 'Choose a save or profile';
const NO_FOLDERS =
  'No save folders found on the PC. Open a file from your phone, or open a save once on Windows.';

type Pc = Pick<MobileDesktopBridge, 'call'>;
type Take = (file: ChosenFile) => void;
type Order = { operation: 'roots' } | { operation: 'list' | 'read'; path: string };

interface PcEntry {
  name: string;
  path: string;
  directory?: boolean;
}

/**
 * One shape for three operations: a read answers with the file itself, the others with rows.
 */
type PcAnswer = ChosenFile & { entries?: PcEntry[]; roots?: PcEntry[] };

/** Lets the user choose a file from the phone or from the PC's save folders; nothing when the user cancels. */
export function chooseFile(pc: Pc): Promise<ChosenFile | undefined> {
  return new Promise((resolve) => {
    const take: Take = (file) => {
      // A read can finish after the user has closed the dialog, and its file is then ignored.
      // Resolving comes before closing, because the close listener resolves with undefined and a
      // promise keeps its first result.
      if (dialog.open) resolve(file);
      dialog.close();
    };
    const list = make('div', { class: 'file-chooser-list', 'aria-live': 'polite' });
    const picker = phonePicker(list, take);
    const browse = pcBrowser(pc, list, take);
    const dialog: HTMLDialogElement = make(
      'dialog',
      { class: 'file-chooser', 'aria-label': TITLE },
      make('h2', { text: TITLE }),
      make('p', { class: 'muted', text: 'Open a file from your phone or your PC save folders.' }),
      make(
        'div',
        { class: 'buttons' },
        button('Phone files', () => picker.click()),
        button('PC save folders', () => browse({ operation: 'roots' })),
        button('Cancel', () => dialog.close(), { class: 'wide' }),
      ),
      list,
      picker,
    );
    // Runs after Cancel, the Escape key and take alike. After take, the resolve here has no
    // effect.
    dialog.addEventListener('close', () => {
      dialog.remove();
      resolve(undefined);
    });
    document.body.append(dialog);
    openDialog(dialog);
  });
}

function button(
  text: string,
  act: () => unknown,
  properties: Record<string, unknown> = {},
): HTMLButtonElement {
  const element = make('button', { type: 'button', text, ...properties });
  element.addEventListener('click', () => act());
  return element;
}

const line = (text: string, look: string) => make('p', { class: look, text });

function phonePicker(list: HTMLElement, take: Take): HTMLInputElement {
  const picker = make('input', { type: 'file', accept: '.sav,.yaml,.yml,.txt', hidden: true });
  picker.addEventListener('change', async () => {
    const file = picker.files?.[0];
    // Without this, choosing the same file again would fire no change event. The file is taken out
    // first, as clearing the value also empties files.
    picker.value = '';
    if (!file) return;
    if (file.size > LARGEST_FILE) return showMessage('Choose a file up to 48 MB.');
    try {
      const base64 = toBase64(new Uint8Array(await file.arrayBuffer()));
      // A browser reveals no real path for a picked file, so one is put together from ON_PHONE and
      // the name.
      take({ ok: true, name: file.name, path: ON_PHONE + file.name, folder: '', base64 });
    } catch (error) {
      list.replaceChildren(line(errorText(error), 'bad'));
    }
  });
  return picker;
}

/** Makes the function that shows a folder of the PC in the list, or takes one of its files. */
function pcBrowser(pc: Pc, list: HTMLElement, take: Take): (order: Order) => Promise<void> {
  let latest: Order;

  const entryButton = ({ name, path }: PcEntry, isFolder: boolean) =>
    isFolder
      ? button(`Folder: ${name}`, () => browse({ operation: 'list', path }))
      : button(name, () => browse({ operation: 'read', path }), { 'data-i18n-skip': true });

  // Roots are drawn as folders whatever their directory flag says, and without a way back, being
  // the top level. Elsewhere an entry lacking the flag counts as a file.
  const rows = ({ operation }: Order, entries: PcEntry[]): HTMLElement[] => {
    if (operation === 'roots')
      return entries.length ? entries.map((root) => entryButton(root, true)) : [line(NO_FOLDERS, 'muted')];
    const back = button('Save folders', () => browse({ operation: 'roots' }));
    return [back, ...entries.map((entry) => entryButton(entry, entry.directory === true))];
  };

  async function browse(order: Order): Promise<void> {
    latest = order;
    list.replaceChildren(line('Loading PC save folders…', 'muted'));
    // A rejected call becomes an answer with ok false, so both kinds of failure take the same path
    // below.
    const answer = await callPc<PcAnswer | undefined>(pc, '$pcFiles', order).catch(
      (error): PcAnswer => ({ ok: false, message: errorText(error) }),
    );
    // Tap folder A, then B: when A answers late, its order is no longer the latest and the answer
    // is dropped. Orders are compared as objects, so two taps on one folder also differ.
    if (order !== latest) return;
    if (!answer || answer.ok === false) list.replaceChildren(line(errorText(answer?.message), 'bad'));
    else if (order.operation === 'read') take(answer);
    else list.replaceChildren(...rows(order, answer.entries ?? answer.roots ?? []));
  }
  return browse;
}
