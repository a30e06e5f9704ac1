/**
 * "Validate" copies the builder's item into the validator's field. That text stays a copy: when the builder's item
 * changes, it is no item of its own, and must not be written into a save.
 */
import { strictBuilder, tfSerialInputEl } from '../instances';
import { validatorHandOffs } from '../validator/hand_off';

let copied = '';

const textInValidator = () => tfSerialInputEl(strictBuilder).value.trim();

/** Notes that the validator holds the builder's item, if it holds just this line. */
export function followBuildInValidator(line = textInValidator()): void {
  if (line !== textInValidator()) return;
  copied = line;
  validatorHandOffs.refreshButtons?.();
}

/** Whether the validator holds a copy of the builder's item, as that was when it was checked. */
export const holdsCopyOfBuild = () => copied !== '' && copied === textInValidator();
