import type { MobileGatewayInfo } from '../../src/bridges/host_records';
import { GATEWAY_PORT } from '../pairing';
import { qrImage } from '../qr_code';
import type { Host } from './desktop_app';
import { type HostTable, refused } from './table';

type LinkMethod =
  | 'mobileGatewayGetInfo'
  | 'mobileGatewayStart'
  | 'mobileGatewayStop'
  | 'mobileGatewayRotateCode'
  | 'mobileGatewayMakeQr'
  | 'remoteAfkInfo'
  | 'remoteAfkStart'
  | 'remoteAfkStop'
  | 'remoteAfkQr';

/** The PC's two links to phones: its own gateway in the local network, and the relay from anywhere. */
export function linkMethods({ pc, documents }: Host): Pick<HostTable, LinkMethod> {
  const { pairing, faults } = pc;
  const gateway = (): MobileGatewayInfo => {
    const enabled = !faults.active.has('gateway.off');
    return {
      enabled,
      port: GATEWAY_PORT,
      pairingCode: pairing.code,
      lanAddresses: [pc.host, '192.168.178.20'],
      lastError: enabled ? '' : 'The gateway is off.',
    };
  };
  const setGateway = (on: boolean) => {
    faults.set('gateway.off', on ? null : {});
    return gateway();
  };
  const link = () => {
    const { enabled } = documents.read('remote_link', { enabled: true });
    const offline = faults.active.has('internet.off');
    return {
      enabled,
      connected: enabled && !offline,
      lastError: enabled && offline ? 'The relay can’t be reached.' : '',
    };
  };
  const setLink = (enabled: boolean) => {
    documents.write('remote_link', { enabled });
    return link();
  };
  return {
    mobileGatewayGetInfo: gateway,
    mobileGatewayStart: () => setGateway(true),
    mobileGatewayStop: () => setGateway(false),
    mobileGatewayRotateCode() {
      pairing.rotateCode();
      return gateway();
    },
    mobileGatewayMakeQr: (text) =>
      text ? { ok: true, dataUrl: qrImage(text) } : refused('There is nothing to encode.'),
    remoteAfkInfo: link,
    remoteAfkStart: () => setLink(true),
    remoteAfkStop: () => setLink(false),
    remoteAfkQr: () => qrImage(pairing.relayCode(`${pc.url}relay`)),
  };
}
