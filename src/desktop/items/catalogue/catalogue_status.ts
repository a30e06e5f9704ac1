import { byId } from '../../../shared/dom/elements';
import { type LineKind, setLine } from '../../../shared/dom/status_text';

/** Writes the status line above the catalogue. */
export function setBl4Status(message: string, kind: LineKind = 'warning'): void {
  setLine(byId('bl4Status'), message, kind);
}

/** Writes the status line beside the send buttons. */
export function setBl4DeliveryStatus(message: string, kind: LineKind = 'warning'): void {
  setLine(byId('bl4DeliveryStatus'), message, kind);
}
