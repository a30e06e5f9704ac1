import { byId } from '../../../../shared/dom/elements';
import { moddedBuilder, picksChanged, type TrueforgeInstance } from '../instances';
import { clearMiSimpleBuilderToPlaceholder } from '../modded/simple/simple_builder';
import { endItems, resetLevelAndSeed, showSkin } from '../output/item_fields';
import { clearBulkSerialValidator } from '../validator/bulk/bulk_validator';
import { clearSerialDecoderValidator } from '../validator/single/single_validator';

/** Drops what is picked in a builder, and what was pasted into its item-code field. */
export function clearAllSelectedParts(instance: TrueforgeInstance): void {
  endItems(instance);
  if (instance.relaxedPicker) clearMiSimpleBuilderToPlaceholder();
  picksChanged(instance);
}

/** Empties the Modded builder with its parser, skin and flags; level and seed stay for the next item. */
export function clearModdedParserOutputAndSelection(): void {
  for (const id of ['mi_firmwareLock', 'mi_buyback']) byId<HTMLInputElement>(id).checked = false;
  clearSerialDecoderValidator(moddedBuilder);
  showSkin(moddedBuilder, null);
  clearAllSelectedParts(moddedBuilder);
}

/** Empties a builder's whole tab. The Modded builder keeps its flags, the other one its skin. */
export function clearBuilderTab(instance: TrueforgeInstance): void {
  clearSerialDecoderValidator(instance);
  if (instance.relaxedPicker) showSkin(instance, null);
  else clearBulkSerialValidator();
  resetLevelAndSeed(instance);
  clearAllSelectedParts(instance);
}
