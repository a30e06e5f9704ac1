/** What the classic item form tells its user. A page without the form lacks these elements; then nothing is shown. */
import { make, maybeById } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { updateDataStatusIndicator } from '../shell/data_status';

const STATUS_TIME = 4000;

const hideTimers = new WeakMap<HTMLElement, number>();

/** Shows a short message under a tool for a while. Those about files go to the page's header too. */
export function showStatus(
  elementId: string,
  message: string,
  type: 'success' | 'error' | 'warning',
  time = STATUS_TIME,
): void {
  if (elementId === 'fileStatus') updateDataStatusIndicator(message, type);
  const line = maybeById(elementId);
  if (!line) return;
  setText(line, message);
  line.className = `status ${type}`;
  line.hidden = false;
  const hide = () => {
    line.hidden = true;
  };
  clearTimeout(hideTimers.get(line));
  hideTimers.set(line, window.setTimeout(hide, time));
}

const TYPE_WARNINGS = {
  manufacturer:
    'Changing the manufacturer has reset the Type ID. Simple part IDs are context-dependent based on the Type ID, so you will need to select a new Type ID that matches your parts.',
  typeId:
    'Changing the item type will change what each simple part code refers to. Simple part IDs are context-dependent based on the Type ID.',
};

/** Warns that the item's plain part numbers now mean other parts. The warning stays until an item code is read. */
export function showTypeIdChangeWarning(changedField: keyof typeof TYPE_WARNINGS = 'typeId'): void {
  const warning = maybeById('typeIdWarning');
  if (!warning) return;
  const text = make('span', { text: TYPE_WARNINGS[changedField] });
  warning.replaceChildren('⚠️ ', make('b', { text: 'Warning:' }), ' ', text);
  warning.className = 'status warning';
  warning.hidden = false;
}
