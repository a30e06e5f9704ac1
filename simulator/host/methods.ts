import type { Host } from './desktop_app';
import { documentMethods } from './document_methods';
import { gameMethods } from './game_methods';
import type { HostTable } from './table';

/** What the PC's desktop app can do for its pages. */
export function hostMethods(host: Host): Partial<HostTable> {
  return { ...gameMethods(host), ...documentMethods(host) };
}
