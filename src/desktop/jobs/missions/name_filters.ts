import { byText } from '../../../shared/text';
import { QeltMissionPlaythrough } from './playthrough';
import type { MissionEntry } from './records';

/** What narrows and orders the list of missions. "all" lets everything through. */
interface NameFilters {
  search: string;
  status: string;
  type: string;
  campaign: string;
  sort: string;
}

/** For each state that the page knows: its label, and the status filters that keep it. */
const STATES = new Map<unknown, [label: string, ...filters: string[]]>([
  ['completed', ['Completed', 'completed']],
  ['active', ['In progress', 'progress']],
  ['accepted', ['Accepted', 'progress']],
  ['available', ['Not started — available', 'not_started', 'available']],
  ['locked', ['Not started — locked', 'not_started', 'locked']],
  ['failed', ['Failed', 'failed']],
  ['None', ['Not started', 'not_started']],
  [null, ['Not started', 'not_started']],
  ['unavailable', ['Unavailable — status unknown', 'unavailable']],
]);

const AFTER_ALL_MAIN_MISSIONS = 100_000;

const stateOf = ({ state }: MissionEntry) => STATES.get(state) ?? ['Status unknown', 'unavailable'];
const stateLabel = (row: MissionEntry) => stateOf(row)[0]!;
const rankOf = ({ name }: MissionEntry) => QeltMissionPlaythrough.get(name)?.rank ?? AFTER_ALL_MAIN_MISSIONS;

const ORDERS: Record<string, (a: MissionEntry, b: MissionEntry) => number> = {
  playthrough: (a, b) => rankOf(a) - rankOf(b),
  status: (a, b) => byText(stateLabel(a), stateLabel(b)),
  type: (a, b) => byText(a.category ?? '', b.category ?? ''),
};

/** The missions that pass the filters, in their order. */
export function filterMissions(
  rows: readonly MissionEntry[],
  { search, status, type, campaign, sort }: NameFilters,
): MissionEntry[] {
  const sought = search.trim().toLocaleLowerCase();
  return rows
    .filter(
      (row) =>
        row.title.toLocaleLowerCase().includes(sought) &&
        (campaign === 'all' || QeltMissionPlaythrough.get(row.name)?.campaign === campaign) &&
        (type === 'all' || row.category === type) &&
        (status === 'all' || stateOf(row).includes(status)),
    )
    .sort((a, b) => ORDERS[sort]?.(a, b) || byText(a.title, b.title));
}

/** What the list says of a mission. */
export function missionLabel(row: MissionEntry): string {
  const main = QeltMissionPlaythrough.get(row.name);
  const entry = main?.parallel
    ? `${row.title} — ${stateLabel(row)} · parallel route (${row.category})`
    : `${row.title} — ${stateLabel(row)} (${row.category})`;
  return main ? `${main.label} · ${entry}` : entry;
}
