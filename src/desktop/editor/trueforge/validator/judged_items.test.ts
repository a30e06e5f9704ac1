import { expect, test } from 'vitest';
import { sampleRecord } from '../../../../../simulator/sample_data/game_data/record_fixture';
import { modded, type SampleItem, sampleItem } from '../../../../../simulator/sample_data/item_codes';
import { JUDGED_ITEMS } from '../../../../../simulator/sample_data/judged_items';
import { Random } from '../../../../../simulator/sample_data/random';
import type { FindingKind } from './findings';
import { SERIAL_VALIDATION_CLASS } from './outcome';
import { validateSerialCore } from './validate_serial';

const data = sampleRecord();

test.each(JUDGED_ITEMS)('$line is judged $asGame, and $asModded as a modded item', (item) => {
  const classOf = (moddedRelaxedValidation: boolean) =>
    validateSerialCore(data, item.line, { moddedRelaxedValidation }).details?.validationClass;
  expect([classOf(false), classOf(true)]).toEqual([
    SERIAL_VALIDATION_CLASS[item.asGame],
    SERIAL_VALIDATION_CLASS[item.asModded],
  ]);
});

const { FAIL_ORDER, FAIL_TAG_DEPS, HARD_FAIL, MODDED_BUILD } = SERIAL_VALIDATION_CLASS;
const HARD = [HARD_FAIL, HARD_FAIL];
const SOFT = [FAIL_TAG_DEPS, MODDED_BUILD];

const shotgun = (parts: string) => `18, 0, 1, 50| 2, 7|| ${parts}|`;

/**
 * For each rule an item that breaks this one alone, judged by hand: what is to be said of it, and its verdicts as an
 * item of the game and as a modded one. The two kinds left out come of damaged game data.
 */
const BROKEN_RULES: Record<
  Exclude<FindingKind, 'no rules' | 'failed check'> | 'refused part',
  [line: string, finding: string, verdicts: string[]]
> = {
  'no composition': [shotgun('{8} {9} {10} {13} {17} {18} {40} {49} {62}'), 'Missing component', HARD],
  'several compositions': [
    shotgun('{4} {5} {8} {9} {10} {13} {17} {18} {40} {49} {62}'),
    'Multiple components',
    HARD,
  ],
  duplicate: [
    shotgun('{5} {8} {9} {9} {10} {11} {13} {17} {18} {40} {49} {62}'),
    'Duplicate part "part_body_a"',
    HARD,
  ],
  'several firmware': [
    shotgun('{5} {8} {9} {10} {13} {17} {18} {40} {49} {62} {244:6} {244:7}'),
    'Multiple firmware parts',
    HARD,
  ],
  'foreign part': [
    shotgun('{5} {8} {9} {10} {13} {17} {18} {3:20} {40} {49} {62}'),
    'wrong root',
    [HARD_FAIL, MODDED_BUILD],
  ],
  'slot order': [
    shotgun('{5} {9} {8} {10} {13} {17} {18} {40} {49} {62}'),
    'Out-of-order parts',
    [FAIL_ORDER, MODDED_BUILD],
  ],
  'tier order': [
    // The body has brought the first point of this skill.
    '254, 0, 1, 50| 2, 7|| {217} {221} {66} {171} {203}|',
    'already has red_4_2_tier_1',
    SOFT,
  ],
  exclusion: [
    shotgun('{5} {8} {9} {10} {13} {17} {18} {40} {49} {62} {70} {71}'),
    'Excludes tags in pool: long_foregrip',
    HARD,
  ],
  prerequisite: [
    shotgun('{5} {8} {9} {10} {13} {17} {18} {27} {40} {49} {62}'),
    'Missing dependencies: barrel_02',
    SOFT,
  ],
  'refused part': [
    // This legendary has a barrel of its own.
    shotgun('{6} {8} {9} {10} {13} {15} {17} {18} {40} {49} {62}'),
    'Not in allowed parts for barrel',
    SOFT,
  ],
  'tag cap': [
    shotgun('{5} {8} {9} {10} {13} {17} {18} {37} {38} {40} {49} {62}'),
    'Too many parts with tag "licensed": found 2, maximum 1 allowed',
    SOFT,
  ],
  'missing in slot': [
    shotgun('{5} {8} {9} {10} {13} {17} {18} {40} {49}'),
    'Missing required grip: need 1, found 0',
    HARD,
  ],
  'too many in slot': [
    shotgun('{5} {8} {9} {10} {13} {17} {18} {40} {49} {62} {63}'),
    'Too many grip parts: found 2, maximum 1 allowed',
    HARD,
  ],
  'missing accessory': [
    shotgun('{5} {8} {9} {13} {17} {18} {40} {49} {62}'),
    'Compatibility: Missing required body_acc: need 2, found 1',
    HARD,
  ],
  'too many accessories': [
    shotgun('{5} {8} {9} {10} {13} {17} {18} {19} {20} {21} {40} {49} {62}'),
    'Compatibility: Too many barrel_acc parts: found 5, maximum 4 allowed',
    HARD,
  ],
};

test.each(Object.entries(BROKEN_RULES))('an item that breaks one rule, "%s", is told so', (_, broken) => {
  const [line, finding, verdicts] = broken;
  const { details } = validateSerialCore(data, line);
  const relaxed = validateSerialCore(data, line, { moddedRelaxedValidation: true }).details;
  const { validationIssues = [], tagErrors = [], exclusionErrors = [] } = details ?? {};
  expect([...new Set([...validationIssues, ...tagErrors, ...exclusionErrors])]).toEqual([
    expect.stringContaining(finding),
  ]);
  expect([details?.validationClass, relaxed?.validationClass]).toEqual(verdicts);
});

test('all other items of the sample data are as the game makes them, or modded where they are called so', () => {
  const random = new Random(1);
  const items = Array.from({ length: 300 }, () => sampleItem(random));
  const isValid = ({ line }: SampleItem) => validateSerialCore(data, line).valid;
  expect(items.filter((item) => !isValid(item) || isValid(modded(item)))).toEqual([]);
});
