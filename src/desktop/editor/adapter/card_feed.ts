import { type CardReport, MOST_REPORTED } from '../../../bridges/editor_card';
import { maybeById } from '../../../shared/dom/elements';
import { LONGEST_SERIAL, serialsFromText } from '../../../shared/serial_text';
import { serializeQueue } from '../classic/form/serialize_queue';
import { isFromParent, postToParent } from '../shell/host_bridge';
import { textFromElement } from './outputs';

const PERIOD_MS = 200;
const OUTPUTS = ['finalOutputBase85', 'mi_finalOutputBase85', 'serializedOutput'];

/** Tells the page around the editor which items the shown tab has made, whenever that changes. */
export function startCardFeed(): void {
  let posted = '';
  // The builders write their outputs without any event.
  setInterval(() => {
    const qeltEditorCard = currentReport();
    const text = JSON.stringify(qeltEditorCard);
    if (text === posted) return;
    posted = text;
    postToParent({ qeltEditorCard });
  }, PERIOD_MS);
  window.addEventListener('message', (message) => {
    if (isFromParent(message) && message.data?.qeltEditorCardRequest) posted = '';
  });
}

function currentReport(): CardReport {
  const tab = document.querySelector('.tab-content.active');
  const shown = isSerializing() ? [] : OUTPUTS.filter((id) => tab?.contains(maybeById(id)));
  const serials = serialsFromText(shown.map(textFromElement).join('\n'));
  return {
    tab: tab?.id ?? '',
    serials: serials.filter(({ length }) => length <= LONGEST_SERIAL).slice(0, MOST_REPORTED),
  };
}

/** While the classic editor's queue works, the outputs still hold the item before. */
function isSerializing(): boolean {
  return serializeQueue.serializeCodeProcessing || serializeQueue.serializeCodeQueue.length > 0;
}
