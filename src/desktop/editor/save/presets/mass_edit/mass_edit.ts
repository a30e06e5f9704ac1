/** Changes all items of the backpack or of the bank at once. Only their serials and state flags are rewritten. */
import { errorText, readWhole } from '../../../../../shared/text';
import { braskApiFallback, getLocalApiUrl } from '../../../serial/addresses';
import { ITEM_MAX_LEVEL, updateSerialLevel } from '../../../serial/level';
import { deserializeSerialsBulk, isRefusal, requestSerials } from '../../../serial/service';
import type { Splice } from '../../../yaml/splices';
import { whileSaveBusy } from '../../file/save_busy';
import { saveEditorState } from '../../file/save_state';
import type { HeldItem, Inventory } from '../../text/inventory';
import { isSaveSerial, setOwnSerial, setOwnStateFlags, setSerial } from '../../text/item_edits';
import {
  readSaveOutline,
  type SaveInventoryItem,
  type SaveOutline,
  type SlotLocation,
  slotsOf,
} from '../../text/outline';
import {
  addingPart,
  editedLine,
  knownRainbowVomitParts,
  type PartEdit,
  parsePartCode,
  removingParts,
} from './part_edits';
import { BUSY_LEVELS, type PartTool, type PartToolWords, type Progress, type Wording } from './wording';

const ENCODE_TIMEOUT = 120_000;

const UNREAD =
  '❌ The items could not be read, because the serial service does not answer or refuses them. Nothing was changed.';

/** The items that the tools work on. */
export interface MassTarget {
  readonly inventory: Inventory;
  readonly location: SlotLocation;
  readonly words: Wording;
  /** Whether the file's text, with all that was held back, is YAML. */
  isReadable(): boolean;
}

/** What came of a tool. */
export interface MassOutcome {
  message: string;
  /** The items that it changed. */
  count: number;
  /** Names the items that it had to leave out. */
  hint?: string;
}

/** The outcome of a tool that changed nothing. */
export const unchanged = (message: string): MassOutcome => ({ message, count: 0 });

/** Changes every item of the place, beside the backpack's the worn ones too. */
function changeEach(
  { inventory, location, words, isReadable }: MassTarget,
  change: (outline: SaveOutline, item: SaveInventoryItem) => Splice[],
  success: (count: number) => string,
): MassOutcome {
  if (!isReadable()) return unchanged(words.unreadable);
  const places = location === 'backpack' ? [location, 'equipped'] : [location];
  const count = inventory.editEach((outline, item) =>
    places.includes(item.location) ? change(outline, item) : [],
  );
  return { count, message: count ? success(count) : words.nothingToUpdate };
}

/** Gives every item a level. A serial whose level cannot be rewritten stays as it is. */
export const setLevels = (target: MassTarget, level: number, success: (count: number) => string) =>
  changeEach(
    target,
    (outline, item) => setOwnSerial(outline, item, updateSerialLevel(item.serial, level)),
    success,
  );

/** Gives every item the level that the user typed. */
export function massChangeLevel(target: MassTarget, entry: string): MassOutcome {
  if (saveEditorState.isProcessing) return unchanged(BUSY_LEVELS);
  const level = readWhole(entry) ?? 0;
  if (level < 1 || level > ITEM_MAX_LEVEL) return unchanged(target.words.invalidLevel);
  return setLevels(target, level, (count) => target.words.levelSet(level, count));
}

/** Gives every item these state flags in the place of its own; the empty text stands for unseen. */
export function massChangeStateFlags(target: MassTarget, value: string, label: string): MassOutcome {
  if (saveEditorState.isProcessing) return unchanged(target.words.busyFlags);
  return changeEach(
    target,
    (outline, item) => ((item.state_flags ?? '') === value ? [] : setOwnStateFlags(outline, item, value)),
    (count) => target.words.flagsSet(label, count),
  );
}

/** The edit that a tool makes with the code that the user typed, or what is wrong with that. */
function partEditOf(words: Wording, tool: PartTool, entry: string): PartEdit | string {
  if (tool === 'rainbow') return removingParts(knownRainbowVomitParts);
  if (!entry) return words.enterPart[tool];
  const code = parsePartCode(entry);
  if (!code) return words.invalidPart;
  if (tool === 'remove') return removingParts([code]);
  return code.part === undefined ? words.partWithoutValue : addingPart(code.type, code.part);
}

/** Removes parts from every item, or adds one. That takes two requests, however many items there are. */
export async function massEditParts(
  target: MassTarget,
  tool: PartTool,
  entry: string,
  tell: (progress: string) => void,
): Promise<MassOutcome> {
  const { inventory, location, words } = target;
  if (saveEditorState.isProcessing) return unchanged(words[tool].busy);
  const edit = partEditOf(words, tool, entry);
  if (typeof edit === 'string') return unchanged(edit);
  if (!target.isReadable()) return unchanged(words.unreadable);
  const { text, sections } = readSaveOutline(inventory.buffer.read());
  if (!sections[location]) return unchanged(words.noSection);
  const slots = slotsOf(text, sections[location]).length;
  const items = inventory.items().filter((item) => item.location === location);
  if (!items.length) return unchanged(slots ? words.noSerials : words.noSlots);
  const run = { inventory, items, slots, edit, entry, tell, words: words[tool] };
  try {
    // The tools of both tabs share the save's lock, and the items' own file is not written out meanwhile.
    const { process } = run.words;
    return await whileSaveBusy(process, () => inventory.buffer.whileBusy(process, () => rewriteItems(run)));
  } catch (error) {
    console.error(`${run.words.process} failed:`, error);
    return unchanged(run.words.failure(errorText(error)));
  }
}

interface PartRun {
  inventory: Inventory;
  items: readonly HeldItem[];
  slots: number;
  edit: PartEdit;
  entry: string;
  words: PartToolWords;
  tell(progress: string): void;
}

async function rewriteItems({
  inventory,
  items,
  slots,
  edit,
  entry,
  words,
  tell,
}: PartRun): Promise<MassOutcome> {
  const at = (changed: number): Progress => ({
    slots,
    items: items.length,
    kinds: knownRainbowVomitParts.length,
    changed,
  });
  if (words.decoding) tell(words.decoding(at(0)));
  const { results } = await deserializeSerialsBulk([...new Set(items.map(({ serial }) => serial))]);
  const undecoded = items.filter(({ serial }) => !results[serial]);
  if (undecoded.length === items.length) return unchanged(UNREAD);
  const edited = items.flatMap((item) => {
    const line = editedLine(results[item.serial]?.deserialized ?? '', edit);
    return line ? { item, line } : [];
  });
  if (!edited.length) return { ...unchanged(words.nothing(entry)), hint: leftOut(undecoded) };
  if (words.encoding) tell(words.encoding(at(edited.length)));
  const serials = await reencode(
    edited.map(({ line }) => line),
    words,
  );
  const answers = new Map(edited.map(({ item }, place) => [item.id, { item, serial: serials[place]! }]));
  // The text may have changed during the wait: a new serial is only for the item that still has the old one.
  const count = inventory.editEach((outline, item) => {
    const answer = answers.get(item.id);
    if (answer?.item.serial !== item.serial || !isSaveSerial(answer.serial)) return [];
    answers.delete(item.id);
    return setSerial(outline, item, answer.serial);
  });
  const hint = leftOut([...undecoded, ...[...answers.values()].map(({ item }) => item)]);
  return { count, hint, message: count ? words.success(entry, at(count)) : '⚠️ No item was changed.' };
}

const SLOTS_NAMED = 10;

function leftOut(items: readonly HeldItem[]): string {
  if (!items.length) return '';
  const more = items.length - SLOTS_NAMED;
  const named = items.slice(0, SLOTS_NAMED).map(({ key }) => key);
  return `Left as they were, because the service could not convert them or they were edited meanwhile: ${named.join(', ')}${more > 0 ? ` and ${more} more` : ''}.`;
}

/** The serials of these lines, in their order. The second address is only asked when the first does not answer. */
async function reencode(lines: readonly string[], words: PartToolWords): Promise<string[]> {
  const first = await requestSerials(getLocalApiUrl(), lines, ENCODE_TIMEOUT);
  const isSilent = !first.ok && !isRefusal(first.status);
  if (isSilent) console.warn('Primary API bulk serialize failed:', first.message);
  const second = isSilent ? await requestSerials(braskApiFallback(), lines, ENCODE_TIMEOUT) : undefined;
  const { serials } = second ?? first;
  if (!serials) throw new Error(words.encodingError(first, second));
  return serials;
}
