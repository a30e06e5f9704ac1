import type { HostMethod, HostMethods } from '../../src/bridges/desktop_contract';

/** What a host method answers: the fields of the contract, with `ok` and `message` where it gives them, or nothing. */
type HostAnswer<M extends HostMethod> =
  | undefined
  | ({ ok?: boolean; message?: string } & Partial<ReturnType<HostMethods[M]>>)
  // Addresses may come alone.
  | string
  | Question;

export type HostTable = {
  [M in HostMethod]: (...args: Parameters<HostMethods[M]>) => HostAnswer<M> | Promise<HostAnswer<M>>;
};

/** A dialog of the PC that stands between a call and its answer: a file chooser, a folder chooser. */
export class Question {
  constructor(
    readonly title: string,
    readonly choices: string[],
    /** What the user's choice leads to. */
    readonly answered: (choice: string) => Record<string, unknown> | Promise<Record<string, unknown>>,
    /** Proposed text, when the user may also type something else. */
    readonly proposal?: string,
    /** The answer for somebody who is not at the PC, in place of the dialog. */
    readonly withoutScreen?: () => Record<string, unknown>,
  ) {}
}

export const canceled = { ok: false, canceled: true };

/** A method that can't be done now, with what the user reads. */
export function refused(message: string): { ok: false; message: string } {
  return { ok: false, message };
}
