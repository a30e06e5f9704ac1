import { all, byId, maybeById } from '../../../shared/dom/elements';
import { appendActivity } from '../../shell/activity';
import { boolFromSelect, getInt, getValue, setOutput, setTextValue } from '../../shell/form';
import { state } from '../../shell/state';
import { deliveryOutcome, sendSerialPayload } from './delivery';
import { MOST_COPIES } from './delivery_text';

/** Sends the pasted items to the players of a mode. */
async function sendBoostSerial(mode: string): Promise<void> {
  const output = maybeById('boostOutput');
  const text = getValue('boostSerialText');
  if (!text) return setOutput(output, 'Paste at least one serial before sending.');
  const cap = state.gameParameters.item_level_cap;
  const reply = await sendSerialPayload({
    mode,
    text,
    copies: getInt('boostSerialCopies', 1, MOST_COPIES, 1),
    overrideLevel: boolFromSelect('boostSerialOverride'),
    level: getInt('boostSerialLevel', 1, cap, cap),
    output,
    label: 'Serial Rewards',
  });
  if (reply.data) setOutput(output, deliveryOutcome(reply).text);
}

function clearSerials(): void {
  setTextValue(maybeById<HTMLTextAreaElement>('boostSerialText'), '');
  setOutput(maybeById('boostOutput'), 'Cleared local serial input.');
  appendActivity('Cleared Boosting serial input.');
}

/** Binds the panel "Give Items by Serial". */
export function wireGiveItems(): void {
  for (const button of all('[data-boost-serial-mode]'))
    button.addEventListener('click', () => sendBoostSerial(button.dataset.boostSerialMode!));
  byId('boostClearSerialsBtn').addEventListener('click', clearSerials);
}
