import { textOf } from '../../shared/text';
import type { ScannedPairing } from '../connection/known_pcs';
import { GAME_PORT, GATEWAY_PORT, type RelayPairing, readHost, readPort } from '../connection/record';
import { validateRelayPairing } from '../connection/relay_request';

type Scanned = Record<string, unknown>;

/** Reads the text of a QR code. Throws a sentence for the user when it is no pairing. */
export function parsePairingPayload(scanned: string): ScannedPairing | RelayPairing {
  const record = readRecord(textOf(scanned));
  const version = Number(record.v);
  if (version === 3) return validateRelayPairing(record);
  const hosts = readHosts(record);
  if (version === 2) {
    const nonce = textOf(record.n) || textOf(record.nonce);
    return {
      v: 2,
      name: textOf(record.name) || 'QELT',
      hosts,
      port: portOf(record, GAME_PORT),
      code: '',
      nonce,
    };
  }
  if (version !== 1) throw new Error('Unsupported pairing QR version. Update Varnokit Mobile.');
  const code = textOf(record.code) || textOf(record.pairingCode);
  if (!code) throw new Error('Pairing QR is missing the pairing code.');
  return {
    v: 1,
    name: textOf(record.name) || 'QELT PC',
    hosts,
    port: portOf(record, GATEWAY_PORT),
    code,
    nonce: '',
  };
}

function readRecord(text: string): Scanned {
  if (!text) throw new Error('Empty QR code.');
  if (/^https?:\/\/[^{]*$/i.test(text))
    throw new Error('That is the Install QR. Scan the Pair QR to connect this phone to the game.');
  const record = readJson(text) ?? readJson(text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1));
  if (typeof record !== 'object' || !record) throw new Error('QR is not an QELT pairing code.');
  return record as Scanned;
}

function readJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** The phone's token and the pairing code go to these, so whatever is no plain host is left out. */
function readHosts({ hosts, host, address }: Scanned): string[] {
  const named = (Array.isArray(hosts) ? hosts : [textOf(host) || address]).map(textOf).filter(Boolean);
  if (!named.length) throw new Error('Pairing QR is missing a PC address.');
  const usable = named.map(readHost).filter(Boolean);
  if (!usable.length) throw new Error('Pairing QR has an invalid PC address.');
  return usable;
}

function portOf({ port }: Scanned, usual: string): string {
  const read = readPort(textOf(port) || usual);
  if (!read) throw new Error('Pairing QR has an invalid port.');
  return read;
}
