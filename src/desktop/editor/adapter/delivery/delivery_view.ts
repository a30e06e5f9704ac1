/*
 * Paints the delivery panel from one state object. A draw goes through the target section, the
 * serial preview and the send buttons, and ends with the status line if there is a notice. Nothing
 * is remembered between draws, so a change has to be made in the state first and then drawn.
 */
import { all, byId } from '../../../../shared/dom/elements';
import { fillSelect } from '../../../../shared/dom/select';
import { setLine, setText } from '../../../../shared/dom/status_text';
import type { Player } from '../../../../shared/players';
import { playerEntry, targetLabelFromValue, targetValue } from './game_routes';
import { type Notice, previewOf, type SerialChoice, shortSerial } from './serial_choice';

export interface DeliveryPanelState extends SerialChoice {
  players: Player[];
  /**
   * In the form that `targetValue` gives; empty when nobody is chosen.
   */
  selectedTarget: string;
  bridgeOnline: boolean;
  sending: boolean;
}

export const sendButtons = () => all<HTMLButtonElement>('[data-qelt-deliver-mode]');

/** Draws the panel. Without a notice the status line keeps its text. */
export function drawPanel(state: DeliveryPanelState, notice?: Notice): void {
  renderTargetSection(state);
  refreshPreview(state);
  for (const button of sendButtons()) {
    // Only the mode 'selected' needs a target, so the other buttons stay usable without one.
    // Sending disables them all, but the class marks just those that lack a target.
    const lacksTarget = button.dataset.qeltDeliverMode === 'selected' && !state.selectedTarget;
    button.disabled = lacksTarget || state.sending;
    button.classList.toggle('not-possible', lacksTarget);
  }
  if (notice) setLine(byId('qelt-delivery-status'), notice.text, notice.ok ? 'ok' : 'warning');
}

function renderTargetSection({ players, selectedTarget, bridgeOnline }: DeliveryPanelState): void {
  const bridge = bridgeOnline
    ? `Bridge: connected | players: ${players.length}`
    : 'Bridge: offline or unknown';
  setLine(byId('qelt-bridge-state'), bridge, bridgeOnline ? 'ok' : 'warning');
  const list = byId<HTMLSelectElement>('qelt-target-select');
  const prompt = {
    value: '',
    label: players.length ? 'Select target player' : 'No players loaded',
    ui: true,
  };
  // Index 2 and name "Ana" give the value "2 | Ana" and the label "Player 2: Ana". Without an
  // index both are "Ana".
  const entries = players.map((player) => ({
    value: targetValue(player),
    label: playerEntry(player),
    // Without its number a player's entry is the bare name.
    ui: playerEntry(player) !== player.name,
  }));
  fillSelect(list, [prompt, ...entries], selectedTarget);
  list.disabled = !players.length;
  const target = `Selected target: ${targetLabelFromValue(selectedTarget)}`;
  setLine(byId('qelt-target-display'), target, selectedTarget ? undefined : 'warning');
}

function refreshPreview(choice: SerialChoice): void {
  const { detected, pendingSerial, confirmedSerial } = choice;
  const preview = byId('qelt-serial-preview');
  const { text, ok } = previewOf(choice);
  setLine(preview.firstElementChild, text, ok ? undefined : 'warning');
  // The confirmed serial goes before the pending one, as in `previewOf`, so the line above speaks
  // of the serial that is shown.
  setText(preview.lastElementChild, confirmedSerial || pendingSerial);
  setText(byId('qelt-serial-count'), `${detected.length} detected serial${detected.length === 1 ? '' : 's'}`);
  byId('qelt-serial-select-wrap').hidden = detected.length < 2;
  // An option's value is the position in `detected`, not the serial, so it holds only as long as
  // that list does.
  const entries = detected.map(({ serial, labels }, at) => ({
    value: String(at),
    label: `${labels.join(', ')} | ${shortSerial(serial)}`,
    data: true,
  }));
  // A pending serial in second place gives "1". With no match it is "-1", which is no entry's
  // value.
  const chosen = String(detected.findIndex(({ serial }) => serial === pendingSerial));
  fillSelect(
    byId('qelt-serial-select'),
    [{ value: '', label: 'Choose which serial to send', ui: true }, ...entries],
    chosen,
  );
}
