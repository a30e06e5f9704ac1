import { callHost, type HostReply, type MobileGatewayInfo } from '../../../bridges/desktop_contract';
import { originalText, translated } from '../../../i18n/page_translator';
import { copyToClipboard } from '../../../shared/dom/clipboard';
import { askText } from '../../../shared/dom/dialogs';
import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { fillSelect } from '../../../shared/dom/select';
import { setText } from '../../../shared/dom/status_text';
import { isUnknown } from '../../../shared/outcome';
import { sameData } from '../../../shared/records';
import { appendActivity } from '../../shell/activity';
import { whenTabShown } from '../../shell/tabs';
import { say } from '../host_results';
import { buildMobilePairingPayload, formatMobileGatewayDetails, NO_CODE } from './pairing_code';
import { makeQr, type QrPicture, showQr } from './qr_picture';

const SUMMARY = 'mobileGatewaySummary';
const NO_ADDRESS = 'No LAN IPv4 detected';
const NOT_READY = { alt: 'Pairing QR unavailable until a LAN address and code are ready' };

/** Counts the refreshes: a slow one must not put an old code over a new one. */
let refreshes = 0;
/** What the page last showed of the gateway. */
let shown: unknown;

const hostSelect = () => byId<HTMLSelectElement>('mobileGatewayHostSelect');

/** Binds the page on which a phone is paired with this PC. */
export function wireMobileGateway(): void {
  const refresh = () => refreshMobileGatewayInfo();
  whenTabShown({
    name: 'mobile gateway',
    tabs: ['mobile-gateway'],
    run: () => refreshMobileGatewayInfo({ startIfNeeded: true }),
  });
  onPress(byId('mobileGatewayRefreshBtn'), refresh);
  onPress(byId('mobileGatewayRotateBtn'), rotateMobileGatewayCode);
  onPress(byId('mobileGatewayCopyBtn'), copyMobileGatewayDetails);
  hostSelect().addEventListener('change', refresh);
}

const isMissing = (info: HostReply<'mobileGatewayGetInfo'>) => !info.ok && info.failure === 'missing';

/** Shows the gateway as it is now, and answers whether it could be read. */
async function refreshMobileGatewayInfo({ startIfNeeded = false } = {}): Promise<boolean> {
  const mine = ++refreshes;
  let info = await callHost('mobileGatewayGetInfo');
  if (startIfNeeded && !isMissing(info) && !info.enabled) {
    const started = await callHost('mobileGatewayStart');
    info = isUnknown(started) ? await callHost('mobileGatewayGetInfo') : started;
  }
  if (mine === refreshes) await show(info);
  return info.ok;
}

/** Keeps the page up with the gateway while it is in sight: another window may have made a new code. */
export async function followMobileGateway(): Promise<void> {
  const mine = refreshes;
  const info = await callHost('mobileGatewayGetInfo');
  // What the page says stays for as long as it is true.
  if (mine === refreshes && info.ok && !sameData(factsOf(info), shown)) await show(info);
}

/** What a phone has to know, and whether it can come in. */
const factsOf = (info: Partial<MobileGatewayInfo>) => [buildMobilePairingPayload(info), info.enabled];

async function show(info: HostReply<'mobileGatewayGetInfo'>): Promise<void> {
  const mine = ++refreshes;
  shown = factsOf(info);
  const chosen = fillMobileGatewayHostSelect(info);
  const payload = buildMobilePairingPayload(info, chosen);
  const picture = await pairingQr(payload);
  if (mine !== refreshes) return;

  const [first = NO_ADDRESS, ...others] = payload.hosts;
  setText(byId('mobileGatewayCode'), payload.code || NO_CODE);
  setText(byId('mobileGatewayAddress'), others.length ? `${first} (also ${others.join(', ')})` : first);
  setText(byId('mobileGatewayPort'), String(payload.port));
  setText(byId('mobileGatewayDetails'), formatMobileGatewayDetails(info, chosen));
  showQr(byId('mobileGatewayQr'), picture);

  const online = `Gateway online on port ${payload.port}. Scan the QR in Varnokit Mobile (code ${payload.code}).`;
  const problem = (info.lastError || info.message || 'could not bind LAN port').replace(/\.$/, '');
  if (isMissing(info)) say(SUMMARY, 'Mobile gateway API unavailable in this build.', 'warning');
  else if (info.enabled) say(SUMMARY, online, 'ok');
  else say(SUMMARY, `Gateway offline: ${problem}.`, 'bad');
}

/** Offers the PC's addresses, and answers the chosen one. */
function fillMobileGatewayHostSelect(info: Partial<MobileGatewayInfo>): string {
  const { hosts } = buildMobilePairingPayload(info);
  const choices = hosts.map((value, index) => ({ value, label: index ? value : `${value} (preferred)` }));
  hostSelect().disabled = hosts.length < 2;
  return fillSelect(hostSelect(), hosts.length ? choices : [{ value: '', label: NO_ADDRESS }]);
}

async function pairingQr(payload: { code: string; hosts: string[] }): Promise<QrPicture> {
  if (!payload.code || !payload.hosts.length) return NOT_READY;
  return makeQr(JSON.stringify(payload), {
    shown: 'Scan with Varnokit Mobile to pair',
    missing: 'QR generation unavailable in this build',
    failed: 'Could not render pairing QR',
  });
}

async function rotateMobileGatewayCode(): Promise<void> {
  const reply = await callHost('mobileGatewayRotateCode');
  await refreshMobileGatewayInfo();
  if (reply.ok) appendActivity('Mobile gateway pairing code rotated.');
  // The code that was read just now is the one that counts, whatever became of the answer.
  else
    say(
      SUMMARY,
      `No new pairing code was confirmed. ${isUnknown(reply) ? reply.reason : reply.message}`,
      'bad',
    );
}

async function copyMobileGatewayDetails(): Promise<void> {
  if (!(await refreshMobileGatewayInfo())) return;
  // Line by line: a translation knows no line breaks.
  const lines = originalText(byId('mobileGatewayDetails')).split('\n');
  const details = lines.map(translated).join('\n');
  if (await copyToClipboard(details)) say(SUMMARY, 'Pairing details copied to clipboard.', 'ok');
  else await askText({ message: 'Copy these pairing details:', value: details.replaceAll('\n', ' | ') });
}
