// What a phone and the PC's desktop gateway say to each other on the route /desktop.

/** One call of a host method, or of one of the two that exist only for phones. On the PC it is a job. */
export interface CallRecord {
  id: string;
  method: string;
  args?: readonly unknown[];
}

/** How a call stands. Any state but "running" and "done" is a failure. */
export interface JobRecord {
  id: string;
  state: string;
  value?: unknown;
  message?: string;
}

/** Stands for a reply that is too large to be sent at once and has to be fetched in parts. */
export interface TransferRecord {
  id: string;
  parts: number;
  /** Length and digest of the joined parts. */
  bytes: number;
  sha256: string;
  encoding?: string;
  decodedBytes?: number;
}

export interface ReplyRecord {
  events?: { channel: string; payload: unknown }[];
  cursor?: number | null;
  jobs?: JobRecord[];
  transfer?: TransferRecord;
  /** A part of a transfer. */
  base64?: string;
}

export type Operation =
  | { op: 'begin' }
  | { op: 'start'; calls: CallRecord[] }
  | { op: 'poll'; ids: string[] }
  | { op: 'part'; id: string; index: number }
  | { op: 'release'; id: string }
  | { op: 'upload'; id: string; index: number; parts: number; sha256: string; base64: string }
  | { op: 'uploadedStart'; id: string };

/** An operation as it is posted: with who asks, the events heard so far, and the jobs that may be forgotten. */
export type Exchange = Operation & { client: string; cursor: number; ack: string[] };

/** Sends one operation and answers the PC's reply; rejects when the PC refuses it or can't be reached. */
export type Send = (operation: Operation) => Promise<ReplyRecord | undefined>;
