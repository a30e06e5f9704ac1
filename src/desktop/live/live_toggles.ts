import { type ActionId, type GameStatus, type Payload, TIME_LIMITS } from '../../bridges/game_contract';
import { all, byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { setLine, setText } from '../../shared/dom/status_text';
import { runForNamedOrHost } from '../boosts/scoped_run';
import { humanActionLabel, runAction } from '../shell/actions';
import { addCommands, commandsFor } from '../shell/commands';
import { getFloat } from '../shell/form';
import { actionSucceeded, resultMessage, unwrapActionData } from '../shell/replies';
import {
  describeLiveToggles,
  inferToggleStateFromMessage,
  type LiveToggles,
  liveTogglesOf,
} from './live_toggles_model';
import { replyLine } from './panel_action';

/** The command of each is its key with "_toggle". */
const BUTTONS = [
  { id: 'cxpToggleBtn', name: 'Combat XP Multiplier', key: 'cxp' },
  { id: 'instantDropsToggleBtn', name: 'Instant Drops', key: 'instant_drops' },
  { id: 'instantHoldsToggleBtn', name: 'Instant Holds', key: 'instant_holds' },
  { id: 'thirdPersonToggleBtn', name: 'Third Person', key: 'third_person' },
] as const;

let shown: LiveToggles = {};
/** The multiplier as the game last told it. */
let told: number | undefined;

/** Shows which effects are on. */
export function syncLiveModsFromStatus(status: GameStatus): void {
  show(liveTogglesOf(status));
}

/** The game is off, and with it all effects. */
export function forgetLiveToggles(): void {
  show({});
  gameToggles.clear();
  updateDevperkToggleButtons();
}

/** Whether a button says otherwise than the game: a hotkey can undo a press before any reading has told of it. */
export function contradictsLiveToggles(status: GameStatus): boolean {
  const told = liveTogglesOf(status);
  return BUTTONS.some(({ key }) => told[key] && told[key].enabled !== shown[key]?.enabled);
}

function show(toggles: LiveToggles): void {
  const multiplier = toggles.cxp?.multiplier;
  const field = byId<HTMLInputElement>('cxpMultiplier');
  // What the user typed stays until the game has another one.
  if (typeof multiplier === 'number' && multiplier !== told) {
    told = multiplier;
    if (field !== document.activeElement) field.value = String(Math.round(multiplier));
  }
  shown = toggles;
  for (const { id, name, key } of BUTTONS) markToggle(byId(id), name, shown[key]?.enabled === true);
  setLine(byId('liveModsStatus'), describeLiveToggles(shown), 'ok');
}

/** Has a button say whether its effect is on. */
export function markToggle(button: HTMLElement, name: string, on: boolean): void {
  setText(button, `${name}: ${on ? 'On' : 'Off'}`);
  button.classList.toggle('is-on', on);
  button.classList.toggle('danger', on);
}

/** Switches one effect over. */
async function runLiveModAction(action: ActionId, payload: Payload): Promise<void> {
  const line = byId('liveModsStatus');
  setLine(line, `Sending ${humanActionLabel(action)}...`, 'warning');
  const reply = await runAction(action, payload, byId('boostOutput'), TIME_LIMITS.toggle);
  // A reply tells of its own effect alone; the others are as they were.
  show({ ...shown, ...liveTogglesOf(unwrapActionData(reply)) });
  setLine(line, ...replyLine(reply));
}

const combatXp = () => ({ multiplier: getFloat('cxpMultiplier', 1, 1_000_000, 1000) });

/** Whether the game's own toggles are on, by their number, as far as replies told. */
const gameToggles = new Map<string, boolean>();

/** Switches one of the game's own toggles, and takes over what the reply says about it. */
async function runGameToggle(action: ActionId, button: HTMLElement): Promise<void> {
  const reply = await runForNamedOrHost(action);
  if (!actionSucceeded(reply)) return;
  const toggle = button.dataset.devperkToggle ?? '';
  gameToggles.set(
    toggle,
    inferToggleStateFromMessage(resultMessage(reply), gameToggles.get(toggle) === true),
  );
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
  addCommands(commandsFor(['devperk_5', 'devperk_6'], runGameToggle));
  for (const { id, key } of BUTTONS)
    onPress(byId(id), () => runLiveModAction(`${key}_toggle`, key === 'cxp' ? combatXp() : {}));
  updateDevperkToggleButtons();
}
