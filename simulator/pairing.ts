import { randomBytes, randomInt } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** The ports that phones know. */
export const BRIDGE_PORT = 49774;
export const GATEWAY_PORT = 49775;

interface Kept {
  code: string;
  nonce: string;
  devices: string[];
  password?: string;
  relay?: RelaySecrets;
}

/** So long a code that was replaced may still hold, in milliseconds. */
const HELD = 5 * 60_000;

interface RelaySecrets {
  room: string;
  token: string;
  key: string;
}

/** Which phones may talk to this PC. Kept with the PC's documents, so that a paired phone stays paired. */
export class Pairing {
  /** Names this run of the game; a phone shows it that it means this game and no other. */
  instance = newInstance();
  private readonly kept: Kept;
  /** The code that a phone has had replaced, until the phone shows the new one. */
  private held = { code: '', until: 0 };

  constructor(private readonly folder: string) {
    const file = join(folder, 'pairing.json');
    this.kept = existsSync(file)
      ? JSON.parse(readFileSync(file, 'utf8'))
      : { code: newCode(), nonce: newNonce(), devices: [] };
    this.save();
  }

  beginRun(): void {
    this.instance = newInstance();
  }

  /** What a phone tells the desktop gateway. */
  get code(): string {
    return this.kept.code;
  }

  /** What a phone shows the game once to be let in. */
  get nonce(): string {
    return this.kept.nonce;
  }

  /** The text in the QR code that the game shows. */
  gameCode(host: string): string {
    return JSON.stringify({ v: 2, name: 'Simulated game', hosts: [host], port: BRIDGE_PORT, n: this.nonce });
  }

  /** The text in the QR code that the desktop app shows. */
  gatewayCode(host: string): string {
    return JSON.stringify({ v: 1, name: 'Simulated PC', hosts: [host], port: GATEWAY_PORT, code: this.code });
  }

  /** The text in the QR code for phones that are not in the PC's network. */
  relayCode(relay: string): string {
    return JSON.stringify({ v: 3, relay, ...this.relay });
  }

  /** What the user types when the game asks before a risky command. */
  get actionPassword(): string {
    if (!this.kept.password) {
      this.kept.password = String(randomInt(1000, 10_000));
      this.save();
    }
    return this.kept.password;
  }

  /** What the PC and its phones share for the relay; only the two of them know the key. */
  get relay(): RelaySecrets {
    if (!this.kept.relay) {
      this.kept.relay = { room: newKey(), token: newKey(), key: newKey() };
      this.save();
    }
    return this.kept.relay;
  }

  /** Before a phone has the code replaced: it comes with the old one to fetch the answer, which brings the new one. */
  holdCode(): void {
    this.held = { code: this.kept.code, until: Date.now() + HELD };
  }

  /** The code that lets a phone in, given the one that it shows. */
  codeFor(shown: string): string {
    // Until the code is replaced, the phone goes on showing it for whatever else it asks.
    if (shown === this.held.code && Date.now() < this.held.until) return shown;
    if (shown === this.kept.code) this.held.until = 0;
    return this.kept.code;
  }

  /** A new gateway code; the old one no longer counts, unless it is held. */
  rotateCode(): string {
    if (this.held.code !== this.kept.code) this.held.until = 0;
    this.kept.code = newCode();
    this.save();
    return this.kept.code;
  }

  /** Lets a phone in, if it brings the nonce. Then the nonce is used up and the next phone gets another. */
  enroll(nonce: string, device: string): boolean {
    if (nonce !== this.kept.nonce) return false;
    this.kept.devices.push(device);
    this.kept.nonce = newNonce();
    this.save();
    return true;
  }

  knows(device: string): boolean {
    return this.kept.devices.includes(device);
  }

  private save(): void {
    mkdirSync(this.folder, { recursive: true });
    writeFileSync(join(this.folder, 'pairing.json'), JSON.stringify(this.kept), { mode: 0o600 });
  }
}

const newInstance = () => randomBytes(16).toString('hex');
const newCode = () => String(randomInt(100_000, 1_000_000));
const newNonce = () => randomBytes(12).toString('hex');
const newKey = () => randomBytes(32).toString('hex');
