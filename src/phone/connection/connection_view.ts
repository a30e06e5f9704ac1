import { all, byId } from '../../shared/dom/elements';
import { type LineKind, setLine, setText } from '../../shared/dom/status_text';
import { textOf } from '../../shared/text';
import { setLiveEnabled } from '../frame/live_controls';
import { state } from '../state';
import { connectionTexts } from './connection_texts';
import { GAME_PORT, hasSavedPairing, type MobileConnection } from './record';
import { pairingIsKept } from './saved_connection';
import { targetDisplay } from './targets_model';

const FIELDS = { name: 'pcName', address: 'pcAddress', port: 'pcPort', pairingCode: 'pairingCode' } as const;

type Fields = Record<keyof typeof FIELDS, string>;

const field = (name: keyof Fields) => byId<HTMLInputElement>(FIELDS[name]);

/** A pairing code as the PC knows it. People write it in groups: "383 595". */
export const typedCode = (text: string) => text.replace(/(?<=\d)[\s-]+(?=\d)/g, '');

/** The connection as it stands in the setup fields. */
export function readFields(): Fields {
  const value = (name: keyof Fields) => textOf(field(name).value);
  return {
    name: value('name'),
    address: value('address'),
    port: value('port'),
    pairingCode: typedCode(value('pairingCode')),
  };
}

/** Shows a connection in the setup fields, if need be only in those that the user has not edited since the last time. */
export function fillFields(connection: MobileConnection, { keepEdits = false } = {}): void {
  const shown = { ...connection, port: connection.port || GAME_PORT };
  for (const name of Object.keys(FIELDS) as (keyof Fields)[]) {
    const isEdited = field(name).value !== field(name).defaultValue;
    field(name).defaultValue = shown[name] ?? '';
    if (!keepEdits || !isEdited) field(name).value = field(name).defaultValue;
  }
}

/** Says what happens to the connection, beside its setup and on the home screen. */
export function sayConnection(text: string, kind?: LineKind): void {
  for (const line of all('[data-connection-status]')) setLine(line, text, kind);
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
  for (const name of Object.keys(FIELDS) as (keyof Fields)[])
    field(name).disabled = Boolean(state.connection.remote);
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
