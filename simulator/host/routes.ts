import type { Route } from '../http';
import type { Pc } from '../pc';

/** The PC's host: answers the calls of the pages' host object. */
export function hostRoutes(_pc: Pc): Route[] {
  return [];
}
