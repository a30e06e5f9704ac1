import { gameData } from '../../gamedata/game_data';
import { indexOf } from '../../gamedata/index';
import { ensurePack4RavorLoaded, textMightReferencePack4ClassMod } from '../../gamedata/load/pack4';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { levelOfSerial, updateSerialLevel } from '../../serial/level';
import { pastedItem } from '../../serial/pasted_items';
import { isBase85Format } from '../../serial/serial_calls';
import { builtText, moddedBuilder, type TrueforgeInstance, tfGeneratedHumanEl } from '../instances';
import { getRootsInBuilderDisplayOrder } from '../roots/root_order';
import { rootViewOf } from '../roots/type_filter';
import { builtLine, partListOf } from '../text/built_line';
import { changedText, type GivenItem, type ItemFields } from '../text/given_item';
import { newItem, type WorkItem } from '../work_item';
import { followFields, readItemFields, showItemFields, storedFields, writeItemFields } from './item_fields';
import { serializeToBase85 } from './serial_field';

const listeners = new Set<(instance: TrueforgeInstance) => void>();

/** Lets a view follow the item-code text of both builders. */
export function onOutputChanged(listener: (instance: TrueforgeInstance) => void): void {
  listeners.add(listener);
}

/** Whether a text is an item-code line rather than a serial or the beginning of something. */
export const isLine = (text: string) => text.includes('|') && !isBase85Format(text);

/** The roots with picks: in the order of the builder's browser, and then those that it does not list. */
export function pickedRoots(instance: TrueforgeInstance, data: GameDataRecord): RootDefinition[] {
  const picked = [...instance.selectedParts.keys()].flatMap((key) => indexOf(data).root(key) ?? []);
  if (picked.length < 2) return picked;
  const listed = getRootsInBuilderDisplayOrder(data, rootViewOf(instance));
  return [...new Set([...listed.filter((root) => picked.includes(root)), ...picked])];
}

/** What is picked on a root in a builder. */
const rootPicks = (
  { selectedParts, miPartLines, relaxedPicker }: TrueforgeInstance,
  { key }: RootDefinition,
) => ({
  keys: selectedParts.get(key) ?? [],
  lines: miPartLines.get(key),
  isModded: relaxedPicker,
});

/** The picks of a root as they stand now, to know later whether they have changed. */
export function picksOf(instance: TrueforgeInstance, root: RootDefinition): GivenItem['picks'] {
  const picks = rootPicks(instance, root);
  const data = gameData();
  return {
    rootKey: root.key,
    held: picks.lines ?? picks.keys,
    partList: data ? partListOf(data, root, picks) : '',
  };
}

/** Writes a builder's item-code lines from its picks, also over a text that it holds without having read it. */
export function followPicks(instance: TrueforgeInstance, rootKey?: string): void {
  turnToItem(instance, rootKey);
  const { item, items } = instance;
  if (items.size && !item.given?.picks) item.given = null;
  updateFinalOutput(instance);
}

/**
 * Goes on with the item of a root, whose values come into the fields. One that begins has the values that the user has
 * set, but not those that came along with the item before.
 */
export function turnToItem(instance: TrueforgeInstance, rootKey = ''): void {
  const { item: former, items, selectedParts } = instance;
  const isFresh = !items.size && !former.given;
  for (const key of items.keys()) if (!selectedParts.has(key)) items.delete(key);
  for (const key of selectedParts.keys())
    if (!items.has(key)) items.set(key, isFresh && !items.size ? former : newItem());
  const left = [...items.values()];
  const next = items.get(rootKey) ?? (left.includes(former) ? former : left.at(-1));
  if (!next || next === former) return;
  instance.item = next;
  if (!next.fields) former.fields = storedFields(instance, former) ?? former.fields;
  writeItemFields(instance, next.fields ?? instance.nextFields);
}

/** Writes a builder's item-code lines anew from its picks and fields, and fetches their serial. */
export function updateFinalOutput(instance: TrueforgeInstance): void {
  const { item, items } = instance;
  const data = gameData();
  const fields = followFields(instance);
  if (item.given && !item.given.picks) {
    item.line = changedCode(item.given, fields);
    showOutput(instance, item.line);
    return;
  }
  const lines = data
    ? pickedRoots(instance, data).map((root) => {
        const own = items.get(root.key)!;
        own.fields ??= instance.nextFields;
        own.line = builtLine(data, root, rootPicks(instance, root), own.fields, own.given);
        return own.line;
      })
    : [];
  showOutput(instance, lines.filter(Boolean).join('\n'));
}

/** A code that the builder holds as a text, with the values that its fields now show otherwise. */
function changedCode(given: GivenItem, fields: ItemFields): string {
  if (isLine(given.line)) return changedText(given, fields);
  return fields.level === given.fields.level
    ? given.line
    : updateSerialLevel(given.line, Number(fields.level));
}

/** Whether the fields say what a serial cannot follow as its level does: its seed, flags and skin stand in its line. */
export const lacksLine = ({ line, given, fields }: WorkItem) =>
  isBase85Format(line) &&
  (['seed', 'firmwareLock', 'buyback', 'skin'] as const).some(
    (name) => fields?.[name] !== given?.fields[name],
  );

function showOutput(instance: TrueforgeInstance, text: string): void {
  tfGeneratedHumanEl(instance).value = text;
  outputChanged(instance, text);
}

function outputChanged(instance: TrueforgeInstance, text: string): void {
  const { given } = instance.item;
  void serializeToBase85(instance, isLine(text) ? text : '', text === given?.line ? given.serial : null);
  for (const listener of listeners) listener(instance);
}

/** Follows an edit of the Modded builder's code. What it says of level, seed, flags and skin goes into the fields. */
export function onGenEdit(): void {
  const { item } = moddedBuilder;
  const line = pastedItem(builtText(moddedBuilder));
  if (isLine(line)) {
    if (textMightReferencePack4ClassMod(line)) void ensurePack4RavorLoaded();
    showItemFields(moddedBuilder, line);
  } else if (!line) writeItemFields(moddedBuilder, moddedBuilder.nextFields);
  else {
    const level = levelOfSerial(line);
    if (level !== undefined) writeItemFields(moddedBuilder, { level: String(level) });
  }
  item.fields = readItemFields(moddedBuilder);
  item.given = line ? { line, fields: item.fields } : null;
  item.line = line;
  outputChanged(moddedBuilder, line);
}
