import { focusOn, isTyping } from '../../../../shared/dom/focus';
import { gameData } from '../../gamedata/game_data';
import { suppressScrollToTopOnce, switchTab } from '../../shell/tabs';
import { switchVuzedTab } from '../builder/inner_tabs';
import { showError, showSuccess } from '../builder/messages';
import {
  builderEl,
  holdsItem,
  isShown,
  moddedBuilder,
  picksChanged,
  setPartLines,
  strictBuilder,
  type TrueforgeInstance,
  takeOut,
} from '../instances';
import {
  applyMiSimpleBuilderFromRootKey,
  clearMiSimpleBuilderToPlaceholder,
} from '../modded/simple/simple_builder';
import { picksOf } from '../output/final_output';
import { endItems, readItemFields, showItemFields } from '../output/item_fields';
import { expandTrueforgeRootsForRootKey } from '../roots/browser';
import type { GivenItem } from '../text/given_item';
import type { LineChange } from '../validator/card/detail_card';
import { lastValidated, type Validated } from '../validator/hand_off';
import type { SerialValidationResult } from '../validator/result';
import type { WorkItem } from '../work_item';
import { type LoadedItem, moddedItemOf, repairedItemOf, strictItemOf } from './picks_of_line';
import { holdsUnkeptItem } from './unkept_items';

interface ValidatorPushOptions {
  /** The item that the line is a form of. */
  readonly item: WorkItem;
  /** Loads any item into the Modded builder, instead of a sound one into the other. */
  readonly moddedRelaxed?: boolean;
  /** Does not tell of a refusal; in the Modded builder also does not scroll or confirm. */
  readonly inventoryPushSilent?: boolean;
  /** For an item whose parts are out of order: the line as the user has put it right. */
  readonly reorderedLine?: string;
  /** The serial of the very line that was checked. The builder then takes that line as it is, in whatever order. */
  readonly serial?: string | null | undefined;
}

/** Makes a checked item the one that a builder holds, and shows it there. A refused item changes nothing. */
export function pushValidationToTrueforge(
  result: SerialValidationResult | null,
  options: ValidatorPushOptions,
): boolean {
  const { moddedRelaxed = false, inventoryPushSilent = false, reorderedLine, serial } = options;
  const loaded = itemOf(result, moddedRelaxed, reorderedLine);
  if (typeof loaded === 'string') {
    if (!inventoryPushSilent) showError(loaded);
    return false;
  }
  const instance = moddedRelaxed ? moddedBuilder : strictBuilder;
  const line = (serial && result?.details?.inputSerial) || loaded.details.inputSerial;
  load(instance, loaded, { line, serial: serial ?? knownSerialOf(line) }, options.item);
  if (moddedRelaxed && inventoryPushSilent) return true;
  scrollToRoot(instance, loaded.root.key);
  showSuccess(moddedRelaxed ? 'Applied parts to Modded Items builder' : 'Pushed serial to Trueforge');
  return true;
}

/** The serial from which the validator has decoded a line. */
function knownSerialOf(line: string): string | null {
  const validated = lastValidated(strictBuilder);
  return validated?.line === line ? validated.base85 : null;
}

/**
 * Lets the builder follow an item that the validator repairs: always when it is its own, else when a part was added and
 * that costs the user neither picks nor an item that the builder alone holds.
 */
export function followRepairedItem({ item, result: { details } }: Validated, change: LineChange): void {
  const data = gameData();
  const repaired = data && details && repairedItemOf(data, details);
  if (!repaired) return;
  const keepsPicks = [...strictBuilder.selectedParts].every(([rootKey, picks]) =>
    [...picks].every((key) => rootKey === repaired.root.key && repaired.keys?.has(key)),
  );
  if (holdsItem(strictBuilder, item) || (change === 'pick' && keepsPicks && !holdsUnkeptItem(strictBuilder)))
    load(strictBuilder, repaired, { line: repaired.details.inputSerial }, item);
}

function itemOf(result: SerialValidationResult | null, isModded: boolean, reordered?: string) {
  const data = gameData();
  if (!result?.details) return 'No validation data.';
  if (!data) return 'No data loaded.';
  return isModded ? moddedItemOf(data, result.details.inputSerial) : strictItemOf(data, result, reordered);
}

function load(
  instance: TrueforgeInstance,
  { root, keys, lines }: LoadedItem,
  came: Pick<GivenItem, 'line' | 'serial'>,
  item: WorkItem,
): void {
  if (holdsItem(instance, item)) takeOut(instance, item);
  else endItems(instance);
  instance.items.set(root.key, item);
  instance.item = item;
  if (lines) {
    // The pickers start afresh, also for another item of the same root.
    clearMiSimpleBuilderToPlaceholder();
    setPartLines(root.key, lines);
    applyMiSimpleBuilderFromRootKey(root.key);
  } else instance.selectedParts.set(root.key, new Set(keys));
  showItemFields(instance, came.line);
  item.fields = readItemFields(instance);
  item.given = { ...came, fields: item.fields, picks: picksOf(instance, root) };
  picksChanged(instance);
  switchVuzedTab(instance, 'roots');
  expandTrueforgeRootsForRootKey(instance, root.key);
}

/** Opens a builder's tab at the card of a root. */
export function scrollToRoot(instance: TrueforgeInstance, rootKey: string): void {
  if (!isShown(instance)) {
    suppressScrollToTopOnce();
    switchTab(instance.tabId);
  }
  const card = expandTrueforgeRootsForRootKey(instance, rootKey);
  // The heading above a card that is usually not listed tells where it is.
  const place = card?.closest<HTMLElement>('.unlisted') ?? card ?? builderEl(instance, 'rootsContent');
  if (!isTyping()) place.scrollIntoView({ block: 'start' });
  focusOn(card?.querySelector('button') ?? place);
}
