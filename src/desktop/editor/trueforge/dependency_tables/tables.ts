/** All slot tables of the game data, to browse: table, part, manufacturer, entry. Each level is made when it is opened. */

import { datum, make } from '../../../../shared/dom/elements';
import { groupBy } from '../../../../shared/group_by';
import { byText } from '../../../../shared/text';
import type { GameDataRecord, TableItem } from '../../gamedata/record';
import { dataFact } from '../facts';
import { getPartDebugDisplayDescription } from '../names/debug_names';
import { fold, foldClasses } from '../roots/fold';
import { formatValidationTags } from '../rules/tags';

const byName = <T>(groups: Iterable<readonly [string, T]>) => [...groups].sort(([a], [b]) => byText(a, b));
const partKeyOf = ({ key }: TableItem) => key || 'Unknown';
const rootKeyOf = ({ rootKey }: TableItem) => rootKey || 'Unknown';
const makerOf = (item: TableItem) => rootKeyOf(item).split('_')[0] || 'Unknown';

function level(kind: string, name: string, info: string, fill: () => Node[]): HTMLElement {
  const label = [datum(name, `${kind}-name`), ' ', make('span', { class: `${kind}-info muted`, text: info })];
  const { header, content } = fold(foldClasses(kind, `${kind}-header-clickable`), label, fill);
  return make('div', { class: kind === 'table' ? 'table-card' : 'table-level' }, header, content);
}

/** Lists the tables of a record. */
export function displayDependencyTables(
  container: HTMLElement,
  { subItemsByTable, statistics }: GameDataRecord,
): void {
  const cards = subItemsByTable.size
    ? byName(subItemsByTable).map(([name, { depTableId, items }]) =>
        level(
          'table',
          name,
          `Table ID: ${depTableId || 'N/A'} | Items: ${items.length} | Parts: ${new Set(items.map(partKeyOf)).size}`,
          () => partsOf(items),
        ),
      )
    : byName(statistics.dependencyTables).map(([name, { id, count }]) =>
        level('table', name, `Table ID: ${id || 'N/A'} | Items: ${count}`, () => [
          make('p', { text: 'Item details not available (statistics only)' }),
        ]),
      );
  container.replaceChildren(
    cards.length
      ? make('div', { class: 'table-list' }, ...cards)
      : make('p', { class: 'builder-empty loading', text: 'No dependency tables found' }),
  );
}

function partsOf(items: readonly TableItem[]): HTMLElement[] {
  const parts = byName(groupBy(items, partKeyOf)).map(([key, entries]) => {
    const makers = groupBy(entries, makerOf);
    const info = `(${entries.length} ${entries.length === 1 ? 'root' : 'roots'}, ${makers.size} ${makers.size === 1 ? 'manufacturer' : 'manufacturers'})`;
    return level('part', key, info, () => byName(makers).map(makerLevel));
  });
  return [make('p', { class: 'muted', text: 'Parts (grouped by part, then manufacturer):' }), ...parts];
}

function makerLevel([maker, entries]: readonly [string, readonly TableItem[]]): HTMLElement {
  const inOrder = (a: TableItem, b: TableItem) =>
    byText(a.rootKey, b.rootKey) || Number(a.depIndex) - Number(b.depIndex);
  const info = `(${entries.length} ${entries.length === 1 ? 'root' : 'roots'})`;
  return level('manufacturer', maker.toUpperCase(), info, () => [...entries].sort(inOrder).map(tableItem));
}

function tableItem(item: TableItem): HTMLElement {
  const tags = (list: unknown) => formatValidationTags(list).join(', ');
  return make(
    'div',
    { class: 'table-entry' },
    datum(rootKeyOf(item), 'table-entry-title'),
    dataFact('Add:', tags(item.addtags), 'tags-add'),
    dataFact('Depends:', tags(item.dependencytags), 'tags-depend'),
    dataFact('Excludes:', tags(item.exclusiontags), 'tags-exclude'),
    dataFact('Debug:', getPartDebugDisplayDescription(item), 'table-entry-debug'),
    dataFact('Fullstring:', `${rootKeyOf(item)}.${partKeyOf(item)}`),
    dataFact('SerialID:', `${item.rootSerialIndex || 'N/A'}:${item.serialIndex || 'N/A'}`),
  );
}
