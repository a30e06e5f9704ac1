import { maybeById } from './elements';
import { readField } from './number_fields';

const input = (id: string) => maybeById<HTMLInputElement>(id);

/**
 * The page's fields by id, for models that read a whole form. A field that the page lacks is empty.
 * Throws when a number field holds no number.
 */
export const pageFields = {
  text(id: string): string {
    const field = input(id);
    return field ? readField(field) : '';
  },
  ticked: (id: string) => input(id)?.checked ?? false,
};
