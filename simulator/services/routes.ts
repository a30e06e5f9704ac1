import type { Route } from '../http';
import type { Pc } from '../pc';
import { saveRoutes } from './saves';
import { serialRoutes } from './serials';

/** The online services: serial conversion and save encryption. */
export function serviceRoutes(pc: Pc): Route[] {
  return [...serialRoutes(pc), ...saveRoutes(pc)];
}
