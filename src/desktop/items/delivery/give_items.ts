import { all, byId } from '../../../shared/dom/elements';
import { keepCodesApart } from '../../../shared/dom/pasted_codes';
import { onPress } from '../../../shared/dom/press';
import type { LineKind } from '../../../shared/dom/status_text';
import { appendActivity, showResult } from '../../shell/activity';
import { boolFromSelect, getInt, getValue, setOutput, setTextValue } from '../../shell/form';
import { wouldBeLost } from '../../shell/page_losses';
import { actionSucceeded } from '../../shell/replies';
import { state } from '../../state';
import { sendSerialPayload, tellDelivery } from './delivery';
import { MOST_COPIES } from './delivery_text';

/** What was last sent, or came from another page, and is still there: nobody would miss it in the field. */
let settledText = '';

/** The codes that somebody has pasted and not sent. */
export function unsentCodes(): string {
  const text = getValue('boostSerialText');
  return text === settledText ? '' : text;
}

/** Puts serials from another page into the field, below the codes that are not sent yet. */
export function pasteSerials(serials: readonly string[]): void {
  const unsent = unsentCodes();
  const known = unsent.split(/\s+/);
  const text = [unsent, ...serials.filter((serial) => !known.includes(serial))].filter(Boolean).join('\n');
  setTextValue(byId<HTMLTextAreaElement>('boostSerialText'), text);
  if (!unsent) settledText = text;
}

/** Sends the pasted items to the players of a mode. */
async function sendBoostSerial(mode: string): Promise<void> {
  const output = byId('boostOutput');
  const text = getValue('boostSerialText');
  if (!text) return show('Paste at least one serial before sending.', 'warning');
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
  if (actionSucceeded(reply) || reply.unanswered) settledText = text;
  // What was refused before it reached the game has been told in the same places.
  if (reply.data || reply.unanswered) tellDelivery(reply, show);
}

function show(text: string, kind: LineKind): void {
  setOutput(byId('boostOutput'), text);
  showResult(text, kind);
}

function clearSerials(): void {
  setTextValue(byId<HTMLTextAreaElement>('boostSerialText'), '');
  setOutput(byId('boostOutput'), 'Cleared local serial input.');
  appendActivity('Cleared Boosting serial input.');
}

/** Binds the panel "Give Items by Serial". */
export function wireGiveItems(): void {
  keepCodesApart(byId<HTMLTextAreaElement>('boostSerialText'));
  for (const button of all('[data-boost-serial-mode]'))
    onPress(button, () => sendBoostSerial(button.dataset.boostSerialMode!));
  byId('boostClearSerialsBtn').addEventListener('click', clearSerials);
  wouldBeLost(() => (unsentCodes() ? 'The codes pasted into Give Items by Serial have not been sent.' : ''));
}
