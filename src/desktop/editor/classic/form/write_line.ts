import { pageFields } from '../../../../shared/dom/form_fields';
import { classicLine } from './classic_line';
import { boxText, field, NO_SERIAL_YET, NO_TYPE_CHOSEN, setBox, setOutputCode } from './fields';
import { classicForm, currentItem } from './form_state';
import { serializeCode } from './serialize_queue';

const SERIALIZE_AFTER = 150;

/** The skin that is chosen or typed in the form; empty for none. */
const chosenSkin = () =>
  pageFields.text('skinCustomizationDropdown') || pageFields.text('skinCustomizationValue');

/** Writes the form's item into the output box, and soon after has its serial made. */
export function generateCode(): void {
  if (!field('typeId')) return;
  if (!boxText('typeId')) {
    setOutputCode(NO_TYPE_CHOSEN);
    setBox('serializedOutput', NO_SERIAL_YET);
    return;
  }
  const line = classicLine(currentItem(), {
    level: boxText('level'),
    seed: boxText('seed'),
    firmwareLock: pageFields.ticked('firmwareLock'),
    buyback: pageFields.ticked('buybackFlag'),
    skin: chosenSkin(),
  });
  if (!classicForm.isUpdatingFromCode) setOutputCode(line);
  setTimeout(serializeCode, SERIALIZE_AFTER);
}
