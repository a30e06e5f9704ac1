import { numberText } from '../../../i18n/number_text';
import { addressOf } from '../../../shared/addresses';
import { byId, make } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';

const TIME_LIMIT = 8000;

let visitorStatsLoaded = false;
let visitorStatsFetchInFlight = false;

/** Every number in a reply under its own name, with the names of the records around it in front. */
function figuresOf(value: unknown, name = ''): [name: string, figure: number][] {
  if (typeof value === 'number') return [[name, value]];
  if (typeof value !== 'object' || value === null) return [];
  return Object.entries(value).flatMap(([key, inner]) =>
    figuresOf(inner, `${name} ${key.replaceAll('_', ' ')}`.trim()),
  );
}

/** The request tells nothing about the user: no cookie, no referrer, no id. */
async function askCounter(): Promise<unknown> {
  const response = await fetch(addressOf('visitorCounter'), {
    credentials: 'omit',
    referrerPolicy: 'no-referrer',
    signal: AbortSignal.timeout(TIME_LIMIT),
  });
  return response.ok ? response.json() : undefined;
}

/** Shows the statistics in the credits. They are asked for once; after a failure the next call tries again. */
export async function loadVisitorStats(): Promise<void> {
  if (!addressOf('visitorCounter') || visitorStatsLoaded || visitorStatsFetchInFlight) return;
  byId('visitorStats').hidden = false;
  visitorStatsFetchInFlight = true;
  const figures = figuresOf(await askCounter().catch(() => undefined));
  visitorStatsFetchInFlight = false;
  visitorStatsLoaded = figures.length > 0;
  setText(
    byId('visitorStatsNote'),
    visitorStatsLoaded ? '' : 'The visitor statistics are not available right now.',
  );
  byId('visitorFigures').replaceChildren(
    ...figures.map(([name, figure]) =>
      make('div', {}, make('dt', { text: name }), make('dd', { text: numberText(figure) })),
    ),
  );
}
