import type { HostReply } from '../../../bridges/desktop_contract';
import { textOf } from '../../../shared/text';

/** What the host's validator says of one serial. */
export interface SerialVerdict {
  /** False unless exactly one serial was judged. */
  answered: boolean;
  /** "VUZED" for an item that the game could have made, "ERROR", or another word. */
  status: string;
  /** The validator's own words, which may be missing. */
  detail: string;
  summary: string;
}

/** Reads the validator's reply to a single serial. */
export function readVerdict(reply: HostReply<'validatorBasic'>): SerialVerdict {
  const first = reply.results?.[0];
  const status = textOf(first?.status || reply.status).toUpperCase();
  const detail = textOf(reply.summary || first?.message);
  const summary = detail || `Validation complete: ${status || 'serial parsed'}.`;
  return { answered: reply.ok && reply.total === 1, status, detail, summary };
}
