import { gameData } from '../../gamedata/game_data';
import { suppressScrollToTopOnce, switchTab } from '../../shell/tabs';
import { switchVuzedTab } from '../builder/inner_tabs';
import { showError, showSuccess } from '../builder/messages';
import {
  builderEl,
  dropPicks,
  isShown,
  moddedBuilder,
  picksChanged,
  setPartLines,
  strictBuilder,
  type TrueforgeInstance,
} from '../instances';
import {
  applyMiSimpleBuilderFromRootKey,
  clearMiSimpleBuilderToPlaceholder,
} from '../modded/simple/simple_builder';
import { showHeadOfLine, showSkin } from '../output/item_fields';
import { expandTrueforgeRootsForRootKey } from '../roots/browser';
import { skinOfLine } from '../text/skin_tail';
import type { SerialValidationResult } from '../validator/result';
import { type LoadedItem, moddedItemOf, repairedItemOf, strictItemOf } from './picks_of_line';

interface ValidatorPushOptions {
  /** Loads any item into the Modded builder, instead of a sound one into the other. */
  readonly moddedRelaxed?: boolean;
  /** Does not tell of a refusal; in the Modded builder also does not scroll or confirm. */
  readonly inventoryPushSilent?: boolean;
  /** For an item whose parts are out of order: the line as the user has put it right. */
  readonly reorderedLine?: string;
}

/** Makes a checked item the one that a builder holds, and shows it there. A refused item changes nothing. */
export function pushValidationToTrueforge(
  result: SerialValidationResult | null,
  { moddedRelaxed = false, inventoryPushSilent = false, reorderedLine }: ValidatorPushOptions = {},
): boolean {
  const item = itemOf(result, moddedRelaxed, reorderedLine);
  if (typeof item === 'string') {
    if (!inventoryPushSilent) showError(item);
    return false;
  }
  const instance = moddedRelaxed ? moddedBuilder : strictBuilder;
  load(instance, item);
  if (moddedRelaxed && inventoryPushSilent) return true;
  scrollToRoot(instance, item.root.key);
  showSuccess(moddedRelaxed ? 'Applied parts to Modded Items builder' : 'Pushed serial to Trueforge');
  return true;
}

/** Lets the builder follow an item that the validator repairs, unless that would cost the user one of their own picks. */
export function followRepairedItem({ details }: SerialValidationResult): void {
  const data = gameData();
  const item = data && details && repairedItemOf(data, details);
  if (!item) return;
  const keepsPicks = [...strictBuilder.selectedParts].every(([rootKey, picks]) =>
    [...picks].every((key) => rootKey === item.root.key && item.keys?.has(key)),
  );
  if (keepsPicks) load(strictBuilder, item);
}

function itemOf(result: SerialValidationResult | null, isModded: boolean, reordered?: string) {
  const data = gameData();
  if (!result?.details) return 'No validation data.';
  if (!data) return 'No data loaded.';
  return isModded ? moddedItemOf(data, result.details.inputSerial) : strictItemOf(data, result, reordered);
}

function load(instance: TrueforgeInstance, { root, details, keys, lines }: LoadedItem): void {
  dropPicks(instance);
  if (lines) {
    // The pickers start afresh, also for another item of the same root.
    clearMiSimpleBuilderToPlaceholder();
    setPartLines(root.key, lines);
    applyMiSimpleBuilderFromRootKey(root.key);
  } else instance.selectedParts.set(root.key, new Set(keys));
  showHeadOfLine(instance, details.inputSerial);
  showSkin(instance, skinOfLine(details.inputSerial));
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
  (card ?? builderEl(instance, 'rootsContent')).scrollIntoView({ block: 'start' });
}
