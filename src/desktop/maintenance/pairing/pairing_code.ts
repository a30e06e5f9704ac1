import type { MobileGatewayInfo } from '../../../bridges/desktop_contract';
import { listOf } from '../../../shared/loose_data';
import { textOf } from '../../../shared/text';

const USUAL_PORT = 49775;
/** Stands where there is no pairing code yet. */
export const NO_CODE = '------';

type GatewayInfo = Partial<MobileGatewayInfo>;

/** What the QR code tells a phone. Phones try the hosts in order, so the chosen one comes first. */
export function buildMobilePairingPayload(info: GatewayInfo, chosen = '') {
  const hosts = listOf(info.lanAddresses).map(textOf).filter(Boolean);
  return {
    v: 1,
    name: textOf(info.computerName) || 'QELT PC',
    hosts: hosts.includes(chosen) ? [chosen, ...hosts.filter((host) => host !== chosen)] : hosts,
    port: Number(info.port) > 0 ? Number(info.port) : USUAL_PORT,
    code: textOf(info.pairingCode),
  };
}

/** The same for a person, who types it into the phone. */
export function formatMobileGatewayDetails(info: GatewayInfo, chosen = ''): string {
  const payload = buildMobilePairingPayload(info, chosen);
  const [first, ...others] = payload.hosts;
  return [
    'Varnokit Mobile Gateway pairing',
    `PC name: ${payload.name}`,
    `PC address: ${first ?? '(no LAN IPv4 detected — check Wi‑Fi)'}`,
    ...(others.length ? [`Other LAN IPs: ${others.join(', ')}`] : []),
    `Gateway port: ${payload.port}`,
    `Pairing code: ${payload.code || NO_CODE}`,
    'Easiest: open Varnokit Mobile → More → Connection Settings → Scan QR to pair.',
    'Manual: enter address, port, and pairing code, then Save → Connect / Test.',
    `Phone and PC must be on the same Wi‑Fi. Allow Windows Firewall for QELT on port ${payload.port} if prompted.`,
    'Keep Borderlands 4 running with the QELT SDK mod so live actions can reach the game.',
    `QR payload: ${JSON.stringify(payload)}`,
  ].join('\n');
}
