// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import { askChoice, askText, showMessage } from '../../../../shared/dom/dialogs';
import { byId } from '../../../../shared/dom/elements';
import { valueAt } from '../../yaml/yaml_paths';
import { getYamlTextareaValue, setYamlTextareaValue } from '../file/save_buffer';
import { saveChanges } from '../file/save_busy';
import { type OpenedSave, saveEditorState } from '../file/save_state';
import { HANDLERS } from './handlers';
import { getYamlDataFromTextarea } from './save_document';

// With no factory given, Vitest replaces every function of the dialogs with an empty mock, and
// does so before the imports run. A question therefore answers undefined until a test supplies the
// user's answer.
vi.mock('../../../../shared/dom/dialogs');

/**
 * Specialization, eridium and assault rifle ammo are absent on purpose of the cases below: their
 * questions start from a default of 1 or 0, and their answers must create the entry.
 */
const SAVE = `state:
  experience:
  - type: Character
    level: 50
  currencies:
    cash: 12
  ammo:
    smg: 30
`;

const status = () => byId('save-preset-status').textContent;

document.body.innerHTML = '<div id="save-yaml-textarea"></div><p id="save-preset-status"></p>';

// What shows a change a moment later would outlive the page of these tests.
vi.useFakeTimers({ toFake: ['setTimeout'] });

// The order matters: `resetAllMocks` also clears what earlier tests made the dialogs answer, so
// the console is silenced after it. Every fetch gets a 404, which leaves the presets without data
// from the network.
beforeEach(() => {
  vi.resetAllMocks();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.stubGlobal('fetch', async () => new Response('', { status: 404 }));
  setYamlTextareaValue(SAVE);
});

// Answers may have blanks around them and commas or points between groups of digits, so
// `1.500.000` is 1500000 and not 1.5. The ends of the ranges, such as 701, 0 and 9999, are
// accepted.
it.each([
  ['setCharacterLevelPrompt', 'level (1-70):\n\nCurrent level: 50', ' 42 ', ['experience', 0, 'level'], 42],
  ['setSpecializationLevelPrompt', '(1-701):\n\nCurrent level: 1', '701', ['experience', 1, 'level'], 701],
  ['setCashPrompt', '(0-2147483647):\n\nCurrent cash: 12', '1,500,000', ['currencies', 'cash'], 1500000],
  ['setCashPrompt', 'Enter cash amount', '1.500.000', ['currencies', 'cash'], 1500000],
  ['setEridiumPrompt', 'Current eridium: 0', '0', ['currencies', 'eridium'], 0],
  ['setSMGAmmoPrompt', 'Enter SMG ammo amount (0-9999):', '9999', ['ammo', 'smg'], 9999],
  ['setAssaultRifleAmmoPrompt', 'Enter assault rifle ammo', '9.999', ['ammo', 'assaultrifle'], 9999],
] as const)('%s asks and sets the answer', async (name, question, answer, path, value) => {
  vi.mocked(askText).mockResolvedValue(answer);
  expect(await HANDLERS[name]()).toBe(true);
  expect(vi.mocked(askText).mock.calls[0]![0].message).toContain(question);
  expect(valueAt(getYamlDataFromTextarea(), ['state', ...path])).toBe(value);
});

// Besides numbers one above the limit, this covers text that JavaScript's `Number` would take:
// `1e1` as 10, `0x10` as 16 and the empty answer as 0, all within their ranges.
it.each([
  ['setCharacterLevelPrompt', '71', '❌ Invalid level. Please enter a number between 1 and 70.'],
  ['setCashPrompt', '2147483648', '❌ Invalid amount. Please enter a number between 0 and 2,147,483,647.'],
  ['setCharacterLevelPrompt', '1e1', '❌ Invalid level. Please enter a number between 1 and 70.'],
  ['setCashPrompt', '0x10', '❌ Invalid amount. Please enter a number between 0 and 2,147,483,647.'],
  ['setSniperAmmoPrompt', '', '❌ Invalid amount. Please enter a number between 0 and 9,999.'],
] as const)('%s refuses %j', async (name, answer, message) => {
  vi.mocked(askText).mockResolvedValue(answer);
  expect(await HANDLERS[name]()).toBe(false);
  // Comparing the whole text shows that a refusal does not even reformat the YAML.
  expect([status(), getYamlTextareaValue()]).toEqual([message, SAVE]);
});

it.each([
  ['showChangeClassPopup', askChoice, 'Paladin'],
  ['setCharacterLevelPrompt', askText, '7'],
  ['setCashPrompt', askText, '7'],
] as const)('%s leaves a save alone that opened behind its question', async (name, ask, answer) => {
  // The opened save is exchanged while the question is still pending. The text itself stays the
  // same, so any difference from SAVE would come from the late answer.
  vi.mocked(ask).mockImplementation(async () => {
    saveEditorState.opened = {} as OpenedSave;
    return answer;
  });
  expect(await HANDLERS[name]()).toBe(false);
  expect(getYamlTextareaValue()).toBe(SAVE);
});

it.each(['unlockPostgame', 'unlockMaxEverything'] as const)(
  '%s writes nothing into a profile',
  async (name) => {
    const profile = 'domains:\n  local:\n    shared: {}\n';
    setYamlTextareaValue(profile);
    expect(await HANDLERS[name]()).toBe(false);
    expect([status(), getYamlTextareaValue()]).toEqual([
      '⚠️ This action only applies to character saves.',
      profile,
    ]);
  },
);

it('a run of presets that fails halfway says so in a box and changes nothing', async () => {
  // `graphs` is a number, which the missions cannot work with. Ammo and currency come earlier in
  // the run, so an unchanged text proves that the steps edit the parsed document and that nothing
  // is written before the run has ended.
  const text = `${SAVE}progression:\n  graphs: 5\n`;
  setYamlTextareaValue(text);
  expect(await HANDLERS.unlockMaxEverything()).toBe(false);
  expect(status()).toMatch(/^❌ Failed to apply Unlock \/ Max Everything: .*graphs/);
  expect(showMessage).toHaveBeenCalledWith(expect.stringContaining('Max Everything: Error: '));
  expect(getYamlTextareaValue()).toBe(text);
});

it('without game data a run is not reported as applied, and writing waits for it', async () => {
  // The run is deliberately not awaited here: `landed` has to wait for it. Level 70 is set by the
  // last step, so finding it also shows that steps without data do not stop the later ones.
  const run = HANDLERS.unlockMaxEverything();
  await saveChanges.landed();
  expect(getYamlTextareaValue()).toContain('level: 70');
  expect(await run).toBe(false);
  expect(status()).toContain('⚠️ Unlock / Max Everything was applied only in part.');
});
