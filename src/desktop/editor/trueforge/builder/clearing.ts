import { moddedBuilder, picksChanged, type TrueforgeInstance } from '../instances';
import { clearMiSimpleBuilderToPlaceholder } from '../modded/simple/simple_builder';
import { endItems, resetLevelAndSeed, writeItemFields } from '../output/item_fields';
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
  clearSerialDecoderValidator(moddedBuilder);
  clearAllSelectedParts(moddedBuilder);
  writeItemFields(moddedBuilder, { firmwareLock: false, buyback: false, skin: null });
}

/** Empties a builder's whole tab. The Modded builder keeps its flags, the other one its skin. */
export function clearBuilderTab(instance: TrueforgeInstance): void {
  clearSerialDecoderValidator(instance);
  clearAllSelectedParts(instance);
  if (instance.relaxedPicker) writeItemFields(instance, { skin: null });
  else clearBulkSerialValidator();
  resetLevelAndSeed(instance);
}
