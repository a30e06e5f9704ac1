import type { ActionData, ActionId, BoostScope, Payload } from '../../bridges/game_contract';
import type { ChosenPlayer } from '../../shared/chosen_player';
import { fieldText } from '../../shared/dom/elements';
import { textOf } from '../../shared/text';
import { state } from '../state';

/** A slot of the quick menu that is fired from the phone: its action and what is stored with it. */
interface QuickControl {
  action: ActionId;
  label: string;
  payload: Payload;
}

/** What gives a command: a button marked `data-live`, or a slot of the quick menu. */
export type LiveControl = HTMLElement | QuickControl;

export const isQuickControl = (control: LiveControl): control is QuickControl => 'payload' in control;

/** Whether a button carries a mark such as "data-dev-risk". A slot of the quick menu carries none. */
export function buttonHasDataAttr(control: LiveControl, name: string): boolean {
  return !isQuickControl(control) && control.hasAttribute(name);
}

/** The id of the action that a control stands for. A test holds the ids in the markup against the game's. */
export function actionOf(control: LiveControl): ActionId {
  return textOf(isQuickControl(control) ? control.action : control.dataset.action) as ActionId;
}

/** What users call a control. */
export const labelOf = (control: LiveControl) =>
  textOf(isQuickControl(control) ? control.label : control.textContent);

/** A command as it was pressed. What is chosen or typed afterwards, while something is asked or waited for, is not meant. */
export interface Order {
  control: LiveControl;
  action: ActionId;
  /** The chosen player. */
  receiver: ChosenPlayer;
  /** Whom boosts reach. */
  scope: BoostScope;
  /** What is sent along. */
  payload: Payload;
}

/** How a command ended. */
export interface Outcome {
  ok: boolean;
  /** The PC took the command, and the game has not carried it out yet. */
  queued: boolean;
  message: string;
  /** What the game answered; nothing when the command got no answer or was not sent. */
  data?: ActionData;
}

/** What a screen adds to its commands. */
interface CommandFeature {
  /** What is sent along. A sentence thrown here is shown to the user, and nothing is sent. */
  payload?(action: ActionId, control: LiveControl): Payload;
  /** Asks the user where something would be lost. False ends the press, and nothing is sent. */
  confirm?(order: Order): Promise<boolean>;
  /** Sends what the game needs first, and takes it out of what is sent along. A failure keeps the command back. */
  before?(payload: Payload): Promise<void>;
  /** Shows on its own screen what came of the command. */
  after?(outcome: Outcome, order: Order): void;
}

const features = new Map<ActionId, CommandFeature>();

/**
 * Lets a screen take part in commands. Each screen names its own from its `wire…` function, and no command
 * belongs to two; a command that nobody names is sent without a payload.
 */
export function addCommands(actions: readonly ActionId[], feature: CommandFeature): void {
  for (const action of actions) {
    if (features.has(action)) throw new Error(`The command "${action}" belongs to another screen already.`);
    features.set(action, feature);
  }
}

/** What the screen of a command adds to it. */
export const featureOf = (action: ActionId): CommandFeature => features.get(action) ?? {};

/** Takes down what a press asks for. Throws a sentence for the user when a choice is missing: that ends the press. */
export function orderOf(control: LiveControl): Order {
  const action = actionOf(control);
  const scope = fieldText('boostScope') as BoostScope;
  const payload = buildActionPayload(action, control);
  return { control, action, receiver: state.named.chosen, scope, payload };
}

/** What is sent with a command. Throws a sentence for the user when a choice is missing. */
export function buildActionPayload(action: ActionId, control: LiveControl): Payload {
  if (isQuickControl(control) && Object.keys(control.payload).length) return { ...control.payload };
  return featureOf(action).payload?.(action, control) ?? {};
}
