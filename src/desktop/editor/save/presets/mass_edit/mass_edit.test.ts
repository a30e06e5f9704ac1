/*
 * Runs the mass edit tools on a small save and a small profile, with real serials and a stubbed
 * service. `open` puts one of the two texts into the shared `text`, which the inventory then reads
 * and splices, so a test can compare the text or alter it during a request. `serve` decodes every
 * serial and plays back scripted answers to the requests to encode. Tests of parts must therefore
 * call `open` and `serve` before the tool.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { decodeSerial, encodeSerial } from '../../../../../../simulator/services/serial_format';
import { applySplices } from '../../../yaml/splices';
import { Inventory } from '../../text/inventory';
import { type MassTarget, massChangeLevel, massChangeStateFlags, massEditParts } from './mass_edit';
import { BACKPACK_WORDING, BANK_WORDING } from './wording';

/**
 * The fourth number is the level: 50, 12 and 70. Only the first two lines have part {5}, and the
 * third is already at the highest level, so tools must leave it out of their counts.
 */
const LINES = [
  '8, 0, 1, 50| 2, 306|| {5} {7}| "c", 70|',
  '9, 0, 1, 12| 2, 7|| {5} {6}|',
  '9, 0, 1, 70| 2, 8|| {6}|',
];
/**
 * The quotes belong to the constants, so one can replace another in the YAML directly.
 */
const [A, B, C] = LINES.map((line) => `'${encodeSerial(line)}'`) as [string, string, string];
const slots = (blanks: string) =>
  [`slot_0:`, `  serial: ${A}`, '  state_flags: 9', 'slot_1:', `  serial: ${B}`, 'slot_2:', `  serial: ${C}`]
    .map((line) => blanks + line)
    .join('\n');
/**
 * Serial A occurs in the backpack, among the worn items and in the lost loot, which shows where
 * each tool stops.
 */
const SAVE = `state:
  inventory:
    items:
      backpack:
${slots(' '.repeat(8))}
    equipped_inventory:
      equipped:
        slot_0:
        - serial: ${A}
        - serial: ${B}
lostloot:
  items:
  - serial: ${A}
`;
const PROFILE = `domains:\n  local:\n    shared:\n      inventory:\n        items:\n          bank:\n${slots(' '.repeat(12))}\n`;

let text = '';

function open(location: MassTarget['location']): MassTarget {
  text = location === 'bank' ? PROFILE : SAVE;
  const inventory = new Inventory({
    read: () => text,
    splice(splices) {
      text = applySplices(text, splices);
    },
    whileBusy: (_, work) => work(),
  });
  return {
    inventory,
    location,
    words: location === 'bank' ? BANK_WORDING : BACKPACK_WORDING,
    isReadable: () => true,
  };
}

type Answer = (serials: string[]) => Response;
const works: Answer = (serials) => Response.json(serials);
/**
 * One serial fewer than asked for, so answers could no longer be matched to items by place.
 */
const isShort: Answer = (serials) => Response.json(serials.slice(1));
const refuses = (body: string) => () => new Response(body, { status: 503 });
/**
 * Throwing imitates a service that cannot be reached, as opposed to `refuses`, which does answer,
 * with a 503.
 */
const isGone: Answer = () => {
  throw new Error('No route');
};

/** A service that decodes, and answers the requests to encode in these ways. */
function serve(...answers: Answer[]): void {
  vi.stubGlobal('fetch', async (_: string, request: { body: string }) => {
    const body = JSON.parse(request.body);
    // A request to decode is a bare array, while one to encode is an object. Each encode request
    // uses up one answer, so a test has to list as many as it expects requests.
    if (!Array.isArray(body)) return answers.shift()!(body.deserialized_strings.map(encodeSerial));
    return Response.json(
      Object.fromEntries(body.map((serial) => [serial, { deserialized: decodeSerial(serial) }])),
    );
  });
}

const linesOf = ({ inventory }: MassTarget) => inventory.items().map(({ serial }) => decodeSerial(serial));

beforeEach(() => {
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => void vi.unstubAllGlobals());

it('gives carried and worn items a level and leaves lost loot alone', () => {
  const backpack = open('backpack');
  for (const entry of ['71', '6.5'])
    expect(massChangeLevel(backpack, entry).message).toBe('❌ Please enter a valid level between 1 and 70.');
  // Of the three carried and two worn items, one is already at 70, which leaves 4.
  expect(massChangeLevel(backpack, '70').message).toBe(
    '✅ Changed level to 70 for 4 items (backpack and equipped).',
  );
  const [a, b] = [LINES[0]!.replace('50', '70'), LINES[1]!.replace('12', '70')];
  expect(linesOf(backpack)).toEqual([a, b, LINES[2], a, b, LINES[0]]);
  expect(massChangeLevel(backpack, '70').message).toBe('⚠️ No items found to update.');
});

it('counts only the state flags that change', () => {
  const bank = open('bank');
  expect(massChangeStateFlags(bank, '9', 'Bank').message).toBe(
    '✅ Updated state flags (Bank) on 2 bank item(s).',
  );
  // After the first call all three items have flags 9, so all three change. The empty value
  // removes the line instead of leaving an empty one, hence the comparison with a profile that has
  // none.
  expect(massChangeStateFlags(bank, '', 'Unseen').count).toBe(3);
  expect(text).toBe(PROFILE.replace(/ +state_flags: 9\n/, ''));
});

// Two answers mean that the second address is asked, which happens only after `isGone`. A refusal
// or a short list from the first address is final. Success counts 2 of 3 because the third item
// has no {5}.
it.each<[MassTarget['location'], Answer[], string]>([
  ['backpack', [isGone, works], '✅ Removed {5} from 2 items (out of 3 total).'],
  ['backpack', [isShort], 'Failed to reserialize items: API returned invalid format or wrong length'],
  ['backpack', [refuses('Later')], 'API responded with 503: Later'],
  ['backpack', [isGone, refuses('Later')], 'Fallback API responded with 503'],
  ['backpack', [isGone, isGone], 'Both APIs failed. Last error: No route'],
  ['bank', [works], '✅ Removed {5} from 2 bank item(s).'],
  ['bank', [refuses('')], '❌ Serialization count mismatch'],
  ['bank', [isGone, isShort], '❌ No route'],
])('says what the service did to the %s (%#)', async (location, answers, message) => {
  const target = open(location);
  const before = text;
  serve(...answers);
  expect((await massEditParts(target, 'remove', '{5}', () => {})).message).toContain(message);
  expect(text !== before).toBe(message.startsWith('✅'));
});

it('keeps what was typed meanwhile, and names the items that it left out', async () => {
  const bank = open('bank');
  // During the wait, a new first line shifts every position and slot_1 receives another serial, so
  // its answer no longer fits. The empty answer for slot_2 is no serial. Only slot_0 can be
  // changed, and the hint names the other two.
  serve(([first, second]) => {
    text = `note: typed\n${text.replace(B, A)}`;
    return Response.json([first, second, '']);
  });
  expect(await massEditParts(bank, 'add', '{247:76}', () => {})).toMatchObject({
    message: '✅ Added {247:76} to 1 bank item(s).',
    hint: expect.stringContaining('slot_1, slot_2.'),
  });
  expect(text).toMatch(/^note: typed/);
  expect(linesOf(bank)).toEqual(['8, 0, 1, 50| 2, 306|| {5} {7} {247:76}| "c", 70|', LINES[0], LINES[2]]);
});

it('changes a worn item together with its copy in the backpack', async () => {
  const backpack = open('backpack');
  serve(works);
  // The count covers the backpack's two items, although four serials change: the worn copies
  // follow, while the lost loot keeps its {5}.
  expect((await massEditParts(backpack, 'remove', '{5}', () => {})).count).toBe(2);
  const [a, b] = [LINES[0]!.replace(' {5}', ''), LINES[1]!.replace(' {5}', '')];
  expect(linesOf(backpack)).toEqual([a, b, LINES[2], a, b, LINES[0]]);
});

it.each(['remove', 'add', 'rainbow'] as const)(
  'a part that no item was read for is not reported by "%s"',
  async (tool) => {
    // Here decoding is refused as well. The message must say that the items were not read, since
    // claiming that no item has the part would be unfounded.
    vi.stubGlobal('fetch', refuses('Later'));
    expect(await massEditParts(open('backpack'), tool, '{298:8}', () => {})).toEqual({
      message: expect.stringContaining('❌ The items could not be read'),
      count: 0,
    });
  },
);
