/*
 * Pins down the wording and numbers that the pure status models give for sample game data, with no
 * page and no game. The two bulk describers are matched against part of their view, so a row
 * checks the fields it names and leaves the others open. Players, toggles and deleted backpacks
 * are compared as finished text, where a changed separator or order fails the test.
 */
import { describe, expect, it } from 'vitest';
import type { BulkJob, SerialDelivery } from '../../bridges/game_contract';
import { describeDeletedBackpacks } from '../boosts/deleted_backpacks';
import {
  type BulkProgressView,
  describeCountedBulk,
  describeSerialBulk,
  playerProgress,
} from '../status/bulk_progress_model';
import { describeLiveToggles, inferToggleStateFromMessage, liveTogglesOf } from './live_toggles_model';

describe('the progress bar', () => {
  // The percentage may come ready made or from a fraction: 0.456 shows as 46%. A percent of 130 is
  // held at 100, and a blank message gives way to last_error, which also turns the kind to bad.
  // The delay of 1.25 reads as 1.3s.
  it.each<[SerialDelivery, Partial<BulkProgressView>]>([
    [
      {
        active: true,
        method: 'direct',
        current_chunk: 2,
        total_chunks: 5,
        current_chunk_serials: 16,
        total_serials: 80,
        target_label: 'Amy',
        next_delay_seconds: 1.25,
        percent: 40,
      },
      {
        label: '40%',
        kind: 'warning',
        message: 'Serial delivery is running...',
        meta: 'batch 2/5 | 16 serial(s) in current batch | 80 serial(s) total | Amy | next step in 1.3s',
      },
    ],
    [
      { active: true, fraction: 0.456, index: 1, total: 3, wait_remaining: 0.05 },
      { label: '46%', meta: 'package 1/3' },
    ],
    [
      { active: true, percent: 130, message: ' ', last_error: 'Bob left.' },
      { percent: 100, kind: 'bad', message: 'Bob left.', meta: 'stage: active' },
    ],
  ])('shows a delivery: %o', (delivery, view) => {
    expect(describeSerialBulk(delivery)).toMatchObject(view);
  });

  // Steps done may have to be worked out from those remaining: 8 - 2 = 6, hence 6/8 and 75%. One
  // failure makes a finished job a warning.
  it.each<[title: string, BulkJob, Partial<BulkProgressView>]>([
    [
      'Challenges',
      { active: true, steps_total: 10, steps_done: 4 },
      { label: '40%', meta: '4/10 | ok 0 | fail 0' },
    ],
    ['Item Pools', { active: true, steps_total: 8, steps_remaining: 2 }, { label: '75%', meta: '6/8' }],
    [
      'Item Pools',
      { active: false, total: 6, steps_done: 6, ok_count: 5, failed_count: 1, players: 2 },
      { label: 'Done', kind: 'warning', meta: '6/6 | ok 5 | fail 1 | 2 player(s)' },
    ],
  ])('shows a job of steps: %s %o', (title, job, view) => {
    expect(describeCountedBulk(job, title, 'Job')).toMatchObject(view);
  });

  it('shows how far each player is', () => {
    // A total of 0 counts as 1 and caps the 3 submitted at 1, so that row reads 1 of 1. An error
    // outranks done, and a null entry still gets a row.
    const players = [
      { name: 'Amy', total: 80, submitted: 32 },
      { total: 0, submitted: 3 },
      { name: 'Bob', total: 2, submitted: 2, done: true },
      { name: 'Cat', total: 2, submitted: 1, done: true, error: 'left' },
      null,
    ];
    expect(playerProgress({ players }).map((row) => Object.values(row).join(' '))).toEqual([
      'Amy 32 80 Sending',
      'Player 1 1 Waiting for settlement',
      'Bob 2 2 Submitted',
      'Cat 1 2 Stopped: left',
      'Player 0 1 Sending',
    ]);
  });
});

// Null and the text 'on' are no records, so they count as not told. An empty record does count, as
// OFF. The line keeps its own order, whatever the order of the status.
it.each<[status: object, line: string]>([
  [{}, 'Combat XP / Instant Drops / Instant Holds / Third Person idle.'],
  [{ cxp: null, instant_drops: 'on' }, 'Combat XP / Instant Drops / Instant Holds / Third Person idle.'],
  [
    { third_person: { enabled: true }, cxp: { enabled: true, multiplier: 1499.6 }, fog_of_war: {} },
    'Combat XP ON x1499.6 | Third Person ON (Unreal fallback) | Fog OFF mats=?',
  ],
  [
    { instant_drops: { enabled: true }, instant_holds: {}, third_person: { enabled: true, hooks: true } },
    'Drops ON | Holds OFF | Third Person ON',
  ],
])('tells in one line what is on: %o', (status, line) => {
  expect(describeLiveToggles(liveTogglesOf(status))).toBe(line);
});

// Whole words decide: "Activated" is not "active" and "offline" is not "off", so that message
// tells nothing and the state before is flipped.
it.each<[message: string, before: boolean, now: boolean]>([
  ['Infinite ammo ON.', false, true],
  ['Disabled on the host', true, false],
  ['Activated once offline', true, false],
  ['Activated once offline', false, true],
])('takes from "%s" whether a toggle that was %s is on: %s', (message, before, now) => {
  expect(inferToggleStateFromMessage(message, before)).toBe(now);
});

it('names up to four players whose items can be given back', () => {
  // The second player has no name and no count: index 4 becomes P5, counted from one, with 0
  // items.
  const players = [{ name: 'Amy', index: 0, count: 3 }, { index: 4 }];
  const many = Array.from({ length: 6 }, (_, index) => ({ name: `P${index}`, index, count: 1 }));
  expect(describeDeletedBackpacks({ player_count: 0, item_count: 0, players: [] })).toBe('');
  expect(describeDeletedBackpacks({ player_count: 0, item_count: 3, players })).toBe(
    'Deleted backpack memory: 3 item(s) from 2 player(s) — Amy (3), P5 (0).',
  );
  // The end of the text is matched because P3 is the fourth of six players, and nobody may be
  // named after him.
  expect(describeDeletedBackpacks({ player_count: 6, item_count: 6, players: many })).toMatch(/P3 \(1\)\.$/);
});
