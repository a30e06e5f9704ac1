import { textOf } from '../../shared/text';

/** What goes to the game with a command. */
export type Payload = Record<string, unknown>;

/** A slot of the quick menu that is fired from the phone: its action and what is stored with it. */
interface QuickControl {
  action: string;
  payload: Payload;
}

/** What gives a command: a button marked `data-live`, or a slot of the quick menu. */
export type LiveControl = HTMLElement | QuickControl;

export const isQuickControl = (control: LiveControl): control is QuickControl => 'payload' in control;

/** Whether a button carries a mark such as "data-dev-risk". A slot of the quick menu carries none. */
export function buttonHasDataAttr(control: LiveControl, name: string): boolean {
  return !isQuickControl(control) && control.hasAttribute(name);
}

/** The id of the action that a control stands for. */
export function actionOf(control: LiveControl): string {
  return textOf(isQuickControl(control) ? control.action : control.dataset.action);
}

/** How a command ended. */
export interface Outcome {
  ok: boolean;
  /** The PC took the command, and the game has not carried it out yet. */
  queued: boolean;
  message: string;
  /** What the game answered; nothing when the command got no answer or was not sent. */
  data?: Payload;
}

/** What a screen adds to its commands. */
interface CommandFeature {
  /** What is sent along. A sentence thrown here is shown to the user, and nothing is sent. */
  payload?(action: string, control: LiveControl): Payload;
  /** Sends what the game needs first. A failure keeps the command back. */
  before?(action: string): Promise<void>;
  /** Shows on its own screen what came of the command. */
  after?(action: string, outcome: Outcome): void;
}

const features = new Map<string, CommandFeature>();

/**
 * Lets a screen take part in the commands whose ids begin with a text: "hoard_", "travel_to_map".
 * Each screen names its own from its `wire…` function; a command that nobody names is sent without a payload.
 */
export function addCommands(start: string, feature: CommandFeature): void {
  features.set(start, feature);
}

export function featureOf(action: string): CommandFeature {
  return [...features].find(([start]) => action.startsWith(start))?.[1] ?? {};
}

/** What is sent with a command. Throws a sentence for the user when a choice is missing. */
export function buildActionPayload(action: string, control: LiveControl): Payload {
  if (isQuickControl(control) && Object.keys(control.payload).length) return { ...control.payload };
  return featureOf(action).payload?.(action, control) ?? {};
}
