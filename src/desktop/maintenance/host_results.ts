import { byId } from '../../shared/dom/elements';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { type Unknown, unknownText } from '../../shared/outcome';
import { pretty } from '../../shared/text';

/** Writes the status line with this id. */
export function say(id: string, text: string, kind?: LineKind): void {
  setLine(byId(id), text, kind);
}

interface Reply {
  ok: boolean;
  message: string;
  failure?: string;
}

/** Whether the host gave no answer at all, as against an answer that says no. */
export const wentUnanswered = ({ ok, failure }: Reply) => !ok && failure !== 'refused';

/** Ends a pending line when the answer was lost. `what` is the sentence for `unknownText`. */
export function sayUnknown(id: string, what: string, reply: Unknown): void {
  say(id, unknownText(what, reply), 'warning');
}

/** Ends a pending line with the host's own words. `refusal` is the colour of a plain no. */
export function sayOutcome(id: string, reply: Reply, fallback: string, refusal: LineKind = 'bad'): void {
  const failed = wentUnanswered(reply) ? 'bad' : refusal;
  say(id, reply.message || fallback, reply.ok ? 'ok' : failed);
}

/** The words for an outcome that the host left without any. */
export const unsaid = ({ ok }: Reply, finished: string) =>
  ok ? finished : 'The desktop app refused and gave no reason.';

/** Shows a host's whole answer in an output box. */
export function showReply(reply: unknown, id = 'updateOutput'): void {
  byId(id).textContent = pretty(reply);
}
