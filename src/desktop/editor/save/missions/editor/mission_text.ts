import type { Splice } from '../../../yaml/splices';
import { type Block, childrenOf, findBlocks, writtenValue } from '../../text/blocks';
import { insertBelow, replaceValue } from '../../text/splices';
import { isCompleted } from '../merges';
import { SET_PREFIX } from '../set_keys';

// The mission editor works on the save's text, not on its parse: an edit changes one line and nothing else.

/** The status of a mission, objective or end state that names none. */
export const UNKNOWN = 'unknown';

export type StatusClass = 'in_progress' | 'blocked' | 'dormant' | 'completed' | 'other';

/** A mission, an objective or an end state as it stands in the text. */
export interface StatusEntry {
  readonly key: string;
  readonly status: string;
  readonly block: Block;
}

export interface ParsedMissionSet {
  readonly key: string;
  /** Empty when the set has no status of its own. */
  readonly setStatus: string;
  readonly missions: readonly StatusEntry[];
  readonly block: Block;
}

/** What a status selector stands for: a mission, or one of its objectives or end states. */
export interface StatusTarget {
  readonly setKey: string;
  readonly missionKey: string;
  readonly part?: { readonly section: Section; readonly key: string };
}

export type Section = 'objectives' | 'final';

const CLASSES = new Map<string, StatusClass>([
  ['active', 'in_progress'],
  ['waitingonmission', 'blocked'],
  ['waitingondependencies', 'blocked'],
  ['dormant', 'dormant'],
]);

/** What a status means to the player. */
export function classifySaveMissionStatus(status: string): StatusClass {
  return isCompleted(status) ? 'completed' : (CLASSES.get(status.trim().toLowerCase()) ?? 'other');
}

const keysBelow = (text: string, block: Block | undefined) =>
  block ? childrenOf(text, block).filter(({ key }) => key) : [];
const below = (text: string, block: Block | undefined, name: string) =>
  keysBelow(text, block).find(({ key }) => key === name);

/** A line's value; a word loses the quotes that it does not need. */
const lineValue = (text: string, block: Block | undefined) =>
  block ? writtenValue(text, block).replace(/^(['"])(?!true|false|null)([a-z]\w*)\1$/i, '$2') : '';

function entryOf(text: string, block: Block, section?: Section): StatusEntry {
  // An end state is its own status line, unless it has one below it.
  const line = below(text, block, 'status') ?? (section === 'final' ? block : undefined);
  return { key: block.key, status: lineValue(text, line) || UNKNOWN, block };
}

function setBlocks(text: string): Block[] {
  for (const { block, above } of findBlocks(text, 'local_sets'))
    if (above[0] === 'missions')
      return keysBelow(text, block).filter(({ key }) => key.startsWith(SET_PREFIX));
  return [];
}

/** The save's mission sets in the order of its text, each read when it is asked for. */
export function* parseMissionsFromYAML(text: string): Generator<ParsedMissionSet> {
  for (const block of setBlocks(text)) {
    const members = keysBelow(text, block);
    const member = (name: string) => members.find(({ key }) => key === name);
    const missions = keysBelow(text, member('missions')).map((mission) => entryOf(text, mission));
    yield { key: block.key, setStatus: lineValue(text, member('status')), missions, block };
  }
}

/** A mission's objectives or end states. */
export function missionParts(text: string, mission: Block, section: Section): StatusEntry[] {
  return keysBelow(text, below(text, mission, section)).map((block) => entryOf(text, block, section));
}

/** Where a target stands in the text now. */
export function findTarget(text: string, { setKey, missionKey, part }: StatusTarget): Block | undefined {
  const set = setBlocks(text).find(({ key }) => key === setKey);
  const mission = below(text, below(text, set, 'missions'), missionKey);
  return part ? below(text, below(text, mission, part.section), part.key) : mission;
}

/** Sets a status, in a new line where there is none. Nothing when the text has no place for that line. */
export function setStatus(
  text: string,
  block: Block,
  status: string,
  section?: Section,
): Splice[] | undefined {
  const members = childrenOf(text, block);
  const line = members.find(({ key }) => key === 'status');
  if (line) return [replaceValue(line, status)];
  if (section === 'final') return members.length ? undefined : [replaceValue(block, status)];
  return insertBelow(text, block, [`status: ${status}`], members[0]);
}
