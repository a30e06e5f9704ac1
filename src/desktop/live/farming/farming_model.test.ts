/*
 * Checks the texts that the farming model makes from one sample status, for single rows and for
 * the summary line.
 */
import { expect, it } from 'vitest';
import type { FarmingLabStatus } from '../../../bridges/game_contract';
import type { Player } from '../../../shared/players';
import { describeFarmingLab, describeFeature } from './farming_model';

/**
 * Two players share a name, so a match by name alone would give the second Amy the state of the
 * first.
 */
const [amy, bob, otherAmy] = [
  { index: 0, name: 'Amy' },
  { index: 1, name: 'Bob' },
  { index: 2, name: 'Amy' },
];

/**
 * Amy is listed as off and then as on, which shows that the last entry counts. Bob's error comes
 * twice, to be named once.
 */
const lab: FarmingLabStatus = {
  player_targeting: true,
  features: {
    god_mode: {
      label: 'God Mode',
      enabled: true,
      targets: [
        { label: 'Amy', index: 0, enabled: false },
        { label: 'Amy', index: 0, enabled: true, actual_invulnerable: true },
        { label: 'Bob', index: 1, enabled: false, error: 'No pawn' },
        { label: 'Bob', index: 1, enabled: false, error: 'No pawn' },
      ],
    },
    vendor_refresh: { enabled: true, native: { owned: true, active: false } },
  },
};

// For Amy and Bob together one of two is on, so the row says OFF with 1/2 ON, although the toggle
// itself is reported as enabled.
it.each<[feature: string, players: Player[], note: string]>([
  ['god_mode', [amy], 'ON · Amy · damage BLOCKED'],
  ['god_mode', [otherAmy], 'OFF · Amy'],
  ['god_mode', [amy, bob], 'OFF · 1/2 ON · Bob: No pawn'],
  ['god_mode', [], 'OFF · Choose a loaded target'],
  ['vendor_refresh', [], 'ON · Whole lobby · RESTORE NEEDS ATTENTION'],
  ['no_reload', [amy], 'Unavailable in the connected SDK build'],
])('shows %s for %o', (feature, players, note) => {
  expect(describeFeature(feature, lab, players).note).toBe(note);
});

// The 2 counts the toggles' own enabled flags, not the players under them.
it('counts what is on and names each error once', () => {
  expect(describeFarmingLab(lab)).toEqual([
    'Gameplay controls ready · 2 active across the lobby. Errors: God Mode (Bob): No pawn',
    'warning',
  ]);
});
