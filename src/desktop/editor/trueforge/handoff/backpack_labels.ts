/** What the buttons say by which an item goes from a builder or the validator into a save. */
import type { SlotName } from '../../save/inventory/handoff/item_slot';

export interface ButtonFace {
  readonly icon?: string;
  readonly text: string;
  readonly title: string;
}

/** What the validator's field holds: nothing, the line that was checked last, or something else. */
export type FieldState = 'blank' | 'checked' | 'unchecked';

const VALIDATOR_FACES: Record<FieldState, ButtonFace> = {
  blank: {
    icon: '📋',
    text: 'Paste serial',
    title: 'Paste a serial above, then validate and add it to a new backpack slot in your loaded save',
  },
  unchecked: {
    icon: '✓',
    text: 'Validate & Add to Backpack',
    title: 'Runs Decode & Validate on the current field, then adds it to a new backpack slot',
  },
  checked: {
    icon: '📦',
    text: 'Add to Backpack',
    title: 'Add the validated serial in the field to a new backpack slot in your loaded save',
  },
};

export function validatorAddFace(hasSave: boolean, field: FieldState): ButtonFace {
  return hasSave
    ? VALIDATOR_FACES[field]
    : { icon: '💾', text: 'Load Save', title: 'Load a save file to use Add to Backpack' };
}

/** The button beside a builder's item by which that becomes a new one of the save. */
export function builderAddFace(hasSave: boolean): ButtonFace {
  return hasSave
    ? { text: 'Add to Backpack', title: 'Add this item to a new backpack slot in your loaded save' }
    : { text: 'Load Save', title: 'Load a save file; then this button adds items to a new backpack slot' };
}

export function inspectAddFace(hasSave: boolean): ButtonFace {
  return hasSave
    ? { text: 'Add to Backpack', title: 'Add this serial to a new backpack slot in your loaded save' }
    : { text: 'Load Save', title: 'Load a save file first' };
}

function targetOf({ kind, slot }: SlotName): ButtonFace {
  if (kind === 'equipped')
    return { text: 'Update Equipped Slot', title: `Overwrite the equipped slot: ${slot}` };
  return kind === 'bank'
    ? { text: `Overwrite Bank Slot ${slot}`, title: `Overwrite the original item in bank slot ${slot}` }
    : { text: `Overwrite Slot ${slot}`, title: `Overwrite the original item in slot ${slot}` };
}

/** `field` is what the validator's field holds; a builder's item needs no check. */
export function overwriteFace(edited: SlotName, field?: FieldState): ButtonFace {
  const { text, title } = targetOf(edited);
  return { icon: '💾', text: field === 'unchecked' ? `Validate & ${text}` : text, title };
}
