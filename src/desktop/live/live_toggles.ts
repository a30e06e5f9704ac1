import { all, byId, maybeById } from '../../shared/dom/elements';
import { setLine, setText } from '../../shared/dom/status_text';
import { humanActionLabel, runAction } from '../shell/actions';
import { getFloat } from '../shell/form';
import type { GameStatus } from '../shell/game_status';
import { actionSucceeded, resultMessage, unwrapActionData } from '../shell/replies';
import {
  describeLiveToggles,
  inferToggleStateFromMessage,
  type LiveToggles,
  liveTogglesOf,
} from './live_toggles_model';

/** The command of each is its key with "_toggle". */
const BUTTONS = [
  { id: 'cxpToggleBtn', name: 'Combat XP Multiplier', key: 'cxp' },
  { id: 'instantDropsToggleBtn', name: 'Instant Drops', key: 'instant_drops' },
  { id: 'instantHoldsToggleBtn', name: 'Instant Holds', key: 'instant_holds' },
  { id: 'thirdPersonToggleBtn', name: 'Third Person', key: 'third_person' },
] as const;

let shown: LiveToggles = {};

/** Shows which effects are on. */
export function syncLiveModsFromStatus(status: GameStatus): void {
  show(liveTogglesOf(status));
}

function show(toggles: LiveToggles): void {
  const multiplier = toggles.cxp?.multiplier;
  const field = maybeById<HTMLInputElement>('cxpMultiplier');
  // What the user typed stays until the game has another one.
  const news = typeof multiplier === 'number' && multiplier !== shown.cxp?.multiplier;
  if (news && field && field !== document.activeElement) field.value = String(Math.round(multiplier));
  shown = toggles;
  for (const { id, name, key } of BUTTONS) markToggle(maybeById(id), name, shown[key]?.enabled === true);
  setLine(maybeById('liveModsStatus'), describeLiveToggles(shown), 'ok');
}

function markToggle(button: HTMLElement | null, name: string, on: boolean): void {
  setText(button, `${name}: ${on ? 'On' : 'Off'}`);
  button?.classList.toggle('is-on', on);
  button?.classList.toggle('danger', on);
}

/** Switches one effect over. */
async function runLiveModAction(action: string, payload: Record<string, unknown>): Promise<void> {
  const line = maybeById('liveModsStatus');
  setLine(line, `Sending ${humanActionLabel(action)}...`, 'warning');
  const reply = await runAction(action, payload, maybeById('boostOutput'), 20_000);
  // A reply tells of its own effect alone; the others are as they were.
  show({ ...shown, ...liveTogglesOf(unwrapActionData(reply)) });
  setLine(line, resultMessage(reply), actionSucceeded(reply) ? 'ok' : 'warning');
}

const combatXp = () => ({ multiplier: getFloat('cxpMultiplier', 1, 1_000_000, 1000) });

/** Whether the game's own toggles are on, by their number, as far as replies told. */
const gameToggles = new Map<string, boolean>();

/** Takes over what a reply says about the game's own toggle of this button, if it has one. */
export function noteGameToggle(button: HTMLElement, message: string): void {
  const toggle = button.dataset.devperkToggle;
  if (!toggle) return;
  gameToggles.set(toggle, inferToggleStateFromMessage(message, gameToggles.get(toggle) === true));
  updateDevperkToggleButtons();
}

/** Draws the game's own toggles. Some can't be read back from the game and never show as on. */
function updateDevperkToggleButtons(): void {
  for (const button of all('[data-devperk-toggle]')) {
    const { devperkToggle = '', devperkName = '', devperkUnverified } = button.dataset;
    if (devperkUnverified === undefined)
      markToggle(button, devperkName, gameToggles.get(devperkToggle) === true);
    else setText(button, `${devperkName} (state unverified)`);
  }
}

/** Binds the toggles. */
export function wireLiveToggles(): void {
  for (const { id, key } of BUTTONS)
    byId(id).addEventListener('click', () =>
      runLiveModAction(`${key}_toggle`, key === 'cxp' ? combatXp() : {}),
    );
  updateDevperkToggleButtons();
}
