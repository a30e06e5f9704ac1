import { callHost, hostOffers, type RemoteLink } from '../../bridges/desktop_contract';
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { isUnknown, unknownText } from '../../shared/outcome';

const REFRESH_EVERY = 5000;
const BUTTONS = { remoteAfkEnable: 'remoteAfkStart', remoteAfkDisable: 'remoteAfkStop' } as const;

let switching = false;
/** Counts the switches, so that a reading from before one is dropped. */
let switches = 0;
/** Why the last switch failed. It stays in sight until the next one: a failed revoke must not go unnoticed. */
let failure = '';

const qr = () => byId<HTMLImageElement>('remoteAfkQr');
const say = (text: string, kind?: LineKind) => setLine(byId('remoteAfkStatus'), text, kind);

/** Binds the card that lets a phone reach this PC from anywhere. */
export function wireRemoteAfk(): void {
  if (!hostOffers('remoteAfkInfo')) return;
  for (const [id, method] of Object.entries(BUTTONS)) onPress(byId(id), () => switchLink(method));
  void refresh();
  setInterval(refresh, REFRESH_EVERY);
}

async function refresh(): Promise<void> {
  if (switching) return;
  const asked = switches;
  const link = await callHost('remoteAfkInfo');
  if (!link.ok || asked !== switches) return;
  showLink(link);
  const address = link.enabled ? qr().getAttribute('src') || (await callHost('remoteAfkQr')).url : undefined;
  if (asked === switches) showQr(address);
}

function showLink({ connected, enabled, lastError }: RemoteLink): void {
  if (failure) say(failure, 'bad');
  else if (connected) say('Remote AFK connected. Scan the private QR with your phone.', 'ok');
  else if (lastError) say(lastError, 'bad');
  else if (enabled) say('Connecting to remote service; retries are automatic…', 'warning');
  else say('Remote access is off.');
}

function showQr(address: string | undefined): void {
  qr().hidden = !address;
  if (!address) qr().removeAttribute('src');
  else if (qr().getAttribute('src') !== address) qr().src = address;
}

async function switchLink(method: (typeof BUTTONS)[keyof typeof BUTTONS]): Promise<void> {
  switches++;
  setSwitching(true);
  const link = await callHost(method);
  if (isUnknown(link)) failure = unknownText('Remote access may have been switched.', link);
  else failure = link.ok ? '' : link.message;
  // A phone that has switched its own way off can't read how the link stands afterwards.
  if (link.ok) showLink(link);
  else say(failure, 'bad');
  // Each switch makes the code that was shown worthless.
  if (link.ok || isUnknown(link)) showQr(undefined);
  setSwitching(false);
  await refresh();
}

function setSwitching(on: boolean): void {
  switching = on;
  for (const id of Object.keys(BUTTONS)) byId(id).toggleAttribute('disabled', on);
}
