import { gameData } from '../../gamedata/game_data';
import { indexOf } from '../../gamedata/index';
import { ensurePack4RavorLoaded, textMightReferencePack4ClassMod } from '../../gamedata/load/pack4';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { isBase85Format } from '../../serial/serial_calls';
import { rootViewOf } from '../builder/inner_tabs';
import { moddedBuilder, type TrueforgeInstance, tfGeneratedHumanEl } from '../instances';
import { getRootsInBuilderDisplayOrder } from '../roots/display_order';
import { builtLine, mergeModdedDecodedViewUiIntoHumanSerialText } from '../text/built_line';
import { skinOfLine } from '../text/skin_tail';
import { readItemFields, showSkin } from './item_fields';
import { serializeToBase85 } from './serial_field';

const listeners = new Set<(instance: TrueforgeInstance) => void>();

/** Lets a view follow the item-code text of both builders. */
export function onOutputChanged(listener: (instance: TrueforgeInstance) => void): void {
  listeners.add(listener);
}

/** Whether the user has written in the Modded builder's item-code field since its picks last changed. */
let isWrittenOver = false;

const isLine = (text: string) => text.includes('|') && !isBase85Format(text);

/** The roots with picks that the builder's browser lists, in its order. */
export function pickedRootsInView(
  instance: TrueforgeInstance,
  data: GameDataRecord | null,
): RootDefinition[] {
  if (!instance.selectedParts.size) return [];
  const listed = getRootsInBuilderDisplayOrder(data, rootViewOf(instance));
  return [...new Set(listed.filter(({ key }) => instance.selectedParts.has(key)))];
}

/** Writes a builder's item-code lines from its picks, also over what the user has written there. */
export function followPicks(instance: TrueforgeInstance): void {
  if (instance.relaxedPicker) isWrittenOver = false;
  updateFinalOutput(instance);
}

/** Writes a builder's item-code lines anew from its picks and fields, and fetches their serial. */
export function updateFinalOutput(instance: TrueforgeInstance): void {
  const { selectedParts, miPartLines, relaxedPicker: isModded } = instance;
  const data = gameData();
  const fields = readItemFields(instance);
  const pasted = isModded ? tfGeneratedHumanEl(instance).value.trim() : '';
  if (!data || !selectedParts.size || (isWrittenOver && isLine(pasted))) {
    // A line in the Modded builder's field that no later pick has replaced stays, and follows the fields.
    showOutput(instance, isLine(pasted) ? mergeModdedDecodedViewUiIntoHumanSerialText(pasted, fields) : '');
    return;
  }
  const picked = [...selectedParts.keys()].flatMap((key) => indexOf(data).root(key) ?? []);
  const roots = picked.length > 1 ? new Set([...pickedRootsInView(instance, data), ...picked]) : picked;
  const lines = [...roots].map((root) => {
    const picks = { keys: selectedParts.get(root.key) ?? [], lines: miPartLines.get(root.key), isModded };
    return builtLine(data, root, picks, fields);
  });
  showOutput(instance, lines.filter(Boolean).join('\n'));
}

/** Puts a text into a builder's item-code field, and its serial beside it. */
export function showOutput(instance: TrueforgeInstance, text: string): void {
  tfGeneratedHumanEl(instance).value = text;
  outputChanged(instance, text);
}

function outputChanged(instance: TrueforgeInstance, text: string): void {
  void serializeToBase85(instance, isLine(text) ? text : '');
  for (const listener of listeners) listener(instance);
}

/** Follows an edit of the Modded builder's line. Level, seed, flags and skin are the fields' to say. */
export function onGenEdit(): void {
  const field = tfGeneratedHumanEl(moddedBuilder);
  const typed = field.value.trim();
  isWrittenOver = true;
  if (!isLine(typed)) {
    outputChanged(moddedBuilder, '');
    return;
  }
  if (textMightReferencePack4ClassMod(typed)) void ensurePack4RavorLoaded();
  adoptSkinOfLine(typed);
  const merged = mergeModdedDecodedViewUiIntoHumanSerialText(typed, readItemFields(moddedBuilder));
  // A blank that was just typed must stay, or no further part could be written.
  if (merged.replace(/\s/g, '') !== typed.replace(/\s/g, '')) {
    const caret = Math.min(field.selectionEnd, merged.lastIndexOf('}') + 1 || merged.length);
    field.value = merged;
    field.setSelectionRange(caret, caret);
  }
  outputChanged(moddedBuilder, merged);
}

/** Empty skin fields take the skin of a line that comes into the Modded builder, so that it is not lost. */
export function adoptSkinOfLine(line: string): void {
  const skin = skinOfLine(line);
  if (skin !== null && readItemFields(moddedBuilder).skin === null) showSkin(moddedBuilder, skin);
}
