import { all } from '../../../../shared/dom/elements';
import { moddedBuilder, tfSerialInputEl } from '../instances';
import { setItemInValidator } from '../validator/hand_off';
import { newItem } from '../work_item';
import { updateMiItemPartsBreakdown, wireBreakdown } from './breakdown/breakdown';
import { wireSimpleBuilder } from './simple/simple_builder';

/** Binds what only the Modded builder has: the choice of an item, its summary and the example codes. */
export function wireModdedItem(): void {
  wireSimpleBuilder(updateMiItemPartsBreakdown);
  wireBreakdown();
  for (const button of all('[data-parse-example]')) {
    button.addEventListener('click', () => {
      const line = button.dataset.parseExample!;
      tfSerialInputEl(moddedBuilder).value = line;
      setItemInValidator(moddedBuilder, newItem({ line }));
    });
  }
}
