import { getYamlTextareaValue, yamlEditor } from '../file/save_buffer';
import { saveChanges } from '../file/save_busy';
import { Inventory } from '../text/inventory';

/** The items of the open save. Whoever changes them does it through `edit`; cards and verdicts follow. */
export const saveInventory = new Inventory({
  read: getYamlTextareaValue,
  splice: (splices) => yamlEditor().splice(splices),
  whileBusy: (_name, work) => saveChanges.run(work),
});
