import { gameData } from '../../gamedata/game_data';
import { indexOf } from '../../gamedata/index';
import { ensurePack4RavorLoaded, textMightReferencePack4ClassMod } from '../../gamedata/load/pack4';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { isBase85Format } from '../../serial/serial_calls';
import { rootViewOf } from '../builder/inner_tabs';
import { builtText, moddedBuilder, type TrueforgeInstance, tfGeneratedHumanEl } from '../instances';
import { getRootsInBuilderDisplayOrder } from '../roots/root_order';
import { builtLine, partListOf } from '../text/built_line';
import { changedText, type GivenItem } from '../text/given_item';
import { pastedItem } from '../validator/pasted_item';
import { readItemFields, showItemFields } from './item_fields';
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
export function followPicks(instance: TrueforgeInstance): void {
  if (!instance.item.given?.picks) instance.item.given = null;
  updateFinalOutput(instance);
}

/** Writes a builder's item-code lines anew from its picks and fields, and fetches their serial. */
export function updateFinalOutput(instance: TrueforgeInstance): void {
  const { given } = instance.item;
  const data = gameData();
  const fields = readItemFields(instance);
  if (given && !given.picks) {
    showOutput(instance, isLine(given.line) ? changedText(given, fields) : given.line);
    return;
  }
  const lines = data
    ? pickedRoots(instance, data).map((root) =>
        builtLine(data, root, rootPicks(instance, root), fields, given),
      )
    : [];
  showOutput(instance, lines.filter(Boolean).join('\n'));
}

function showOutput(instance: TrueforgeInstance, text: string): void {
  tfGeneratedHumanEl(instance).value = text;
  outputChanged(instance, text);
}

function outputChanged(instance: TrueforgeInstance, text: string): void {
  const { given } = instance.item;
  void serializeToBase85(instance, isLine(text) ? text : '', text === given?.line ? given.serial : null);
  for (const listener of listeners) listener(instance);
}

/** Follows an edit of the Modded builder's line. What it says of level, seed, flags and skin goes into the fields. */
export function onGenEdit(): void {
  const line = pastedItem(builtText(moddedBuilder));
  if (isLine(line)) {
    if (textMightReferencePack4ClassMod(line)) void ensurePack4RavorLoaded();
    showItemFields(moddedBuilder, line);
  }
  moddedBuilder.item.given = line ? { line, fields: readItemFields(moddedBuilder) } : null;
  outputChanged(moddedBuilder, line);
}
