/** All slot tables of the game data, to browse: table, part, manufacturer, entry. Each level is made when it is opened. */
import { make } from '../../../../shared/dom/elements';
import { groupBy } from '../../../../shared/group_by';
import type { GameDataRecord, TableItem } from '../../gamedata/record';
import { getPartDebugDisplayDescription } from '../names/debug_names';
import { datum, fact, fold, foldClasses } from '../roots/fold';
import { formatValidationTags } from '../rules/tags';

const { compare } = new Intl.Collator();

const byName = <T>(groups: Iterable<readonly [string, T]>) => [...groups].sort(([a], [b]) => compare(a, b));
const partKeyOf = ({ key }: TableItem) => key || 'Unknown';
const rootKeyOf = ({ rootKey }: TableItem) => rootKey || 'Unknown';
const makerOf = (item: TableItem) => rootKeyOf(item).split('_')[0] || 'Unknown';
const counted = (count: number, word: string) => `${count} ${word}${count === 1 ? '' : 's'}`;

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
  const info = (id: number | string | null, count: number) => `Table ID: ${id || 'N/A'} | Items: ${count}`;
  const cards = subItemsByTable.size
    ? byName(subItemsByTable).map(([name, { depTableId, items }]) =>
        level(
          'table',
          name,
          `${info(depTableId, items.length)} | Parts: ${new Set(items.map(partKeyOf)).size}`,
          () => partsOf(items),
        ),
      )
    : byName(statistics.dependencyTables).map(([name, { id, count }]) =>
        level('table', name, info(id, count), () => [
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
    const info = `(${counted(entries.length, 'root')}, ${counted(makers.size, 'manufacturer')})`;
    return level('part', key, info, () => byName(makers).map(makerLevel));
  });
  return [make('p', { class: 'muted', text: 'Parts (grouped by part, then manufacturer):' }), ...parts];
}

function makerLevel([maker, entries]: readonly [string, readonly TableItem[]]): HTMLElement {
  const inOrder = (a: TableItem, b: TableItem) =>
    compare(a.rootKey, b.rootKey) || Number(a.depIndex) - Number(b.depIndex);
  return level('manufacturer', maker.toUpperCase(), `(${counted(entries.length, 'root')})`, () =>
    [...entries].sort(inOrder).map(buildDependencyTableItemHTML),
  );
}

function buildDependencyTableItemHTML(item: TableItem): HTMLElement {
  const tags = (list: unknown) => formatValidationTags(list).join(', ');
  return make(
    'div',
    { class: 'table-entry' },
    datum(rootKeyOf(item), 'table-entry-title'),
    fact('Add:', tags(item.addtags), 'fact tags-add'),
    fact('Depends:', tags(item.dependencytags), 'fact tags-depend'),
    fact('Excludes:', tags(item.exclusiontags), 'fact tags-exclude'),
    fact('Debug:', getPartDebugDisplayDescription(item), 'fact table-entry-debug'),
    fact('Fullstring:', `${rootKeyOf(item)}.${partKeyOf(item)}`),
    fact('SerialID:', `${item.rootSerialIndex || 'N/A'}:${item.serialIndex || 'N/A'}`),
  );
}
