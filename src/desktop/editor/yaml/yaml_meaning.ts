import { EVENT_ID, type Event, getScalarValue, SCALAR_STYLE, type ScalarEvent } from 'js-yaml';
import { reasonOf } from './kept_parse';
import { eventsOf } from './yaml_document';
import { plainValue } from './yaml_scalars';

type Meaning = { ok: true; meaning: string } | { ok: false; message: string };

/**
 * What a text says, in a form in which two texts are equal exactly when they hold the same document: spelling, type
 * tags, comments and the order of keys don't count. It also takes what the page's tools don't work with, such as
 * anchors. With `roundsNumbers`, long numbers count as far as other programs keep them. Answers the reason for a text
 * that is no YAML.
 */
export function readMeaning(text: string, { roundsNumbers = false } = {}): Meaning {
  try {
    return { ok: true, meaning: meaningOf(text, roundsNumbers) };
  } catch (error) {
    return { ok: false, message: reasonOf(error) };
  }
}

function meaningOf(text: string, roundsNumbers: boolean): string {
  const events = eventsOf(text);
  const anchors = new Map<string, string>();
  let at = 1;

  function read(event: Event): string {
    if (event.type === EVENT_ID.ALIAS) return referred(text.slice(event.anchorStart, event.anchorEnd));
    const meaning =
      event.type === EVENT_ID.MAPPING
        ? readRecord()
        : event.type === EVENT_ID.SEQUENCE
          ? readList()
          : written(scalarOf(event as ScalarEvent));
    if ('anchorStart' in event && event.anchorStart >= 0)
      anchors.set(text.slice(event.anchorStart, event.anchorEnd), meaning);
    return meaning;
  }

  function referred(name: string): string {
    const meaning = anchors.get(name);
    if (meaning === undefined) throw new Error(`Nothing before this place is called "${name}".`);
    return meaning;
  }

  function readRecord(): string {
    const names = new Set<string>();
    const members: string[] = [];
    for (let key = events[at++]!; key.type !== EVENT_ID.POP; key = events[at++]!) {
      const name = read(key);
      // 5 and '5' are two names.
      if (names.has(name)) throw new Error(`${name} stands twice in the same record.`);
      names.add(name);
      // A service that keeps saves as JSON answers with texts for numbers here.
      const member = key.type === EVENT_ID.SCALAR ? JSON.stringify(getScalarValue(text, key)) : name;
      members.push(`${member}:${read(events[at++]!)}`);
    }
    return `{${members.sort().join()}}`;
  }

  function readList(): string {
    const entries: string[] = [];
    for (let event = events[at++]!; event.type !== EVENT_ID.POP; event = events[at++]!)
      entries.push(read(event));
    return `[${entries.join()}]`;
  }

  function scalarOf(event: ScalarEvent): unknown {
    const value = getScalarValue(text, event);
    const plain = event.style === SCALAR_STYLE.PLAIN ? plainValue(value) : value;
    return roundsNumbers && typeof plain === 'bigint' ? Number(plain) : plain;
  }

  const first = events[at++];
  if (!first || first.type === EVENT_ID.POP) return written(null);
  const document = read(first);
  if (events.length > at + 1) throw new Error('The text holds more than one document.');
  return document;
}

const written = (value: unknown) => (typeof value === 'string' ? JSON.stringify(value) : String(value));
