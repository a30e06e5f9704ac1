import { longestEdit } from '../../shared/document_store';
import type { CallKind } from '../desktop_contract';
import { PART_BYTES } from './parts';
import type { CallRecord } from './wire';

const MOST_CALLS = 12;

/** A call without a result yet. */
export interface PendingCall {
  record: CallRecord;
  /** The record as it travels. */
  bytes: Uint8Array<ArrayBuffer>;
  kind: CallKind;
  /** When it was made, by the clock. Of a document that was uploaded: when the PC was asked again for the one there. */
  since: number;
  /** Of a document that is stored whole: the PC's answer from which it was made. */
  basis?: unknown;
  /**
   * The PC begins nothing before a call has been sent whole. Only a started one is asked about; the result of an
   * arriving one may be in a long reply that is still being fetched.
   */
  stage: 'queued' | 'uploading' | 'sending' | 'started' | 'arriving';
  resolve(value: unknown): void;
  reject(error: Error): void;
}

/** The methods that store a document whole, each with the one that reads it. */
const READERS = new Map([
  ['saveSerialBookmarks', 'loadSerialBookmarks'],
  ['saveTravelFavorites', 'loadTravelFavorites'],
  ['saveDevSpawnerFavorites', 'loadDevSpawnerFavorites'],
  ['saveMovementSettings', 'loadMovementSettings'],
  ['saveRaritySettings', 'loadRaritySettings'],
]);
/** Empty for a method that stores none. */
export const readerOf = (method: string) => READERS.get(method) ?? '';
export const readsWhole = (method: string) => [...READERS.values()].includes(method);

/** The reading that a document was made from took some time too. */
const READING_MS = 2000;

/**
 * How long a call may be on its way to the PC, in milliseconds. A document that is stored whole takes away what others
 * have saved since it was read, and they notice only for a while.
 */
export const longestWay = ({ record, bytes }: PendingCall) =>
  readerOf(record.method) ? longestEdit(bytes.length) - READING_MS : Number.POSITIVE_INFINITY;

/** From so many bytes on, a document that is stored whole would take too long on its way over a weak line. */
const LONG_DOCUMENT = 250_000;

/** Whether a call is uploaded before it is started. Only with digests, which some pages lack, can that be done. */
export const goesInParts = ({ record, bytes }: PendingCall) =>
  bytes.length > (readerOf(record.method) && crypto.subtle ? LONG_DOCUMENT : PART_BYTES);

export const isUrgent = ({ kind }: PendingCall) => kind !== 'reading';

/**
 * The calls that may leave next, together. While some are being sent, further ones of their kinds wait, so that none
 * overtakes another. One that goes in parts comes alone.
 */
export function nextBatch(pending: readonly PendingCall[]): PendingCall[] {
  const underWay = new Set(pending.filter(({ stage }) => stage === 'sending').map(({ kind }) => kind));
  const free = pending.filter(({ stage, kind }) => stage === 'queued' && !underWay.has(kind));
  const urgent = free.filter(isUrgent);
  // What is read from the PC may be a whole file, and all answers of a batch come together.
  const calls = (urgent.length ? urgent : free).slice(0, MOST_CALLS);
  let room = PART_BYTES;
  const end = calls.findIndex((call) => {
    room -= call.bytes.length;
    return room < 0 || goesInParts(call);
  });
  return end < 0 ? calls : calls.slice(0, Math.max(end, 1));
}
