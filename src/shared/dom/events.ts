import { byId } from './elements';
import { checkingFields } from './field_problem';

/** Binds one kind of event on several controls, given by id. */
export function listen(type: 'click' | 'change' | 'input', handlers: Record<string, () => unknown>): void {
  for (const [id, handle] of Object.entries(handlers)) {
    const control = byId(id);
    control.addEventListener(type, () => void checkingFields(control, handle));
  }
}
