import { all, byId } from '../../shared/dom/elements';
import { type LineKind, setLine, setText } from '../../shared/dom/status_text';
import { textOf } from '../../shared/text';
import { setLiveEnabled } from '../frame/live_controls';
import { state } from '../state';
import { connectionTexts, reachedText } from './connection_texts';
import type { TypedSetup } from './known_pcs';
import { GAME_PORT, hasSavedPairing, type MobileConnection } from './record';
import { pairingIsKept } from './saved_connection';
import { targetDisplay } from './targets_model';

const FIELDS = { name: 'pcName', address: 'pcAddress', port: 'pcPort', pairingCode: 'pairingCode' } as const;

type FieldName = keyof typeof FIELDS;

const fieldNames = Object.keys(FIELDS) as FieldName[];
const field = (name: FieldName) => byId<HTMLInputElement>(FIELDS[name]);

/** The setup fields in which the user has typed since they were filled, be it what stood there before. */
const typed = new Set<FieldName>();

/** Notes in which setup fields the user types. */
export function followFields(): void {
  for (const name of fieldNames) field(name).addEventListener('input', () => typed.add(name));
}

/** A pairing code as the PC knows it. People write it in groups: "383 595". */
export const typedCode = (text: string) => text.replace(/(?<=\d)[\s-]+(?=\d)/g, '');

/** What the user has typed into the setup fields. The others still show the connection that they were filled with. */
export function readTyped(): TypedSetup {
  const read = (name: FieldName) => {
    const text = textOf(field(name).value);
    return [name, name === 'pairingCode' ? typedCode(text) : text];
  };
  return Object.fromEntries([...typed].map(read));
}

/** Shows a connection in the setup fields, if need be only in those in which the user has not typed meanwhile. */
export function fillFields(connection: MobileConnection, keepEdits: boolean): void {
  const shown = { ...connection, port: connection.port || GAME_PORT };
  if (!keepEdits) typed.clear();
  for (const name of fieldNames) if (!typed.has(name)) field(name).value = shown[name] ?? '';
}

/** Says what happens to the connection, beside its setup and on the home screen. */
export function sayConnection(text: string, kind?: LineKind): void {
  for (const line of all('[data-connection-status]')) setLine(line, text, kind);
}

/** Says what the phone has reached, and before that what its PC has refused all the same. Answers the words. */
export function sayReached(refusal = ''): string {
  const text = `${refusal} ${reachedText(state)}`.trim();
  sayConnection(text, state.bridgeOnline && !refusal ? 'ok' : 'warning');
  return text;
}

/** Shows the connection and the target all over the page. */
export function updateConnectionChrome(): void {
  for (const [id, text] of Object.entries(connectionTexts(state))) setText(byId(id), text);
  document.body.classList.toggle('is-online', state.online);
  document.body.classList.toggle('is-in-game', state.bridgeOnline);
  // The home screen shows the way: first to the setup, later back to the PC.
  const paired = hasSavedPairing(state.connection);
  byId('homeSetupBtn').classList.toggle('primary', !paired);
  byId('homeConnectBtn').classList.toggle('primary', paired && !state.online);
  for (const name of fieldNames) field(name).disabled = Boolean(state.connection.remote);
  byId('pairingNotKept').hidden = pairingIsKept();
  setText(byId('targetSummary'), targetDisplay(state.selectedTarget, state.players));
  // The names of PCs and players are never translated.
  byId('pcSummary').toggleAttribute(
    'data-i18n-skip',
    Boolean(state.connection.name || state.connection.address),
  );
  byId('targetSummary').toggleAttribute('data-i18n-skip', state.selectedTarget !== '');
  setLiveEnabled();
}
