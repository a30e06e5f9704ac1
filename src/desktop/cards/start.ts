import { publish } from '../../shared/publish';
import { hearCardPage } from './card_frames';
import { QELTCardPreview } from './card_popout';
import { installCardStrips } from './card_strips';
import { QELTItemCards } from './card_view';
import { QELTNativeCard } from './native_card_model';
import { QELTNativeInventoryPreview } from './native_inventory_preview';

/** Makes item cards work on the page, and known to its host. */
export function wireItemCards(): void {
  publish({ QELTItemCards, QELTCardPreview, QELTNativeCard, QELTNativeInventoryPreview });
  addEventListener('message', hearCardPage);
  installCardStrips();
}
