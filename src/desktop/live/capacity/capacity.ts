import type { Payload } from '../../../bridges/game_contract';
import { byId } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { onPress } from '../../../shared/dom/press';
import { type LineKind, setLine } from '../../../shared/dom/status_text';
import { textOf } from '../../../shared/text';
import { delay } from '../../../shared/time';
import { runScopedPlayerAction } from '../../boosts/scoped_run';
import { untilWorkedOff } from '../../players/game_queue';
import { bridgeAction } from '../../shell/actions';
import { appendActivity } from '../../shell/activity';
import { getInt } from '../../shell/form';
import { runPanelAction, tellInLine } from '../panel_action';

const LARGEST = 999_999;

/** The times of automatic sizing, in milliseconds. */
const AUTO = { first: 250, pause: 2000, limit: 12_000, stopLimit: 8000 };

const line = () => byId('inventoryStatus');
const backpackSize = () => getInt('backpackSize', 1, LARGEST, 999);
const bankSize = () => getInt('bankSize', 1, LARGEST, 1500);

/** The sizes on the screen, as the game takes them. */
export function inventoryPayload(): Payload {
  return {
    enabled: true,
    backpack_size: backpackSize(),
    bank_size: bankSize(),
  };
}

/** What automatic sizing sends. Of a size that is being typed, it knows only the one before. */
const automatic: Payload = {};

/** Counts the changes of the check box: a loop belongs to one of them, and ends with the next. */
let generation = 0;

/** Sends the sizes again and again, so that players who load in get them. The log gets only news. */
async function keepApplyingSizes(current: () => boolean): Promise<void> {
  let logged = '';
  for (await delay(AUTO.first); current(); await delay(AUTO.pause)) {
    const { data } = await bridgeAction('auto_inventory_sizes', automatic, AUTO.limit);
    if (!current()) return;
    const applied = Number(data?.applied) > 0;
    const message = data
      ? textOf(data.message) || 'Automatic inventory sizing checked.'
      : 'Bridge offline / waiting for players for automatic inventory sizing.';
    setLine(line(), message, applied ? 'ok' : 'warning');
    if (applied || message !== logged) appendActivity(`auto_inventory_sizes: ${message}`);
    logged = message;
    // What comes after a pause must not wait behind hundreds of these.
    if (data?.queued) await untilWorkedOff(current);
  }
}

function announce(text: string, kind: LineKind): void {
  setLine(line(), text, kind);
  appendActivity(text);
}

async function toggleAutoInventory(box: HTMLInputElement): Promise<void> {
  if (box.checked) {
    // Without two sound sizes the press ends here, and nothing is on.
    box.checked = false;
    Object.assign(automatic, inventoryPayload());
    box.checked = true;
  }
  const own = ++generation;
  if (box.checked) {
    announce('Auto inventory enabled.', 'ok');
    return keepApplyingSizes(() => own === generation);
  }
  announce('Auto inventory disabled.', 'warning');
  await bridgeAction('auto_inventory_sizes', { ...automatic, enabled: false }, AUTO.stopLimit);
}

/** Binds the sizes of backpack and bank. */
export function wireCapacity(): void {
  const forChosen = 'set_backpack_bank_selected';
  onPress(byId('setInventorySelectedBtn'), () =>
    tellInLine(line(), forChosen, () => runScopedPlayerAction(forChosen, { payload: inventoryPayload() })),
  );
  onPress(byId('setInventoryAllBtn'), () =>
    runPanelAction('set_backpack_bank_all', inventoryPayload(), { line: line() }),
  );
  const box = byId<HTMLInputElement>('autoInventorySizes');
  listen('change', {
    autoInventorySizes: () => toggleAutoInventory(box),
    backpackSize: () => Object.assign(automatic, { backpack_size: backpackSize() }),
    bankSize: () => Object.assign(automatic, { bank_size: bankSize() }),
  });
}
