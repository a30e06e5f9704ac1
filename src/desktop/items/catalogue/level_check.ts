/*
 * Splits a delivery into rows whose level can be overridden and rows to skip, by asking the host
 * to decode their serials. Results are matched to rows by position, so the order of the serials
 * sent must stay that of the rows. If the check can't be made, the full list goes on with a reason
 * attached. Failures are explained in the status line, the output box and the activity log.
 */
import { callHost, hostOffers } from '../../../bridges/desktop_contract';
import { byId } from '../../../shared/dom/elements';
import { textOf } from '../../../shared/text';
import { appendActivity } from '../../shell/activity';
import { setOutput } from '../../shell/form';
import { firstLines } from '../delivery/delivery_text';
import type { Bl4CatalogEntry } from './catalogue_model';
import { setBl4DeliveryStatus } from './catalogue_status';

const FAILURES_LISTED = 8;
const UNAVAILABLE = 'Local level-override check is unavailable; trying bridge delivery.';

/** The serials of some rows, one a line. */
export const serialText = (rows: readonly Bl4CatalogEntry[]) =>
  rows.map(({ serial }) => textOf(serial)).join('\n');

/**
 * `at` counts from 0 in the list that was checked, so a failing third row reads "3. Gun (RYX)"
 * even when the rows before it passed.
 */
function bl4DeliveryRowLabel({ name, source, listing }: Bl4CatalogEntry, at: number): string {
  const origin = source || listing;
  return `${at + 1}. ${name || 'Selected BL4 code'}${origin ? ` (${origin})` : ''}`;
}

/** What the check leaves of a delivery. */
export interface LevelCheck {
  /**
   * In their original order; empty when nothing can be delivered.
   */
  rows: Bl4CatalogEntry[];
  /** Why no check could be made. All rows go on then, and the user has to be told before they do. */
  unchecked?: string;
}

/** The rows whose level can be changed; says what is wrong with the others. */
export async function preflightBl4LevelOverride(rows: Bl4CatalogEntry[], level: number): Promise<LevelCheck> {
  if (!hostOffers('serialDecodeCheck')) return { rows, unchecked: UNAVAILABLE };
  setBl4DeliveryStatus(`Checking ${rows.length} BL4 serial(s) for level override...`);
  const { ok, message, results } = await callHost('serialDecodeCheck', { text: serialText(rows), level });
  // This `ok` is about the check as a whole; each result has its own for its row.
  if (!ok) {
    appendActivity(`BL4 level override preflight unavailable: ${message || UNAVAILABLE}`);
    return { rows, unchecked: [UNAVAILABLE, message].filter(Boolean).join('\n') };
  }
  const failures = rows.flatMap((row, at) => {
    // A missing result counts as a failure, so a row goes on only when the host has confirmed it.
    const result = results?.[at] ?? { message: 'No decode result returned.' };
    return result.ok ? [] : [`${bl4DeliveryRowLabel(row, at)} - ${result.message || 'could not decode'}`];
  });
  // The same test as for the failures, turned round: a row is either passed on or explained, never
  // both.
  const passing = rows.filter((_, at) => results?.[at]?.ok);
  if (failures.length) explain(failures, passing.length);
  return { rows: passing };
}

/**
 * `left` decides between a warning about skipped rows and a blocked delivery.
 */
function explain(failures: string[], left: number): void {
  const listed = firstLines(failures, FAILURES_LISTED).join('\n');
  if (left) {
    const message = `Level override cannot be applied to ${failures.length} selected code(s); those row(s) will be skipped.`;
    setBl4DeliveryStatus(message);
    setOutput(
      byId('bl4Output'),
      `${message}\n\nSkipped:\n${listed}\n\nDelivering ${left} remaining code(s).`,
    );
    appendActivity(`BL4 level override skipped ${failures.length} serial(s); ${left} still deliverable.`);
  } else {
    const message = 'Level override cannot be applied to any selected code. Nothing will be delivered.';
    setBl4DeliveryStatus(message, 'bad');
    setOutput(byId('bl4Output'), `${message}\n\n${listed}`);
    appendActivity(
      `BL4 level override blocked: all ${failures.length} selected serial(s) could not be decoded.`,
    );
  }
}
