import { pinnedSignature } from '../../shell/seed/loot_signature';
import { moddedBuilder, picksChanged, type TrueforgeInstance } from '../instances';
import { clearMiSimpleBuilderToPlaceholder } from '../modded/simple/simple_builder';
import { endItems } from '../output/item_fields';
import { FIRST_FIELDS } from '../text/given_item';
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
  moddedBuilder.nextFields = { ...moddedBuilder.nextFields, firmwareLock: false, buyback: false, skin: null };
  clearAllSelectedParts(moddedBuilder);
}

/** Empties a builder's whole tab. The Modded builder keeps its flags, the other one its skin. */
export function clearBuilderTab(instance: TrueforgeInstance): void {
  clearSerialDecoderValidator(instance);
  const { firmwareLock, buyback, skin } = instance.nextFields;
  const kept = instance.relaxedPicker ? { firmwareLock, buyback } : { skin };
  instance.nextFields = { ...FIRST_FIELDS, seed: String(pinnedSignature() ?? FIRST_FIELDS.seed), ...kept };
  clearAllSelectedParts(instance);
  if (!instance.relaxedPicker) clearBulkSerialValidator();
}
