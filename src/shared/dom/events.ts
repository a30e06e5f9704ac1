import { byId } from './elements';

/** Binds one kind of event on several controls, given by id. */
export function listen(type: 'click' | 'change' | 'input', handlers: Record<string, () => unknown>): void {
  for (const [id, handle] of Object.entries(handlers)) byId(id).addEventListener(type, () => handle());
}
