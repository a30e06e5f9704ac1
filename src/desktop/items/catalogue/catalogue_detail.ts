import { callHost, hostOffers } from '../../../bridges/desktop_contract';
import { byId } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { delay } from '../../../shared/time';
import { setTextValue } from '../../shell/form';
import { state } from '../../state';
import { type Bl4CatalogEntry, bl4EntryId, formatBl4Detail } from './catalogue_model';
import { setBl4DeliveryStatus } from './catalogue_status';

/** In milliseconds. A quick pick and send then finds the host free for the delivery. */
const BREAKDOWN_WAIT = 180;

/** Raised whenever the pane shows something else; a breakdown that comes after that is dropped. */
let showing = 0;

const showBreakdown = (text: string) => setTextValue(byId<HTMLTextAreaElement>('bl4Breakdown'), text);
const showSerial = (serial: string) => setTextValue(byId<HTMLTextAreaElement>('bl4Serial'), serial);

/** Shows what is known of the active row, which grows while it is shown. */
export function showDetailText(row: Bl4CatalogEntry): void {
  byId('bl4Detail').removeAttribute('data-i18n-ui');
  setText(byId('bl4Detail'), formatBl4Detail(row));
}

/** Makes a row the one of the detail pane. */
export function activateRow(row: Bl4CatalogEntry): void {
  state.bl4ActiveId = bl4EntryId(row);
  showDetailText(row);
  showSerial(row.serial ?? '');
  setBl4DeliveryStatus(
    'Active code ready. Delivery sends checked image cards, or this active code if none are checked.',
  );
  void loadBl4Breakdown(row);
}

/** Empties the detail pane. */
export function clearBl4Detail(message = 'Select a BL4 code.'): void {
  byId('bl4Detail').setAttribute('data-i18n-ui', '');
  setText(byId('bl4Detail'), message);
  if (!state.bl4ActiveId) return;
  state.bl4ActiveId = '';
  showing++;
  showSerial('');
  showBreakdown('');
  setBl4DeliveryStatus('Delivery sends checked image cards, or the active code if none are checked.');
}

async function loadBl4Breakdown({ serial }: Bl4CatalogEntry): Promise<void> {
  const mine = ++showing;
  if (!serial) return showBreakdown('');
  if (!hostOffers('bl4PartsBreakdown'))
    return showBreakdown('Parts breakdown is not available in this app build.');
  showBreakdown('Generating parts breakdown locally...');
  await delay(BREAKDOWN_WAIT);
  if (mine !== showing) return;
  const { ok, breakdown, message } = await callHost('bl4PartsBreakdown', serial);
  if (mine !== showing) return;
  if (ok) showBreakdown(breakdown || 'No parts breakdown returned.');
  else showBreakdown(message ? `Parts breakdown unavailable: ${message}` : 'Parts breakdown unavailable.');
}
