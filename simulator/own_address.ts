/** Linux and Windows answer on every address that begins with 127. Other systems do on 127.0.0.1 alone. */
export const HAS_OWN_ADDRESSES = process.platform === 'linux' || process.platform === 'win32';

/**
 * A loopback address for this process alone, so that tests run side by side with the real ports. Up to four PCs have
 * one, counted from 0. Where the system has a single address, only one simulator can run at a time.
 */
export function ownAddress(pc = 0): string {
  if (!HAS_OWN_ADDRESSES) return '127.0.0.1';
  const { pid } = process;
  return `127.${pc * 64 + ((pid >> 16) & 63)}.${(pid >> 8) & 255}.${pid & 255}`;
}
