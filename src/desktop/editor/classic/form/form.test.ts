// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest';
import { confirmAction } from '../../../../shared/dom/dialogs';
import { byId } from '../../../../shared/dom/elements';
import { classicCatalogue } from '../../host_catalogue/catalogue';
import { flattenedExport, SAMPLE_EXPORTS } from '../../host_catalogue/fixtures/sample_export';
import { processGameData } from '../../host_catalogue/import/process_game_data';
import { enter, openClassicForm } from '../fixtures/form';
import { clearItemEditor } from './clear_form';
import { boxText, getOutputCode, setOutputCode } from './fields';
import { classicForm } from './form_state';
import { copyOutputCode, copySerializedToClipboard } from './output_box';
import { loadExample } from './read_line';
import { serializeCode } from './serialize_queue';

// confirmAction becomes a mock, so no dialog opens and the test of the selectors can queue the
// answers itself.
vi.mock('../../../../shared/dom/dialogs');

const labels = (id: string) => [...byId<HTMLSelectElement>(id).options].map((option) => option.textContent);
/**
 * The parts already stand in the order in which the form writes them, so this line comes back
 * unchanged when it is read.
 */
const PISTOL = '3, 0, 1, 50| 2, 306|| {99} {5}|';

/** A service that gives these replies in turn. Answers when each request came, counted from now. */
function service(...replies: (object | number)[]): number[] {
  const [start, times] = [Date.now(), [] as number[]];
  vi.stubGlobal('fetch', async (_: string, { signal }: RequestInit) => {
    // push returns the new length, so the first request gets 1 and takes reply 0, the second takes
    // reply 1.
    const reply = replies[times.push(Date.now() - start) - 1];
    const status = typeof reply === 'number' ? reply : 200;
    // A 0, or a request beyond the end of the list, gets no reply: its promise settles only when
    // the caller's signal aborts.
    if (reply) return Response.json(reply, { status });
    return new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)));
  });
  return times;
}

describe.each(Object.entries(SAMPLE_EXPORTS))('over the %s export', (_, data) => {
  // These lines are already in their written form, so equal text shows that flags, seed, nested
  // values, quoted parts and both kinds of skin survive the way through the fields.
  test.each([
    '3, 0, 1, 50| 9, 1| 10, 1| 2, 306|| {99} {5} {1:12} {234:[31 3]} "key"| "c", 70|',
    '255, 0, 1, 60| 2, 1|| {9} {1} {20}| "c", "Cosmetics_Weapon_Mat43_Snowfall"|',
    '300, 0, 1, 1| 2, 4096|| {1} {246:27}| "c", "Another_Key"|',
  ])('%s is read and written back unchanged', async (line) => {
    openClassicForm(data());
    await loadExample(line);
    expect(boxText('outputStatus')).toBe('✅ Item code parsed successfully!');
    expect(getOutputCode()).toBe(line);
  });
});

// In the first row the missing seed becomes 1, {99} moves to the front, {0} is dropped and the two
// {9:55} join as {9:[55 55]}. In the second, typeIdOfHeader upper-cases the key, takes DAD for
// Daedalus and AR for Assault Rifle and so finds type 13, while the seed 9000 is lowered to 4096.
test.each([
  ['3, 0, 1, 50|| {5} {9:55} {0} {99}\n{9:55}', '3, 0, 1, 50| 2, 1|| {99} {5} {9:[55 55]}|'],
  ['"dad_ar", 0, 1, 5| 2, 9000|| {5}|', '13, 0, 1, 5| 2, 4096|| {5}|'],
  ['268, 0, 1, 5|| {247:76} {8}|', '268, 0, 1, 5| 2, 1|| {8} {247:76}|'],
])('%s is written in its proper form', async (given, written) => {
  openClassicForm();
  await loadExample(given);
  expect(getOutputCode()).toBe(written);
});

test.each([999, 246])('a line of type %i, which is not on offer, keeps its type', async (typeId) => {
  openClassicForm();
  // This leaves type 3 in the form. The new level below makes the form write its line again, which
  // would show 3 if the type just read had been lost.
  await loadExample(PISTOL);
  await loadExample(`${typeId}, 0, 1, 50| 2, 7|| {27}|`);
  enter('level', '60');
  expect(getOutputCode()).toBe(`${typeId}, 0, 1, 60| 2, 7|| {27}|`);
});

test.each([
  [' ', '⚠️ Please enter an item code'],
  ['3, 0, 1, 50| {5}|', '❌ Error parsing code: Invalid item code format: Missing "||" separator.'],
  ['"JAK", 0, 1, 50|| {5}|', 'Could not find typeId for weapon type string: "JAK".'],
  ['@Ugbad', '❌ Error deserializing: Unreadable'],
])('"%s" is refused and leaves the item alone', async (text, message) => {
  openClassicForm();
  service({ deserialized: PISTOL }, { error: 'Unreadable' });
  await loadExample('@Uggood');
  await loadExample(text);
  expect(boxText('outputStatus')).toContain(message);
  expect(getOutputCode()).toBe(PISTOL);
});

// A pinned 77 is used both times. 5000 is out of range: reading keeps the line's own 306, while
// clearing, which has no other seed to keep, lowers it to 4096.
test.each([
  ['77', '77', '77'],
  ['5000', '306', '4096'],
])('the pinned seed %s gives %s when reading and %s when clearing', async (pinned, read, cleared) => {
  openClassicForm();
  localStorage.setItem('permanentSeed', pinned);
  localStorage.setItem('replaceSeedOnLoad', 'true');
  await loadExample(PISTOL);
  expect(boxText('seed')).toBe(read);
  clearItemEditor();
  expect([boxText('seed'), boxText('level'), getOutputCode()]).toEqual([
    cleared,
    '70',
    'Please select a Type ID first',
  ]);
  expect(boxText('partsContainer')).toContain('No parts added yet.');
});

test('the fields write the line, and a flag makes the seed optional', async () => {
  openClassicForm();
  await loadExample(`${PISTOL} "c", "Cosmetics_Weapon_Shiny_1"|`);
  // The number empties the list that held the skin's name, and classicLine writes digits without
  // quotes.
  enter('skinCustomizationValue', '109');
  byId('firmwareLock').click();
  // With a flag set, classicLine leaves an empty seed out, so "9, 1" is followed directly by "||".
  enter('seed', '');
  expect(getOutputCode()).toBe('3, 0, 1, 50| 9, 1|| {99} {5}| "c", 109|');
});

test('what is typed into the output box is read after a pause and stays as typed', async () => {
  openClassicForm();
  service();
  enter('outputCode', '3, 0, 1');
  await vi.advanceTimersByTimeAsync(500);
  // Half a line without "||" is no error while someone types: no message appears, and the updating
  // flag is down again.
  expect([classicForm.isUpdatingFromCode, boxText('outputStatus')]).toEqual([false, '']);
  enter('outputCode', '3, 0, 1, 9|| {5}  {99}');
  await vi.advanceTimersByTimeAsync(500);
  // Writing the line anew would put {99} first and close the double blank, so equal text shows
  // that the box was not overwritten.
  expect([boxText('level'), getOutputCode()]).toEqual(['9', '3, 0, 1, 9|| {5}  {99}']);
});

/** A service that keeps back its replies. Each entry of the answer sends one, in the order of the requests. */
function slowService(): ((reply: object) => void)[] {
  const replies: ((reply: object) => void)[] = [];
  // Each request stores its resolver and waits, so replies[0] belongs to the first one however
  // late it is called. The signal is ignored, so a reply still arrives after an abort.
  vi.stubGlobal('fetch', async () => {
    return Response.json(await new Promise<object>((resolve) => replies.push(resolve)));
  });
  return replies;
}

const SMG = '21, 0, 1, 9| 2, 7|| {5}|';

test.each<[string, () => unknown, string]>([
  ['a line that was read', () => loadExample(SMG), SMG],
  ['a line that is being typed', () => enter('outputCode', SMG), SMG],
  ['a cleared form', clearItemEditor, 'Please select a Type ID first'],
])('a serial that is decoded late does not replace %s', async (_, meanwhile, line) => {
  openClassicForm();
  const replies = slowService();
  const reading = loadExample('@Ugslow');
  await meanwhile();
  replies[0]!({ deserialized: PISTOL });
  // The late reply must be fully handled before the checks, or they would pass too early.
  await reading;
  expect(getOutputCode()).toBe(line);
  expect(boxText('itemCodeInput')).not.toBe(PISTOL);
});

test.each([
  ['clearing', clearItemEditor],
  ['another maker', () => enter('manufacturer', 'Maliwan')],
])('after %s the former item leaves no serial, not even a late one', async (_, leave) => {
  openClassicForm();
  const replies = slowService();
  enter('manufacturer', 'Jakobs');
  enter('typeId', '3');
  await vi.advanceTimersByTimeAsync(150);
  replies[0]!({ serial_b85: '@Ugpistol' });
  await vi.advanceTimersByTimeAsync(500);
  expect(boxText('serializedOutput')).toBe('@Ugpistol');
  leave();
  // A second request is still open when the form moves on. Its reply belongs to the former item
  // and must not bring the serial back.
  replies[1]!({ serial_b85: '@Ugpistol' });
  await vi.advanceTimersByTimeAsync(0);
  expect(boxText('serializedOutput')).toBe('Serialized code will appear here...');
});

describe('the queue', () => {
  const [first, second] = [{ serial_b85: '@Ug1' }, { serial_b85: '@Ug2' }];
  const error = { error: 'No' };

  // Two calls are queued in each row. After a success or a 400 the next request follows 500 ms
  // later. A 503, a 429 or a reply without a serial is tried again after 1000 ms and then after
  // 2000 ms: in "gives up" the second call asks at 500, 1500 and 3500, then yields null. In the
  // last row, the first request must be aborted before the next can go out at 31,000.
  test.each([
    ['keeps its distance', [first, second], [0, 500], ['@Ug1', '@Ug2']],
    ['asks again', [503, 429, first, second], [0, 1000, 3000, 3500], ['@Ug1', '@Ug2']],
    ['takes a refusal', [400, second], [0, 500], [null, '@Ug2']],
    ['gives up', [first, error, {}, error], [0, 500, 1500, 3500], ['@Ug1', null]],
    ['outlives a lost reply', [0, first, second], [0, 31_000, 31_500], ['@Ug1', '@Ug2']],
  ])('%s', async (_, replies, times, serials) => {
    openClassicForm();
    const asked = service(...replies);
    // Setting the box from code fires no input event, so the form does not read the line and the
    // two calls below are the only requests.
    setOutputCode(PISTOL);
    const results = Promise.all([serializeCode(), serializeCode()]);
    expect(window).toMatchObject({ serializeCodeProcessing: true });
    await vi.runAllTimersAsync();
    expect([asked, await results]).toEqual([times, serials]);
    // The box shows the outcome of the last call, even where the first one succeeded.
    expect(boxText('serializedOutput')).toBe(serials[1] ?? 'Error serializing code');
    expect(window).toMatchObject({ serializeCodeProcessing: false });
  });
});

test('placeholders are not copied, and a copy that fails says so', async () => {
  openClassicForm();
  // Writing fails from the start, yet the empty call list below shows that the placeholders
  // stopped both copies before they reached the clipboard.
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('Denied'));
  await copyOutputCode();
  await copySerializedToClipboard();
  expect([boxText('outputStatus'), writeText.mock.calls]).toEqual(['⚠️ No serialized code to copy', []]);
  setOutputCode(PISTOL);
  await copyOutputCode();
  expect([boxText('outputStatus'), writeText.mock.calls]).toEqual([
    '❌ Failed to copy to clipboard',
    [[PISTOL]],
  ]);
});

describe('the selectors', () => {
  test('offer items by maker, and every type to the builder', () => {
    openClassicForm();
    expect(labels('typeId')).toEqual(['Select Manufacturer first...']);
    expect(labels('manufacturer').slice(0, 3)).toEqual([
      'Select Manufacturer...',
      'Class Mods  NEW!',
      'Daedalus  NEW!',
    ]);
    expect(labels('manufacturer')).not.toContain('Universal  NEW!');
    expect(labels('newPartTypeId')).toEqual(
      expect.arrayContaining(['3 - Jakobs Pistol', '243 - Repkit Substats']),
    );
    enter('manufacturer', 'Jakobs');
    expect(labels('typeId')).toEqual(['Select Type ID...', '3 - Pistol  NEW!', '268 - enhancement']);
    enter('typeId', '268');
    expect(boxText('typeIdInfo')).toBe('Enhancements | 13 parts available');
    expect(getOutputCode()).toBe('268, 0, 1, 70| 2, 1|| |');
  });

  test.each([
    ['typeId', '268', '268, 0, 1, 50| 2, 306|| {5} {99}|'],
    ['manufacturer', 'Maliwan', 'Please select a Type ID first'],
  ])('ask once before another %s gives read parts a new meaning', async (id, value, changed) => {
    openClassicForm();
    processGameData();
    await loadExample(PISTOL);
    // The reset drops calls counted in an earlier row. The first choice is then declined and must
    // change nothing; the second is accepted.
    const ask = vi.mocked(confirmAction).mockReset().mockResolvedValueOnce(false).mockResolvedValueOnce(true);
    enter(id, value);
    await vi.advanceTimersByTimeAsync(0);
    expect([boxText('manufacturer'), getOutputCode(), byId('typeIdWarning').hidden]).toEqual([
      'Jakobs',
      PISTOL,
      true,
    ]);
    enter(id, value);
    // Advancing by 0 ms lets the promised answer settle before the form is checked.
    await vi.advanceTimersByTimeAsync(0);
    expect([ask.mock.calls.length, getOutputCode(), byId('typeIdWarning').hidden]).toEqual([
      2,
      changed,
      false,
    ]);
  });
});

const endless: Record<string, unknown> = { type_id: 3 };
// The object contains itself, so a walk through the part types ends only when the call stack
// overflows.
endless.part_types = { Body: endless };

test.each([
  [null, 'No game data to process'],
  ['<html>', 'no export of item parts'],
  [{ parts_by_id: 'none' }, 'no export of item parts'],
  [{ weapons: [], saves: {} }, 'no export of item parts'],
  [{ weapons: { manufacturers: { A: { weapon_types: { B: endless } } } } }, 'call stack'],
])('a malformed export fails with a message and leaves the catalogue as it was (%#)', (data, message) => {
  const good = flattenedExport();
  openClassicForm(good);
  // The copy is needed because the same Map could be changed in place, and comparing it with
  // itself would prove nothing.
  const before = [...classicCatalogue.partsMap];
  expect(() => processGameData(data)).toThrow(message);
  expect([...classicCatalogue.partsMap]).toEqual(before);
  // toBe asks for the very same object, so a rebuilt export with equal content would fail too.
  expect(classicCatalogue.gameData).toBe(good);
});
