import { callHost } from '../../bridges/desktop_contract';
import { byId, maybeById } from '../../shared/dom/elements';
import { textOf } from '../../shared/text';
import { requestBackpackPassword } from './action_dialogs';
import { appendActivity } from './activity';
import { setOutput } from './form';
import type { ActionData, ActionReply } from './game_status';
import { describeReply, resultMessage, unwrapActionData } from './replies';
import { state } from './state';

type Payload = Record<string, unknown>;

/** Answers of the host that leave open what became of a command: it gave up waiting for the game. */
const TIMED_OUT = [408, 504];

/**
 * Sends a command to the game and answers how it ended. Never rejects, and never sends twice.
 * The time limit is in milliseconds.
 */
export async function bridgeAction(action: string, payload: Payload = {}, timeoutMs = 15_000) {
  const timeout = Math.max(1, Math.ceil(timeoutMs / 1000));
  const reply = await callHost('bridgeRequest', {
    method: 'POST',
    path: '/action',
    payload: { action, payload, timeout },
    timeoutMs,
  });
  return readReply(reply);
}

function readReply(reply: Awaited<ReturnType<typeof callHost<'bridgeRequest'>>>): ActionReply {
  const { ok, message, status, data } = reply as ActionReply;
  const silent = !reply.ok && (reply.failure === 'late' || reply.failure === 'thrown');
  if (!silent && !TIMED_OUT.includes(status ?? 0)) return { ok, message, status, data };
  const reason = textOf(message) || 'The game did not answer.';
  return {
    ok: false,
    unanswered: true,
    message: `${reason} The command may still arrive: check the game before you send it again.`,
  };
}

/** Actions on a guest's backpack, which may ask for the password. */
const BACKPACK_ACTIONS = ['chaos_empty_backpack', 'chaos_drop_backpack', 'chaos_drop_backpack_targeted'];

/**
 * Runs a command for the user: says in the output box and the activity log what is sent and what came of it,
 * and asks for the password when the game wants one.
 */
export async function runAction(
  action: string,
  payload: Payload = {},
  output: Element | null = maybeById('boostOutput'),
  timeoutMs = 30_000,
): Promise<ActionReply> {
  const sending = `Sending ${humanActionLabel(action)}...`;
  appendActivity(sending);
  setOutput(output, sending);
  const first = await bridgeAction(action, payload, timeoutMs);
  const wants = unwrapActionData(first);
  const asks =
    wants.password_required === true &&
    (wants.password_kind === 'bulk_loot' || BACKPACK_ACTIONS.includes(action));
  const reply = asks ? await repeatWithPassword(action, payload, wants, timeoutMs) : first;
  setOutput(output, describeReply(reply));
  appendActivity(`${action}: ${resultMessage(reply)}`);
  return reply;
}

async function repeatWithPassword(
  action: string,
  payload: Payload,
  { password_kind: kind, backpack_target }: ActionData,
  timeoutMs: number,
): Promise<ActionReply> {
  const password = await requestBackpackPassword(kind);
  if (password === null) return { ok: false, message: 'Backpack action cancelled.' };
  const unlocked =
    kind === 'bulk_loot'
      ? { bulk_loot_password: password }
      : { backpack_password: password, backpack_expected_target: backpack_target };
  return bridgeAction(action, { ...payload, ...unlocked }, timeoutMs);
}

const ACTION_MARKS = ['action', 'movement-action', 'dev-spawner-action', 'rarity-action'];

/** What users call an action: its name in the game's menu, on its button, or made from its id. */
export function humanActionLabel(action: string): string {
  const selector = ACTION_MARKS.map((mark) => `[data-${mark}="${CSS.escape(action)}"]`).join();
  const onButton = textOf(document.querySelector(selector)?.textContent)
    .replace(/\s*\[(on|off)\]$/i, '')
    .replace(/: (on|off)$/i, '')
    .trim();
  const fromId = action
    .split('_')
    .filter(Boolean)
    .map((word) => word[0]!.toUpperCase() + word.slice(1))
    .join(' ');
  return textOf(state.quickMenuSnapshot?.catalog?.[action]?.basic) || onButton || fromId;
}

/** Binds the button that clears the game's own log. */
export function wireBridgeLog(): void {
  byId('clearBridgeLogBtn').addEventListener('click', () =>
    runAction('clear_external_log', {}, maybeById('activityOutput'), 10_000),
  );
}
