import { expect, it } from 'vitest';
import { disabledControls, type MissionFacts } from './controls';
import { filterMissions, missionLabel } from './name_filters';
import type { MissionJob } from './records';
import { jobReport } from './reports';

const UNAVAILABLE = { name: 'Mission_Micro_BackMcCrackyPt2', title: 'Back', state: 'unavailable' };
const OPEN = { name: 'm', title: 'Open', state: 'active' };
const job = (state: string, more: MissionJob = {}) => ({
  id: 'a',
  ok: true,
  state,
  phase: 'complete',
  ...more,
});
const previewOf = (entry: object) => ({ ok: true, max_batch: 5, missions: [{ ...OPEN, ...entry }] });

it.each<[string, MissionFacts, string]>([
  ['a mission is chosen', {}, 'Run Reopen ResetAll'],
  ['nobody consented', { consent: false }, ''],
  [
    'it would be reset unasked',
    { preview: previewOf({ state: 'completed', resets_host_completion: true }) },
    'Reopen ResetAll',
  ],
  ['it is blocked', { preview: previewOf({ state: 'locked', blocked_reason: 'DLC' }) }, 'ResetAll'],
  ['the save is being edited', { saveStatus: { active: true } }, ''],
  ['this page steps a job', { job: job('running'), activeOperation: 'mission' }, 'Cancel'],
  ['nobody steps a job', { job: job('running'), consent: false }, 'Resume Cancel'],
  [
    'a job was stopped',
    { job: job('stopped', { pending: [OPEN] }) },
    'Run Reopen ResetAll Resume Recover Close',
  ],
  [
    'all that is left is unavailable',
    { job: job('stopped', { pending: [UNAVAILABLE] }) },
    'Run Reopen ResetAll Recover Close',
  ],
  [
    'players were left stuck',
    { job: job('uncertain', { completion_context: { placement: {} } }), consent: false },
    'Cancel',
  ],
  ['an objective was interrupted', { objective: job('interrupted', { coordinated: true }) }, 'Close'],
  [
    'a stopped objective was closed',
    { objective: job('stopped', { coordinated: true, closed: true }) },
    'Run Reopen ResetAll',
  ],
  ['a live replay was stopped', { practice: job('stopped') }, 'Cancel'],
])('offers the right buttons when %s', (_, facts, expected) => {
  const disabled = disabledControls({ consent: true, scope: 'named', preview: previewOf({}), ...facts });
  const buttons = ['Run', 'Reopen', 'ResetAll', 'Resume', 'Recover', 'Close', 'Cancel'];
  expect(buttons.filter((name) => !disabled[`mission${name}Btn`]).join(' ')).toBe(expected);
});

it('does not count unavailable entries as work that remains', () => {
  expect(jobReport(job('stopped', { index: 4, total: 5, pending: [UNAVAILABLE] }))).toBe(
    'Run finished with unavailable entries: 4 missions verified in this lobby. The 1 entries listed separately were not completed.',
  );
});

it('lists missions in the order of a playthrough, and filters states that it does not know', () => {
  const rows = [
    { name: 'mission_main_beach', title: 'A side', category: 'Side' },
    { name: 'Mission_Main_Grasslands3', title: 'Grass', category: 'Story', state: null },
    { name: 'mission_main_cowbell0', title: 'Vault', category: 'DLC', state: 'locked' },
  ];
  const shown = (filters: object) =>
    filterMissions(rows, {
      search: '',
      status: 'all',
      type: 'all',
      campaign: 'all',
      sort: 'playthrough',
      ...filters,
    });
  expect(shown({}).map(missionLabel)).toEqual([
    'Vault of the Damned 01 · Vault — Not started — locked (DLC)',
    'Story 08 · Grass — Not started · parallel route (Story)',
    'A side — Status unknown (Side)',
  ]);
  expect(shown({ status: 'unavailable' })).toEqual([rows[0]]);
  expect(shown({ status: 'not_started', campaign: 'story' })).toEqual([rows[1]]);
});
