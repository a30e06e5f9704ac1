// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { encodeSerial } from '../../../../../../simulator/services/serial_format';
import { type Decoded, decodeOneSerial } from '../../../serial/serial_calls';
import { SEVERAL_ITEMS, showError } from '../../builder/messages';
import { strictBuilder } from '../../instances';
import { lineOf, sampleData } from '../../rules/fixture';
import { newItem } from '../../work_item';
import { detailCard } from '../card/detail_card';
import { lastValidated, onValidated } from '../hand_off';
import { decodeAndValidateSerial, validateLine } from './single_validator';

vi.mock('../../../gamedata/game_data', () => ({ gameData: () => sampleData }));
vi.mock('../../builder/messages');
vi.mock('../card/detail_card', { spy: true });
vi.mock('../../../serial/serial_calls', { spy: true });

const LINE = lineOf('jak_sg', 'comp_05_legendary part_body part_barrel_01 part_mag_01 weapon:part_fire');
const takeOver = vi.fn();
onValidated(takeOver);
beforeEach(() => {
  document.body.innerHTML = '<textarea id="serialInput"></textarea><div id="serialValidationResult"></div>';
});
afterEach(() => vi.clearAllMocks());

test.each([
  ['drawing the card', vi.mocked(detailCard), []],
  ['the builder that follows', takeOver, [['Odd data']]],
])('the fallback card steps in when %s fails, and the item stays checked', async (_, step, errors) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  step.mockImplementationOnce(() => {
    throw new Error('Odd data');
  });
  await validateLine(strictBuilder, LINE, newItem());
  expect(document.querySelector('h3')?.textContent).toBe('✓ VUZED - Decoded Serial');
  expect(lastValidated(strictBuilder)?.result.valid).toBe(true);
  expect(vi.mocked(showError).mock.calls).toEqual(errors);
});

test('two pasted items are refused, and no builder gets their parts as one', async () => {
  await validateLine(strictBuilder, `${LINE}\n${LINE}`, newItem());
  expect(document.querySelector('[role=alert]')?.textContent).toBe(SEVERAL_ITEMS);
  expect(takeOver).not.toHaveBeenCalled();
});

const SOUND: Decoded = { ok: true, line: LINE };
const FAILED: Decoded = { ok: false, message: 'timeout' };
test.each<[string, Decoded | null, Decoded | null]>([
  ['an answer to the first press counts', SOUND, null],
  ['it may also come to the second alone', null, SOUND],
  ['a failure is not told while another answer may come', FAILED, SOUND],
])('whoever presses again because the service is slow: %s', async (_, ...answers) => {
  for (const answer of answers)
    vi.mocked(decodeOneSerial).mockReturnValueOnce(
      answer ? Promise.resolve(answer) : new Promise<Decoded>(() => {}),
    );
  void validateLine(strictBuilder, encodeSerial(LINE), newItem());
  void decodeAndValidateSerial(strictBuilder);
  await vi.waitFor(() => expect(document.querySelector('.result-card')).not.toBeNull());
  expect(lastValidated(strictBuilder)).toMatchObject({ line: LINE, base85: encodeSerial(LINE) });
});
