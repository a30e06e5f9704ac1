import type { Fault } from './faults';
import type { Route } from './http';
import type { Pc } from './pc';

/**
 * The control route of tests and of the simulator's own page.
 * POST /simulator/control {"faults": {"name": {"value", "times"} | null}, "clear": true}
 * GET  /simulator/log
 */
export function controlRoutes(pc: Pc): Route[] {
  return [
    ({ method, path, json }) => {
      if (path !== '/simulator/control' || method !== 'POST') return undefined;
      const order = json<{ faults?: Record<string, Fault | null>; clear?: boolean }>();
      if (order.clear) {
        pc.faults.clear();
        pc.log.clear();
      }
      for (const [name, fault] of Object.entries(order.faults ?? {})) pc.faults.set(name, fault);
      return { body: { ok: true, faults: Object.fromEntries(pc.faults.active) } };
    },
    ({ path }) => (path === '/simulator/log' ? { body: pc.log.entries } : undefined),
  ];
}
