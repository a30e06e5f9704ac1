import type { SerialDelivery } from '../../bridges/game_contract';

/** How long the page waits between two readings of the game's status, in milliseconds. */
const DEFAULT_DELAYS = Object.freeze({ active: 1250, idle: 4000, hidden: 8000 });

type Delays = Record<keyof typeof DEFAULT_DELAYS, number>;

/** The wait before the next reading: short while the game works on something, long while nobody looks. */
export function pollDelay(
  { hidden = false, active = false }: { hidden?: boolean; active?: boolean } = {},
  delays: Partial<Delays> = DEFAULT_DELAYS,
): number {
  const kind = hidden ? 'hidden' : active ? 'active' : 'idle';
  return Number(delays[kind]) || DEFAULT_DELAYS[kind];
}

/**
 * A text that is the same for equal data, whatever the order of keys. Functions and absent values do not count;
 * an object met a second time is written as "[Circular]".
 */
export function stableFingerprint(value: unknown): string {
  const met = new Set<unknown>();
  const normal = (part: unknown): unknown => {
    if (part === null || typeof part !== 'object') return part;
    if (met.has(part)) return '[Circular]';
    met.add(part);
    if (Array.isArray(part)) return part.map(normal);
    const record = part as Record<string, unknown>;
    return Object.fromEntries(
      Object.keys(record)
        .sort()
        .filter((key) => record[key] !== undefined && typeof record[key] !== 'function')
        .map((key) => [key, normal(record[key])]),
    );
  };
  return JSON.stringify(normal(value)) ?? '';
}

/** A fingerprint of what users see of a delivery; a moving percentage alone is no change. */
export function serialDeliveryFingerprint(delivery: SerialDelivery | null | undefined): string {
  const { active, complete, current, delivered, total, failed, message, status, players, stage, last_error } =
    delivery ?? {};
  return stableFingerprint({
    active: Boolean(active),
    complete: Boolean(complete),
    current: current ?? delivered ?? null,
    total: total ?? null,
    failed: failed ?? null,
    message: message || status || '',
    players: players ?? [],
    stage: stage ?? '',
    last_error: last_error ?? '',
  });
}

/** The rules of reading the game's status, as other documents reach them. */
export const QeltPollCoordinator = {
  DEFAULT_DELAYS,
  pollDelay,
  stableFingerprint,
  serialDeliveryFingerprint,
};
