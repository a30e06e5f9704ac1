import type { Route } from '../http';
import type { Pc } from '../pc';

/** The online services: serial conversion, save encryption, game-data files. */
export function serviceRoutes(_pc: Pc): Route[] {
  return [];
}
