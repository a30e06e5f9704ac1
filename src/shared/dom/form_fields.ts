import { maybeById } from './elements';

const input = (id: string) => maybeById<HTMLInputElement>(id);

/** The page's fields by id, for models that read a whole form. A field that the page lacks is empty. */
export const pageFields = {
  text: (id: string) => input(id)?.value.trim() ?? '',
  ticked: (id: string) => input(id)?.checked ?? false,
};
