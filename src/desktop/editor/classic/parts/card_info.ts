/** What a part's card says about it, below its controls. */
import { make, type Piece } from '../../../../shared/dom/elements';
import { setText } from '../../../../shared/dom/status_text';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import type { ClassicItem } from '../../host_catalogue/lookup';
import type { ItemCodePart } from '../../serial/item_line';
import { arrayValueFacts } from './array_values';
import { cut, detailFacts, displayName, factsOf } from './part_facts';
import { button, dataText, factLines, rarityBadge, skillIcon } from './record_view';

const VALUES_LENGTH = 80;
const STATS_LENGTH = 60;

/** The information about a part; none for a numbered part that the catalogue lacks. */
export function cardInfo(item: ClassicItem, part: ItemCodePart, record: ClassicPartRecord | null) {
  if (part.type === 'string') return info(...stringInfo(part.value, record));
  if (part.type === 'array') return arrayInfo(item, part.typeId, part.values);
  if (!record) return null;
  const typeId = part.type === 'typed' ? part.typeId : item.typeId;
  const fullId = typeId && part.value ? `${typeId}:${part.value}` : record.fullId;
  const summary = [
    skillIcon(record),
    dataText('b', displayName(record)),
    rarityBadge(record),
    dataText('code', fullId || record.id),
    record.stats && dataText('span', cut(record.stats, STATS_LENGTH)),
  ];
  return withDetails(summary, factLines(detailFacts(record, fullId, part.type === 'typed')));
}

const info = (...pieces: Piece[]) => make('div', { class: 'part-info' }, ...pieces);
const notFound = (text: string) => make('small', { class: 'part-not-found', text });

function stringInfo(text: string, record: ClassicPartRecord | null): Piece[] {
  const line = make('div', {}, make('b', { text: 'String:' }), ' ', dataText('code', `"${text}"`));
  if (!record) return [line, notFound('No matching part found in database')];
  const facts = factsOf(record, 'spawnCode', 'stats', 'effects', 'partType', 'manufacturer');
  return [dataText('b', record.name || 'String Part'), line, ...factLines(facts)];
}

function arrayInfo(item: ClassicItem, typeId: number, values: readonly number[]): HTMLElement {
  const count = `${values.length} ${values.length === 1 ? 'value' : 'values'}`;
  const blocks = values.map((value) => {
    const facts = arrayValueFacts(item, typeId, value);
    const lines = facts.length ? factLines(facts) : [notFound('No matching part found')];
    return make('div', { class: 'array-value' }, dataText('b', `{${typeId}:${value}}`), ...lines);
  });
  const summary = [
    make('b', { text: `Type ${typeId} Array` }),
    make('span', { text: count }),
    dataText('code', cut(values.join(', '), VALUES_LENGTH)),
  ];
  const facts = factLines([
    ['Array Values:', values.join(', ')],
    ['Count:', count],
  ]);
  return withDetails(summary, [
    ...facts,
    values.length > 0 && make('b', { text: 'Individual Parts:' }),
    ...blocks,
  ]);
}

function withDetails(summary: Piece[], lines: Piece[]): HTMLElement {
  const details = make('div', { class: 'part-details', hidden: true }, ...lines);
  const toggle = button('▶ Show Details', () => {
    details.hidden = !details.hidden;
    setText(toggle, details.hidden ? '▶ Show Details' : '▼ Hide Details');
  });
  return info(make('div', { class: 'part-summary' }, ...summary, toggle), details);
}
