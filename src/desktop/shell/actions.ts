import { callHost, type HostReply } from '../../bridges/desktop_contract';
import {
  type ActionData,
  type ActionId,
  type ActionReply,
  gaveUpWaiting,
  isGameReply,
  type Payload,
  TIME_LIMITS,
  unansweredMessage,
} from '../../bridges/game_contract';
import { originalText } from '../../i18n/page_translator';
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { textOf } from '../../shared/text';
import { requestBackpackPassword } from './action_dialogs';
import { appendActivity, showResult } from './activity';
import { setOutput } from './form';
import { describeReply, outcomeOf, resultMessage, unwrapActionData } from './replies';
import { shellState } from './state';

let answered = 0;

/** How many commands were answered so far. A status that was asked for before the latest may not know what came of it. */
export const commandsAnswered = () => answered;

/**
 * Sends a command to the game and answers how it ended. Never rejects, and never sends twice.
 * The time limit is in milliseconds.
 */
export async function bridgeAction(
  action: ActionId,
  payload: Payload = {},
  timeoutMs: number = TIME_LIMITS.quick,
): Promise<ActionReply> {
  const timeout = Math.max(1, Math.ceil(timeoutMs / 1000));
  const reply = await callHost('bridgeRequest', {
    method: 'POST',
    path: '/action',
    payload: { action, payload, timeout },
    timeoutMs,
  });
  answered++;
  return readReply(reply, action);
}

function readReply(reply: HostReply<'bridgeRequest'>, action: ActionId): ActionReply {
  const { ok, message, status, data } = reply as ActionReply;
  const sent = reply.ok || !['missing', 'unsent'].includes(reply.failure);
  // A host that got no answer from the game has only words of its own.
  const silent = !ok && !data && status === undefined;
  if ((sent && silent) || gaveUpWaiting(status)) return unanswered(message);
  if (ok && !isGameReply(data ?? {}, action))
    return unanswered('Not confirmed: the answer is not the game’s.');
  return { ok, message, status, data };
}

const unanswered = (reason: unknown) => ({ ok: false, unanswered: true, message: unansweredMessage(reason) });

/** Actions on a guest's backpack, which may ask for the password. */
const BACKPACK_ACTIONS: readonly ActionId[] = [
  'chaos_empty_backpack',
  'chaos_drop_backpack',
  'chaos_drop_backpack_targeted',
];

type Recheck = () => Promise<{ ok: true; payload: Payload } | { ok: false; message: string }>;

interface RunExtras {
  /** What the user pressed, where one action serves several buttons. */
  label?: string;
  /** Typing a password takes a while; this tells afterwards what has changed in the payload, or why it must not go out. */
  recheck?: Recheck;
}

/**
 * Runs a command for the user: says in the status bar, the output box and the activity log what is sent and what
 * came of it, and asks for the password when the game wants one.
 */
export async function runAction(
  action: ActionId,
  payload: Payload = {},
  output: Element | null = byId('boostOutput'),
  timeoutMs: number = TIME_LIMITS.usual,
  { label = humanActionLabel(action), recheck }: RunExtras = {},
): Promise<ActionReply> {
  const sending = `Sending ${label}...`;
  appendActivity(sending);
  showResult(sending);
  setOutput(output, sending);
  const send = (more?: Payload) => bridgeAction(action, { ...payload, ...more }, timeoutMs);
  const first = await send();
  const wants = unwrapActionData(first);
  const asks =
    wants.password_required === true &&
    (wants.password_kind === 'bulk_loot' || BACKPACK_ACTIONS.includes(action));
  const reply = asks ? await repeatWithPassword(wants, send, recheck) : first;
  setOutput(output, describeReply(reply));
  appendActivity(`${action}: ${resultMessage(reply)}`);
  showResult(`${label}: ${resultMessage(reply)}`, outcomeOf(reply));
  return reply;
}

async function repeatWithPassword(
  { password_kind: kind, backpack_target }: ActionData,
  send: (unlocked: Payload) => Promise<ActionReply>,
  recheck?: Recheck,
): Promise<ActionReply> {
  const password = await requestBackpackPassword(kind);
  if (password === null) return { ok: false, cancelled: true, message: 'Backpack action cancelled.' };
  const checked = await recheck?.();
  if (checked?.ok === false) return checked;
  return send({
    ...checked?.payload,
    ...(kind === 'bulk_loot'
      ? { bulk_loot_password: password }
      : { backpack_password: password, backpack_expected_target: backpack_target }),
  });
}

/** A button that is bound by its id says in `data-names` which actions go by its words; so may a heading. */
const ACTION_MARKS = ['action', 'movement-action', 'dev-spawner-action', 'rarity-action', 'names'];

/** What users call an action: its name in the game's menu, on its button, or made from its id. */
export function humanActionLabel(action: string): string {
  const selector = ACTION_MARKS.map((mark) => `[data-${mark}~="${CSS.escape(action)}"]`).join();
  const button = document.querySelector(selector);
  const onButton = textOf(button && originalText(button))
    .replace(/\s*\[(on|off)\]$/i, '')
    .replace(/: (on|off)$/i, '')
    .trim();
  const fromId = action
    .split('_')
    .filter(Boolean)
    .map((word) => word[0]!.toUpperCase() + word.slice(1))
    .join(' ');
  return textOf(shellState.quickMenuSnapshot?.catalog?.[action]?.basic) || onButton || fromId;
}

/** Binds the button that clears the game's own log. */
export function wireBridgeLog(): void {
  onPress(byId('clearBridgeLogBtn'), () =>
    runAction('clear_external_log', {}, byId('activityOutput'), 10_000),
  );
}
