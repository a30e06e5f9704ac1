/*
 * Checks how replies of the game become one inventory reading: when the two older actions are
 * needed, how their rows are merged, and that a failed or waiting answer carries a problem. The
 * small builders make replies whose transport worked, so a refusal sits in the inner data.
 */
import { describe, expect, it } from 'vitest';
import type { ActionReply } from '../../../bridges/game_contract';
import { backpackSerialsFromRows, mergeOlderReads, needsOlderReads, readingOf } from './inventory_reading';

const reply = (data: object): ActionReply => ({ ok: true, data: { ok: true, ...data } });
/**
 * The spread puts this `ok: false` over the inner true one, while the outer `ok` stays true.
 */
const refused = (message: string) => reply({ ok: false, message });
const rows = (...entries: object[]) => reply({ reading: 'Amy', read_serials: { entries } });

// Only an unknown action or an answer without an inventory leads to the older reads. An empty
// inventory is a full answer.
it.each<[why: string, reply: ActionReply, older: boolean]>([
  ['an old game', refused('UNKNOWN ACTION: read_inventory'), true],
  ['no inventory in the answer', reply({}), true],
  ['an empty inventory', reply({ inventory: { equipped: [], backpack: [] } }), false],
  ['refused, with rows', reply({ ok: false, inventory: { equipped: [{ slot: 1 }] } }), false],
  ['still waiting', reply({ queued: true }), false],
  ['no answer at all', { ok: false, unanswered: true, message: 'Late.' }, false],
])('asks an older way or not: %s', (_why, answer, older) => {
  expect(needsOlderReads(answer)).toBe(older);
});

describe('the two older readings', () => {
  const worn = rows({ serial: '@Ua', slot: 0 }, { serial: '@Ub', origin: 'backpack', slot: 3 });
  // Two of these four count: the one in slot 12 and the one without a serial stay out.
  const carried = rows({ serial: '@Ua' }, { serial: '@Uc' }, { serial: '@Ud', slot: 12 }, { label: 'Key' });

  it('become one, with each item where it is', () => {
    const reading = mergeOlderReads(worn, carried);
    expect(reading).toMatchObject({ ok: true, problem: '', reading: 'Amy' });
    expect(reading.message).toBe('Amy: 1 equipped, 2 backpack (legacy read).');
    expect(backpackSerialsFromRows(reading)).toEqual(['@Ua', '@Uc']);
  });

  // A refused backpack still leaves a usable reading with the worn items; a queued one makes the
  // whole reading not ok.
  it.each<[carried: ActionReply, ok: boolean, problem: string]>([
    [refused('Loading.'), true, 'Loading.'],
    [reply({ queued: true }), false, 'Inventory read still queued'],
  ])('tell when one of them is missing: %o', (missing, ok, problem) => {
    const reading = mergeOlderReads(worn, missing);
    expect(reading.ok).toBe(ok);
    expect(reading.problem).toContain(problem);
  });
});

it('takes no refused, lost or waiting answer for an empty inventory', () => {
  const answers = [refused('Loading.'), reply({ queued: true }), { ok: false, unanswered: true }];
  for (const answer of answers) expect(readingOf(answer).problem).not.toBe('');
});
