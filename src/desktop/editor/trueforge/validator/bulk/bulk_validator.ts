/** The validator for whole lists. One run counts at a time: a newer one ends the one before it. */
import { byId, make } from '../../../../../shared/dom/elements';
import { onPress } from '../../../../../shared/dom/press';
import { setText } from '../../../../../shared/dom/status_text';
import { errorText } from '../../../../../shared/text';
import { breather, delay, nextFrame } from '../../../../../shared/time';
import { gameData, onGameData } from '../../../gamedata/game_data';
import { neededGameData } from '../../../gamedata/load/needed_data';
import {
  ensurePack4RavorLoaded,
  isPack4Loaded,
  textMightReferencePack4ClassMod,
} from '../../../gamedata/load/pack4';
import { isBase85Format, vuzedBulkDeserializeSerials } from '../../../serial/serial_calls';
import { hideVuzedActivityPill, showVuzedActivityPill } from '../../../shell/activity_pill';
import { hideError, showError } from '../../builder/messages';
import { mayReplaceCode } from '../../handoff/unkept_items';
import { strictBuilder } from '../../instances';
import { newItem } from '../../work_item';
import { detailCard, type LineChange } from '../card/detail_card';
import { closeValidationDetailsModal, openValidationDetailsModal } from '../card/modal';
import { callout, leadToResult, revealResult } from '../card/pieces';
import { validatorHandOffs } from '../hand_off';
import { getOrValidateSerialResult } from '../item_results';
import { RED } from '../outcome';
import { showChangedLine } from '../single/single_validator';
import {
  type BulkSerialLine,
  extractSerialsFromInput,
  SLICE,
  withFailsAtEnd,
  withItemReplaced,
} from './bulk_lines';
import { bulkReport } from './bulk_report';
import { type BulkItem, type BulkValidationRow, bulkRowHint, judgeItem, textOfItem } from './bulk_rows';

/** The rows on the screen, and the input in which they have their places. */
interface Snapshot {
  readonly inputText: string;
  readonly rows: readonly BulkValidationRow[];
}

let lastBulkValidationSnapshot: Snapshot | null = null;
let runs = 0;
/** The text that the present run is having decoded: a second press for it sends nothing. */
let textInService: string | null = null;

const input = () => byId<HTMLTextAreaElement>('bulkSerialInput');
const resultArea = () => byId('bulkValidationResult');

function show(content: Node | null): void {
  resultArea().replaceChildren(content ?? '');
  resultArea().hidden = !content;
}

/** Lets the page draw and answer its user between the steps of a run, each of which takes a moment. */
const afterDrawing = () =>
  nextFrame()
    .then(nextFrame)
    .then(() => delay(0));

/** Ends the run that is under way. Answers how the next one learns that its own time is over. */
function beginRun(): () => boolean {
  const run = ++runs;
  lastBulkValidationSnapshot = null;
  textInService = null;
  hideVuzedActivityPill();
  return () => run !== runs;
}

/** Decodes and checks every item of the input. */
async function bulkValidateSerials(): Promise<void> {
  const pasted = input().value;
  if (pasted === textInService) return;
  const isOver = beginRun();
  if (!pasted.trim()) {
    showError('Please paste serials to validate');
    return show(null);
  }
  hideError();
  show(make('p', { text: 'Processing serials... Please wait.' }));
  textInService = pasted;
  try {
    await afterDrawing();
    const lines = await extractSerialsFromInput(pasted);
    if (isOver()) return;
    if (!lines.length) throw new Error('No valid serials found in input. Please check the format.');
    show(runMessage(lines));
    const items = await decodeLines(lines, pasted);
    if (isOver()) return;
    textInService = null;
    if (lines.some(({ format }) => format === 'base85') && items.every(({ decoded }) => decoded.ok)) {
      showVuzedActivityPill({ phase: 'Deserialize', hint: 'Bulk deserialization complete!' });
    } else hideVuzedActivityPill();
    await judgeAll(rewriteInput(items, pasted), isOver);
  } catch (error) {
    if (isOver()) return;
    textInService = null;
    hideVuzedActivityPill();
    show(callout(RED, '✗ Validation Error', make('p', { role: 'alert', text: errorText(error) })));
  }
}

function runMessage(lines: readonly BulkSerialLine[]): HTMLElement {
  const serials = lines.filter(({ format }) => format === 'base85').length;
  const decoded = lines.length - serials;
  const request = serials
    ? `Sending ${serials} Base85 ${serials > 1 ? 'serials' : 'serial'} to API (POST request)...`
    : `No API request: all ${decoded} ${decoded > 1 ? 'lines' : 'line'} treated as decoded format.`;
  return make(
    'div',
    { role: 'status' },
    make('p', { text: `Processing ${lines.length} serials...` }),
    make('p', { class: 'muted' }, request, serials > 0 && decoded > 0 && ` ${decoded} already decoded.`),
    make('p', { id: 'bulkProgress' }),
  );
}

const showProgress = (text: string) => setText(resultArea().querySelector('#bulkProgress'), text);

async function decodeLines(lines: readonly BulkSerialLine[], pasted: string): Promise<BulkItem[]> {
  const serials = lines.filter(({ format }) => format === 'base85');
  if (serials.length) {
    const hint = 'Sending to bulk API...';
    showProgress(hint);
    showVuzedActivityPill({ phase: 'Deserialize', hint });
  }
  await afterDrawing();
  const answers = await vuzedBulkDeserializeSerials(serials.map(({ serial }) => serial));
  const decoded = new Map(serials.map((line, at) => [line, answers[at]]));
  const blankLines = pasted.slice(0, pasted.search(/\S/)).split('\n').length - 1;
  return lines.map((line) => ({
    lineNumber: line.lineNumber,
    place: blankLines + line.lineNumber - 1,
    original: line.serial,
    decoded: decoded.get(line) ?? { ok: true, line: line.serial },
  }));
}

interface PlacedItems {
  readonly inputText: string;
  readonly items: readonly BulkItem[];
}

/** Browsers lay a text box out in one go; a longer text would stall the page. */
const LONGEST_REWRITTEN_LIST = 1000;

/**
 * Leaves one item a line in the input, decoded where that worked. The input stays as it is when the service decoded
 * nothing, when the user has typed in it meanwhile, and when the list is very long.
 */
function rewriteInput(items: readonly BulkItem[], pasted: string): PlacedItems {
  const isServiceDown =
    items.some(({ decoded }) => !decoded.ok) && items.every((item) => textOfItem(item) === item.original);
  if (isServiceDown || items.length > LONGEST_REWRITTEN_LIST || input().value !== pasted) {
    return { inputText: pasted, items };
  }
  const inputText = items.map(textOfItem).join('\n');
  if (inputText !== pasted) input().value = inputText;
  return { inputText, items: items.map((item, place) => ({ ...item, place })) };
}

async function judgeAll({ inputText, items }: PlacedItems, isOver: () => boolean): Promise<void> {
  showProgress(gameData() ? 'Validating serials...' : 'Waiting for the game data...');
  await afterDrawing();
  await neededGameData();
  if (isOver()) return;
  const needsAddOn = (item: BulkItem) => textMightReferencePack4ClassMod(textOfItem(item));
  if (!isPack4Loaded() && items.some(needsAddOn)) await ensurePack4RavorLoaded();
  const data = gameData();
  if (!data || isOver()) return;
  const rows: BulkValidationRow[] = [];
  const breathe = breather(SLICE);
  for (const item of items) {
    rows.push(judgeItem(data, item));
    const pause = breathe();
    if (!pause) continue;
    showVuzedActivityPill({
      phase: 'Validating',
      current: rows.length,
      total: items.length,
      hint: bulkRowHint(item),
    });
    await pause;
    if (isOver()) return;
  }
  if (data !== gameData()) return judgeAll({ inputText, items }, isOver);
  hideVuzedActivityPill();
  lastBulkValidationSnapshot = { inputText, rows };
  show(bulkReport(rows, inspect));
}

/** Opens a row's card. */
function inspect(row: BulkValidationRow): void {
  const data = gameData();
  const deserialized = textOfItem(row);
  const result = row.decoded.ok ? getOrValidateSerialResult(data, deserialized) : row;
  const base85 = isBase85Format(row.original) ? row.original : null;
  const card = detailCard(result, {
    data,
    changeLine: (line, change) => (change === 'pick' ? sendToSingle(line, change) : replaceItem(row, line)),
    push: (line) =>
      validatorHandOffs.pushToBuilder?.(strictBuilder, line, result, newItem({ line: deserialized })),
    bulk: {
      lineNumber: row.place + 1,
      sendToSingle: (line) => sendToSingle(line, 'reorder'),
      addToBackpack: () => validatorHandOffs.addToBackpack?.({ deserialized, base85 }),
    },
  });
  openValidationDetailsModal(card);
}

/** Goes on with a row's item in the single validator. Answers false when the user would rather keep the one there. */
async function sendToSingle(line: string, change: LineChange): Promise<boolean> {
  if (!(await mayReplaceCode(strictBuilder, line))) return false;
  await showChangedLine(strictBuilder, line, change, newItem());
  return true;
}

async function replaceItem(row: BulkValidationRow, line: string): Promise<void> {
  const text = withItemReplaced(input().value, row.place, [row.original, textOfItem(row)], line);
  if (text === null) throw new Error('Bulk line not found for this inspect view.');
  closeValidationDetailsModal();
  await runOn(text);
}

async function runOn(text: string): Promise<void> {
  input().value = text;
  await bulkValidateSerials();
  leadToResult(resultArea());
}

/** Moves the items that failed the last run below the others, and runs again. */
async function sortBulkFailsToEnd(): Promise<void> {
  const text = input().value;
  const snapshot = lastBulkValidationSnapshot;
  if (!text.trim()) showError('Please paste serials before sorting fails.');
  else if (!snapshot) showError('Run "Validate All Serials" first, then sort fails.');
  else if (snapshot.inputText !== text) {
    showError('Bulk input changed since last validation. Re-run validation before sorting fails.');
  } else if (snapshot.rows.every(({ valid }) => valid)) showError('No failed serials to sort.');
  else await runOn(withFailsAtEnd(text, snapshot.rows));
}

/** Empties the bulk validator; a run that is under way ends. */
export function clearBulkSerialValidator(): void {
  beginRun();
  input().value = '';
  show(null);
  closeValidationDetailsModal();
}

const SAMPLE_SLOTS = [0, 1].map((slot) => `      slot_${slot}:\n        serial: '@Ug...'`);

/** The two forms that the input takes, line by line: only the headings are translated. */
const PLACEHOLDER = [
  'YAML format:',
  'inventory:',
  '  items:',
  '    backpack:',
  ...SAMPLE_SLOTS,
  '',
  'OR one per line (Base85 or Deserialized):',
  '@Ug...',
  '@Ug...',
].join('\n');

const validateAndReveal = () => revealResult(resultArea(), '.bulk-counts', bulkValidateSerials());

/** Binds the bulk validator. New game data renew the verdicts that it shows. */
export function wireBulkValidator(): void {
  input().placeholder = PLACEHOLDER;
  byId('bulkValidateBtn').addEventListener('click', validateAndReveal);
  onPress(byId('bulkSortFailsBtn'), sortBulkFailsToEnd);
  byId('bulkClearBtn').addEventListener('click', clearBulkSerialValidator);
  onGameData(() => {
    const snapshot = lastBulkValidationSnapshot;
    if (snapshot) void judgeAll({ inputText: snapshot.inputText, items: snapshot.rows }, beginRun());
  });
}
