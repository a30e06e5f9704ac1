// A change ends in one of three ways: it was done, it was refused, or nobody knows, because the answer was lost.
// Whoever is told that an unknown one failed does it again, and then it is done twice.

/** It was not done, and may be tried again. */
export interface Refused {
  ok: false;
  unknown?: false;
  message: string;
}

/** It may have been done. This has no `message`, so that nobody takes it for a refusal by mistake. */
export interface Unknown {
  ok: false;
  unknown: true;
  /** Why there is no answer, such as "Failed to fetch". */
  reason: string;
}

export const unknownOutcome = (reason: string): Unknown => ({ ok: false, unknown: true, reason });

export const isUnknown = (outcome: { ok: boolean; unknown?: boolean }): outcome is Unknown =>
  outcome.unknown === true;

/** What users read of it. `what` is a sentence in the words of their button: "The folder may have been shared." */
export const unknownText = (what: string, { reason }: Pick<Unknown, 'reason'>) =>
  [what, 'Check before you repeat it.', reason && `No answer: ${reason}`].filter(Boolean).join(' ');

/** Stands for an unknown outcome where failures are thrown. Its message is what users read. */
export class MaybeDone extends Error {}

/** The request never went out, or nobody took it. So nothing was done. */
export class NotSent extends Error {
  readonly notSent = true;
}

/** Whether an error says so, also one from another window, whose classes are not ours. */
export const wasNotSent = (error: unknown) => (error as Partial<NotSent> | null)?.notSent === true;
