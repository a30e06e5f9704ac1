import encodeQR from 'qr';

/** Scanners need this many light modules around a code. */
const QUIET_ZONE = 4;

/** A QR code of a text, as the address of an image of any size. It brings its own white ground. */
export function qrImage(text: string): string {
  const drawing = encodeQR(text, 'svg', { border: QUIET_ZONE }).replace(
    /<svg[^>]*/,
    '$& shape-rendering="crispEdges"><rect width="100%" height="100%" fill="#fff"/',
  );
  return `data:image/svg+xml,${encodeURIComponent(drawing)}`;
}
