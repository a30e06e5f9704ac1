/*
 * Takes the selected codes from the press of a send button to their delivery, with a question in
 * between. askForDelivery notes the order, checks the levels if asked to and stores the result as
 * the pending delivery; the confirm button takes it out and sends it, and cancelling drops it.
 * What is sent is thus what the question described, even if the form or the selection changes
 * meanwhile. At most one delivery waits for its answer.
 */
import { callHost } from '../../../bridges/desktop_contract';
import { all, byId } from '../../../shared/dom/elements';
import { focusOn, isAwaited, isInSight, leadTo } from '../../../shared/dom/focus';
import { letSettle, onPress } from '../../../shared/dom/press';
import { setText } from '../../../shared/dom/status_text';
import type { Player } from '../../../shared/players';
import { deliveryWhoLabel, serialActionByMode } from '../../players/scopes';
import { appendActivity } from '../../shell/activity';
import { boolFromSelect, getInt, setOutput } from '../../shell/form';
import { state } from '../../state';
import { sendSerialPayload, tellDelivery } from '../delivery/delivery';
import { MOST_COPIES } from '../delivery/delivery_text';
import { wireNamedPlayer } from '../delivery/named_player';
import { type Bl4CatalogEntry, bl4EntryId, bl4ValidSerialEntries } from './catalogue_model';
import { bl4SelectedEntries } from './catalogue_rows';
import { setBl4DeliveryStatus } from './catalogue_status';
import { type LevelCheck, preflightBl4LevelOverride, serialText } from './level_check';

/** A delivery as it was when its button was pressed. */
interface PendingDelivery extends LevelCheck {
  mode: string;
  receiver: string;
  party: readonly Player[];
  /** Who gets it, in words. */
  destination: string;
  /** How many rows were left out because their level can't be changed. */
  skipped: number;
  copies: number;
  overrideLevel: boolean;
  level: number;
}

/** The delivery that waits for its confirmation. */
let bl4PendingDelivery: PendingDelivery | undefined;
/** A newer request replaces one whose level check still runs. */
let lastRequest = 0;

async function askForDelivery(mode: string): Promise<void> {
  // If request 1 is still checking levels when request 2 starts, lastRequest is 2 and the first
  // one ends below without a question.
  const request = ++lastRequest;
  // An open question goes at once, so the old delivery can't be confirmed during the new check.
  showConfirmation(undefined);
  const chosen = bl4ValidSerialEntries(bl4SelectedEntries());
  if (!chosen.length) return setBl4DeliveryStatus('Select a BL4 code before delivery.');
  const cap = state.gameParameters.item_level_cap;
  // Read before the level check is awaited, so changes made to the form meanwhile don't reach this
  // order.
  const order = {
    mode,
    receiver: state.selectedTarget,
    party: state.players,
    destination: deliveryWhoLabel(mode),
    copies: getInt('bl4SerialCopies', 1, MOST_COPIES, 1),
    overrideLevel: boolFromSelect('bl4OverrideLevel'),
    level: getInt('bl4DeliveryLevel', 1, cap, cap),
  };
  const check = order.overrideLevel ? await preflightBl4LevelOverride(chosen, order.level) : { rows: chosen };
  if (!check.rows.length || request !== lastRequest) return;
  // With 5 codes chosen and 3 that passed, skipped is 2; the rows that passed take the place of
  // the full selection.
  showConfirmation({ ...order, ...check, skipped: chosen.length - check.rows.length });
  setBl4DeliveryStatus('Confirm delivery in the panel (no OS dialog).');
  leadTo(byId('bl4InlineConfirm'));
  if (isAwaited()) focusOn(byId('bl4InlineConfirmOk'));
  // After a long check, a click may still be meant for the send button that stood there.
  else letSettle(byId('bl4InlineConfirm'));
}

/** Puts the question in the place of the send buttons, or those back. */
function showConfirmation(pending: PendingDelivery | undefined): void {
  // State, buttons and text change together here, so the question shows exactly while a delivery
  // is pending.
  bl4PendingDelivery = pending;
  byId('bl4SendButtonRow').hidden = Boolean(pending);
  byId('bl4InlineConfirm').hidden = !pending;
  setText(byId('bl4InlineConfirmMessage'), pending ? question(pending) : '');
}

/** A code stays selected when the search or a filter hides it. */
function hiddenNote(rows: readonly Bl4CatalogEntry[]): string {
  const listed = new Set(state.bl4FilteredEntries.map(bl4EntryId));
  const hidden = rows.filter((row) => !listed.has(bl4EntryId(row))).length;
  return hidden ? `Hidden by the search or filters, and delivered too: ${hidden}.` : '';
}

/**
 * Needs at least one row, which askForDelivery has made sure of. Skipped codes go before the note
 * on unchecked levels, so with both just the first is told.
 */
function question({ rows, destination, copies, skipped, unchecked }: PendingDelivery): string {
  const asked =
    rows.length > 1
      ? `Deliver ${rows.length} selected BL4 codes to ${destination}?`
      : `Deliver "${rows[0]!.name || 'selected BL4 code'}" to ${destination}?`;
  // 3 codes with 4 copies each give 12 serials. A single copy gives false, which the filter below
  // drops.
  const counted = copies > 1 && `Copies: ${copies} each → ${rows.length * copies} total serials.`;
  const warning = skipped
    ? `${skipped} selected code(s) will be skipped because their level could not be changed.`
    : unchecked;
  return [asked, counted, hiddenNote(rows), warning && `\n${warning}`].filter(Boolean).join('\n');
}

/** Ends the question. Typing goes on in the search box at once, unless the user would not see it there. */
function closeConfirmation(): PendingDelivery | undefined {
  const pending = bl4PendingDelivery;
  // Brings the send buttons back first, as a hidden one couldn't take the focus.
  showConfirmation(undefined);
  void callHost('focusMainWindow');
  const search = byId('bl4SearchInput');
  const sendButton = document.querySelector<HTMLElement>(`[data-bl4-send-mode="${pending?.mode}"]`);
  focusOn(isInSight(search) ? search : (sendButton ?? search));
  return pending;
}

function confirmBl4InlineDelivery(): void {
  const pending = closeConfirmation();
  // The first press empties the pending delivery, so a second one finds nothing and sends nothing.
  if (pending) void deliverBl4SerialInBackground(pending);
}

function cancelBl4InlineDelivery(): void {
  closeConfirmation();
  setBl4DeliveryStatus('BL4 delivery cancelled.');
}

async function deliverBl4SerialInBackground(pending: PendingDelivery): Promise<void> {
  const { mode, rows, copies, destination, skipped } = pending;
  const output = byId('bl4Output');
  const total = rows.length * copies;
  setBl4DeliveryStatus(`Sending ${total} BL4 serial(s) to ${destination}...`);
  const summary = [
    'Sending BL4 code delivery:',
    `Action: ${serialActionByMode(mode)}`,
    `Destination: ${destination}`,
    `Selected codes: ${rows.length}`,
    `Copies: ${copies}`,
    `Total to deliver: ${total}`,
    ...rows.map(({ name }) => name || 'Selected BL4 code'),
    ...(skipped ? ['', `Skipped by level override: ${skipped}`] : []),
  ];
  setOutput(output, summary.join('\n'));
  appendActivity(
    `BL4 delivery: sending ${rows.length} code(s) × ${copies} via ${mode}${skipped ? `; skipped ${skipped}` : ''}.`,
  );
  // The whole order goes along as it was noted, and its rows are also turned into the text to
  // send.
  const reply = await sendSerialPayload({ ...pending, text: serialText(rows), output, label: 'BL4 Codes' });
  tellDelivery(reply, setBl4DeliveryStatus);
}

/** Binds the catalogue's delivery panel. */
export function wireCatalogueDelivery(): void {
  wireNamedPlayer('bl4');
  for (const button of all('[data-bl4-send-mode]'))
    onPress(button, () => askForDelivery(button.dataset.bl4SendMode!));
  // Fixed to 'local', while the buttons above take the mode from their own attribute.
  onPress(byId('bl4SpawnInBtn'), () => askForDelivery('local'));
  onPress(byId('bl4InlineConfirmOk'), confirmBl4InlineDelivery);
  onPress(byId('bl4InlineConfirmCancel'), cancelBl4InlineDelivery);
}
