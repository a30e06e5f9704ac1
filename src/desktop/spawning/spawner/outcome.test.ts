/*
 * Checks which kind wins when the reply and the log disagree, or when the log still tells of
 * earlier commands.
 */
import { expect, test } from 'vitest';
import type { ActionReply } from '../../../bridges/game_contract';
import { analyzeDevSpawnerOutcome } from './outcome';

const SENT = '> TLH_spawnai Char_A 1';
const DONE = 'TLH_spawnai complete: spawned 1 actor(s).';
const NONE = 'Spawned 0 actors.';
/**
 * The spread comes last, so a case can refuse inside data while the outer ok stays true.
 */
const answer = (data = {}): ActionReply => ({
  ok: true,
  data: { ok: true, command: 'TLH_spawnai Char_A 1', ...data },
});

// With 99 ticks after it the failure lies outside the last 60 lines, so it is found just by way of
// the command's own line.
test.each<[string, ActionReply, string[], string]>([
  ['a spawn that the log confirms, after one that failed', answer(), [SENT, NONE, SENT, DONE], 'ok'],
  ['a spawn of nothing, after one that worked', answer(), [SENT, DONE, SENT, NONE], 'bad'],
  ['a spawn of nothing, far up in the log', answer(), [SENT, NONE, ...Array(99).fill('tick')], 'bad'],
  ['an unverified spawn', answer({ verification_status: 'queued_unverified' }), [SENT, NONE], 'warning'],
  ['a refusal, after a spawn that worked', answer({ ok: false }), [SENT, DONE], 'bad'],
  ['a queued spawn, after one that worked', answer({ queued: true }), [SENT, DONE], 'warning'],
  ['a lost reply, after a spawn that worked', { ok: false, unanswered: true }, [SENT, DONE], 'warning'],
])('%s', (_, reply, lines, kind) => {
  expect(analyzeDevSpawnerOutcome('dev_spawner_spawnai', reply, { ok: true, lines }).kind).toBe(kind);
});

// The text 10 matches contains 0 matches and must still count as a find.
test.each([
  ['10 matches', 'ok'],
  ['found 0 matches', 'warning'],
  ['source_counts=(0, 0, 0)', 'warning'],
])('a scan that reports "%s"', (text, kind) => {
  expect(analyzeDevSpawnerOutcome('dev_spawner_targets', answer(), { ok: true, text }).kind).toBe(kind);
});
