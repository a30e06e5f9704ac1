import { byId } from '../../../../shared/dom/elements';
import { setText } from '../../../../shared/dom/status_text';

/** Shows in the box of this id what long work is doing, and which share of it (0 to 1) is done. */
export function showProgress(id: string, text: string, share: number): void {
  byId(id).hidden = false;
  setText(byId(`${id}-text`), text);
  byId<HTMLProgressElement>(`${id}-bar`).value = share;
}

export function hideProgress(id: string): void {
  byId(id).hidden = true;
}
