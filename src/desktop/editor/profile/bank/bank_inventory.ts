import { Inventory } from '../../save/text/inventory';
import { getProfileYamlEditorValue, profileChanges, profileEditor } from '../file/profile_buffer';

/** The items in the bank of the open profile. */
export const bankInventory = new Inventory({
  read: getProfileYamlEditorValue,
  splice: (splices) => profileEditor().splice(splices),
  whileBusy: (_name, work) => profileChanges.run(work),
});
