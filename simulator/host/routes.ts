import { QeltDesktopContract } from '../../src/bridges/desktop_contract';
import type { Route } from '../http';
import type { Pc } from '../pc';
import { hostOf } from './desktop_app';
import { callPhoneApp } from './phone_app';

/** How long a page's wait for events stays open, so that it notices a simulator that went away. */
const EVENT_PATIENCE = 25_000;

/**
 * The doors of the pages' host objects.
 * GET  /simulator/host/contract       which methods this PC offers, its events, and the last one so far
 * POST /simulator/host/call           {method, args, choice?} → {answer}, {error}, {question} or {silence}
 * GET  /simulator/host/events?after=N events after this number, as soon as there are any
 * POST /simulator/host/phone          {method, args} → what the phone app answers
 */
export function hostRoutes(pc: Pc): Route[] {
  return [
    ({ path }) => {
      if (path !== '/simulator/host/contract') return undefined;
      const host = hostOf(pc);
      const { events } = QeltDesktopContract;
      return { body: { methods: host.offered(), events, lastEvent: host.lastEvent } };
    },
    async ({ path, method, json }) => {
      if (path !== '/simulator/host/call' || method !== 'POST') return undefined;
      const call = json<{ method: string; args: unknown[]; choice?: string }>();
      // A browser has only six connections for a site, and calls that hang would use them up.
      if (hostOf(pc).hangs(call.method)) return { body: { silence: true } };
      return { body: await hostOf(pc).call(call.method, call.args, call.choice) };
    },
    ({ path, method, json }) => {
      if (path !== '/simulator/host/phone' || method !== 'POST') return undefined;
      const call = json<{ method: string; args?: unknown[] }>();
      return { body: callPhoneApp(pc, call.method, call.args ?? []) };
    },
    async ({ path, query }) =>
      path === '/simulator/host/events'
        ? { body: await hostOf(pc).eventsAfter(Number(query.get('after')), EVENT_PATIENCE) }
        : undefined,
  ];
}
