/*
 * Runs the floating panel that sends a built item into the running game. Handlers work out changes
 * to one shared `state` and hand them to `update`, which merges and redraws. Serials are read from
 * the tab in sight, first as a preview and again at the moment of sending; players and the target
 * come from the game's status replies, with the user's own pick kept apart in `picked`. A delivery
 * goes from pressed button through a fresh serial, target, level and, where needed, a question, to
 * the game.
 */
import { unansweredMessage } from '../../../../bridges/game_contract';
import { copyToClipboard } from '../../../../shared/dom/clipboard';
import { confirmAction } from '../../../../shared/dom/dialogs';
import { all, byId, fieldText, maybeById } from '../../../../shared/dom/elements';
import { listen } from '../../../../shared/dom/events';
import { onPress } from '../../../../shared/dom/press';
import { wasNotSent } from '../../../../shared/outcome';
import { targetName } from '../../../../shared/players';
import { errorText } from '../../../../shared/text';
import { keepDelivered } from '../../trueforge/handoff/unkept_items';
import { isShown, trueforgeInstances } from '../../trueforge/instances';
import { checkItemNumbers } from '../../trueforge/output/item_fields';
import { renewShownSerial } from '../../trueforge/output/serial_field';
import { textFromElement } from '../outputs';
import { type DeliveryPanelState, drawPanel, sendButtons } from './delivery_view';
import { askGame, deliveryNotice, type PickedTarget, partyOf, targetLabelFromValue } from './game_routes';
import { makeDeliveryPanelDraggable } from './panel_place';
import {
  CHOOSE_ONE,
  currentLevel,
  detectSerials,
  NO_CHOICE,
  NOTHING_TO_SEND,
  type Notice,
  serialValidationMessage,
  success,
  warning,
} from './serial_choice';

const FIRST_STATUS_MS = 200;
const FIRST_DETECTION_MS = 600;
const NO_TARGET = 'Select a target player first.';

const DESTINATIONS = {
  selected: { label: 'selected player' },
  all: { label: 'all players' },
  nonhost: { label: 'non-host players' },
};
type Mode = keyof typeof DESTINATIONS;

/**
 * Empties the party and the target when the game can't be reached. `picked` is left alone, so the
 * next good status can find the chosen player again.
 */
const OFFLINE = { bridgeOnline: false, players: [], selectedTarget: '' };
const state: DeliveryPanelState = { ...NO_CHOICE, ...OFFLINE, sending: false };
/** The target that the user has chosen, if he has: the game's selection wanders, and queued choices come late. */
let picked: PickedTarget | undefined;

/** What a field on the tab in sight holds. The others may still show earlier items, and other levels. */
const shownText = (id: string) => (maybeById(id)?.closest('.tab-content.active') ? textFromElement(id) : '');

/**
 * The one way to change `state`: it is altered in place, never replaced, and then drawn. Empty
 * `changes` with a notice only tells the user something.
 */
function update(changes: Partial<DeliveryPanelState>, notice?: Notice): void {
  drawPanel(Object.assign(state, changes), notice);
}

/** Puts the floating panel on the page that sends a built item into the running game. */
export function installPanel(): void {
  // Appending the template's content moves it into the page, so the panel can be looked up only
  // after this, and the template is empty afterwards.
  byId('lowerEdge').append(byId<HTMLTemplateElement>('qelt-delivery-template').content);
  const panel = byId('qelt-delivery-panel');
  update({});
  makeDeliveryPanelDraggable(panel);
  listen('click', {
    'qelt-target-refresh': bridgeStatus,
    'qelt-status-refresh': bridgeStatus,
    'qelt-serial-refresh': refreshDetectedSerials,
    // Whoever opens the panel has built something since it last looked.
    'qelt-delivery-toggle': () => state.detected.length || refreshDetectedSerials(),
    'qelt-serial-confirm': confirmPendingSerial,
    'qelt-serial-copy': copyConfirmedSerial,
  });
  listen('change', { 'qelt-target-select': setTarget, 'qelt-serial-select': chooseSerial });
  for (const button of sendButtons()) onPress(button, () => deliver(button.dataset.qeltDeliverMode as Mode));
  // Edits inside the panel, such as the number of copies, don't touch the item and so don't make
  // its serial stale.
  const edited = ({ target }: Event) => panel.contains(target as Node) || markPreviewStale();
  // Listening in the capture phase hears an edit even if a handler further down stops the event.
  for (const type of ['input', 'change']) document.addEventListener(type, edited, true);
  // What the panel announces is what it would send.
  const followTab = new MutationObserver(() => update(detectSerials(shownText)));
  // Tabs are shown and hidden by their class. The earlier state isn't passed on here, so a choice
  // made on one tab isn't carried over to the next.
  for (const tab of all('.tab-content')) followTab.observe(tab, { attributeFilter: ['class'] });
  setTimeout(bridgeStatus, FIRST_STATUS_MS);
  setTimeout(refreshDetectedSerials, FIRST_DETECTION_MS);
}

async function bridgeStatus(): Promise<void> {
  try {
    const { ok, message, status } = await askGame('status');
    if (!ok) return update(OFFLINE, warning(message || 'SDK bridge is offline.'));
    // `picked` is read after the reply has come, so a choice made while the request was under way
    // already counts.
    const party = partyOf(status, picked);
    const selected = picked ? targetName(party.selectedTarget) : status?.selected_player;
    update(
      { ...party, bridgeOnline: true },
      success(
        `Bridge online. Selected: ${selected || 'no selected player'} | Players: ${party.players.length}`,
      ),
    );
  } catch (error) {
    update(OFFLINE, warning(`SDK bridge status failed: ${errorText(error)}`));
  }
}

async function setTarget(): Promise<void> {
  const selectedTarget = fieldText('qelt-target-select');
  const mine = { target: selectedTarget, party: state.players };
  // Set before the request, so that a status reply arriving meanwhile respects the new choice. The
  // party goes with it because a player's seat number can change later.
  picked = mine;
  update({ selectedTarget }, selectedTarget ? success('Updating selected target...') : warning(NO_TARGET));
  if (!selectedTarget) return;
  // A rejected request becomes an ordinary failed reply, so both kinds of failure pass the same
  // check for a newer choice below.
  const { ok, message, status } = await askGame('target', { target_player: selectedTarget }).catch(
    (error) => ({
      ok: false,
      message: `Target update failed: ${errorText(error)}`,
      status: undefined,
    }),
  );
  // Compares identity, not value: each choice makes a new object, so the late reply to an older
  // choice is dropped even if the same player was picked twice.
  if (picked !== mine) return;
  if (!ok) return update({}, warning(message || 'Target update failed.'));
  update(
    status?.players ? { ...partyOf(status, picked), bridgeOnline: true } : {},
    success(message || `Selected target: ${targetLabelFromValue(selectedTarget)}`),
  );
}

async function refreshDetectedSerials(): Promise<void> {
  // Must finish before the outputs are read, or the detection would see the serial from before the
  // renewal.
  await renewShownSerial();
  const choice = detectSerials(shownText);
  const problem = choice.detected.length ? CHOOSE_ONE : 'No serial detected. Build or select an item first.';
  update(
    choice,
    choice.confirmedSerial
      ? success('Serial detected and confirmed. You can send it now.')
      : warning(problem),
  );
}

function chooseSerial(): void {
  const place = fieldText('qelt-serial-select');
  // The field holds a position in `detected` as text. '0' is truthy and picks the first serial,
  // while '' must be caught before `Number` turns it into 0.
  const pendingSerial = (place && state.detected[Number(place)]?.serial) || '';
  // Choosing takes back any earlier confirmation, so copying needs a new one; sending settles the
  // pending serial by itself.
  update(
    { pendingSerial, confirmedSerial: '', stale: false },
    warning(pendingSerial ? 'Selected serial. Send can confirm it automatically.' : CHOOSE_ONE),
  );
}

function confirmPendingSerial(): void {
  const problem = serialValidationMessage(state.pendingSerial);
  if (problem) update({}, warning(problem));
  else
    update(
      { confirmedSerial: state.pendingSerial, stale: false },
      success('Serial confirmed and ready to send.'),
    );
}

async function copyConfirmedSerial(): Promise<void> {
  const problem = serialValidationMessage(state.confirmedSerial);
  if (problem) return update({}, warning(problem));
  const copied = await copyToClipboard(state.confirmedSerial);
  update(
    {},
    copied ? success('Copied the confirmed item serial.') : warning('Copy failed: the clipboard refused it.'),
  );
}

function markPreviewStale(): void {
  // Only the first edit after a confirmation redraws; `stale` then stops the rest, so typing
  // doesn't repeat the notice.
  if (state.confirmedSerial && !state.stale)
    update({ stale: true }, warning('Serial may be stale - send will re-check the latest editor output.'));
}

/** The builders rewrite their outputs without a word, so what is sent is read now and not from the preview. */
function prepareSerialForDelivery(): string {
  // Passing `state` lets the user's pending choice decide between several serials. If that serial
  // has gone, the result is empty and nothing is sent.
  const choice = detectSerials(shownText, state);
  const settled =
    choice.detected.length === 1
      ? 'Detected and confirmed one serial for delivery.'
      : 'Selected serial confirmed for delivery.';
  const problem =
    choice.detected.length > 1
      ? 'Multiple @U serials detected. Choose one, then send again.'
      : NOTHING_TO_SEND;
  update(choice, choice.confirmedSerial ? success(settled) : warning(problem));
  return choice.confirmedSerial;
}

async function deliver(mode: Mode): Promise<void> {
  // Comes before the serial is read, so that the numbers of the builders in sight are checked
  // first.
  for (const builder of trueforgeInstances.filter(isShown)) checkItemNumbers(builder);
  const copies = Number(fieldText('qelt-serial-copies'));
  // A press during a running delivery gets an empty serial and ends here, without touching the
  // notice or the choice.
  const serial = state.sending ? '' : prepareSerialForDelivery();
  if (!serial) return;
  if (mode === 'selected' && !state.selectedTarget) return update({}, warning(NO_TARGET));
  const level = currentLevel(shownText, serial);
  // Level, target and copies are fixed before the question is asked, so a status reply or an edit
  // while the dialog is open doesn't alter the order.
  const order = { mode, serial, copies, level, target_player: state.selectedTarget };
  const destination = DESTINATIONS[mode].label;
  const message =
    copies > 1
      ? `Send this generated item (${copies} copies) to ${destination}?`
      : `Send this generated item to ${destination}?`;
  // One copy to the selected player goes out unasked; two copies, or any number to a group, need a
  // yes.
  if ((mode !== 'selected' || copies > 1) && !(await confirmAction({ message, action: 'Send' }))) return;
  update({ sending: true }, success(copies > 1 ? `Sending item (${copies} copies)...` : 'Sending item...'));
  try {
    const reply = await askGame('deliver', order);
    if (reply.ok) keepDelivered(serial);
    // A failed reply keeps the choice for another try. A queued one counts as ok here and clears
    // it, though its notice is no success.
    update({ ...(reply.ok && NO_CHOICE), sending: false }, deliveryNotice(reply));
  } catch (error) {
    // Failure is claimed only for a request that never went out. Otherwise the item may have
    // arrived, and the message must leave that open.
    const problem = wasNotSent(error) ? `Delivery failed: ${errorText(error)}` : unansweredMessage('');
    update({ sending: false }, warning(problem));
  }
}
