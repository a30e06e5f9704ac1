import { fieldsOf, listOf } from '../../../shared/loose_data';
import type { Steps } from '../../../shared/turns';
import { type Bl4CatalogEntry, bl4EntryId } from './catalogue_model';

const NUMBERS = new Set(['votes', 'item_level']);
const LISTS = new Set(['sources', 'tags', 'red_text', 'perk_lines', 'dlc', 'content']);
const RECORDS = new Set(['catalog_parameters', 'decoded_identity']);

const isPlain = (value: unknown) => ['string', 'number', 'boolean'].includes(typeof value);

/** A value of the form that its field has; nothing for any other, which no reader of rows could bear. */
function readField(name: string, value: unknown): unknown {
  if (Array.isArray(value)) return LISTS.has(name) ? value.filter(isPlain).map(String) : undefined;
  if (typeof value === 'object') return RECORDS.has(name) ? readParameters(value) : undefined;
  return typeof value === 'number' && !NUMBERS.has(name) ? String(value) : value;
}

function readParameters(value: unknown): Record<string, unknown> {
  const isFlat = (part: unknown) => (Array.isArray(part) ? part.every(isPlain) : isPlain(part));
  return Object.fromEntries(Object.entries(fieldsOf(value)).filter(([, part]) => isFlat(part)));
}

/**
 * The rows of a catalogue, whatever its files hold: what is no row is left out, and a field of another form counts as
 * missing. Each row gets an id of its own, as cards and selections go by it.
 */
export function* readCatalogRows(entries: unknown): Steps<Bl4CatalogEntry[]> {
  const taken = new Set<string>();
  const rows: Bl4CatalogEntry[] = [];
  for (const entry of listOf(entries)) {
    const fields = Object.entries(fieldsOf(entry)).map(([name, value]) => [name, readField(name, value)]);
    if (!fields.length) continue;
    const row = Object.fromEntries(fields) as Bl4CatalogEntry;
    const id = bl4EntryId(row);
    row.id = taken.has(id) || !id ? `${id}#${rows.length}` : id;
    taken.add(row.id);
    rows.push(row);
    yield;
  }
  return rows;
}
