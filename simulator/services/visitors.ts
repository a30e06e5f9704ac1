import type { Route } from '../http';
import type { Pc } from '../pc';

/** The editor's visitor counter, which counts each request as a visit. Fault: `internet.off`. */
export function visitorRoutes({ faults }: Pc): Route[] {
  let visits = 0;
  return [
    ({ path }) => {
      if (path !== '/visitors') return undefined;
      if (faults.active.has('internet.off')) return { status: 503, body: 'Unavailable' };
      visits++;
      const last = { '7_days': 412 + visits, '14_days': 790 + visits, '30_days': 1655 + visits };
      return { body: { total: 18_204 + visits, unique_visitors: 6311, last, week_on_week_percent: 9 } };
    },
  ];
}
