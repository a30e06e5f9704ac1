import { askChoice } from '../dom/dialogs';
import { validSerial } from '../serial_text';

/** What a form was filled with from a saved item, or holds now. */
interface ItemForm {
  name: string;
  serial: string;
}

/**
 * The codes in a form, without that of the saved item that it was filled with when others were pasted beside it. `@`
 * and `U` also stand within codes, so that one pasted right behind another can be told apart only where one is known.
 */
export function newCodes(form: ItemForm, filled: ItemForm): string[] {
  const codesIn = (text: string) => text.split(/\s+/).filter(Boolean);
  const others = codesIn(form.serial.replace(filled.serial, ' '));
  return others.length && others.every(validSerial) ? others : codesIn(form.serial);
}

/**
 * Whether a form that was filled with a saved item changes that item. Another code takes the place of the item's own only
 * if the user says so: he is asked, unless a new name tells that it is another item. Undefined when he thinks better of it.
 */
export async function changesItem(form: ItemForm, filled: ItemForm): Promise<boolean | undefined> {
  if (form.serial === filled.serial) return true;
  const [code, ...more] = newCodes(form, filled);
  if (form.name !== filled.name || more.length || code !== form.serial) return false;
  const answer = await askChoice({
    title: 'Save the new code',
    message: `You changed the code of this item: ${filled.name}`,
    choices: [
      { value: 'add', label: 'Add the new code as another item' },
      { value: 'replace', label: 'Replace the code of this item' },
    ],
    action: 'Save',
  });
  return answer ? answer === 'replace' : undefined;
}
