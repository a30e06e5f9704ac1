import { definitions, isRecord, listOf } from '../merge/tables';
import type { DatatableRow, GameDataRecord } from '../record';
import { remembered } from '../remembered';

/** A reference into a data table, as parts write it. */
export interface DatatableRef {
  readonly datatable: string | null;
  readonly rowname: string | null;
  readonly columnname: string | null;
}

type GrowingValues = Map<string, Map<string, Map<string, number>>>;

const LONGEST_NUMBER = 50;

/** Adds a file's data-table numbers; a later number of the same cell replaces the earlier one. */
export function mergeDatatables(values: GrowingValues, file: unknown): void {
  for (const [, definition] of definitions(file, 'gbx_ue_data_table')) {
    const tableName = definition.gbx_ue_data_table;
    if (!tableName) continue;
    const table = remembered(values, String(tableName), () => new Map());
    for (const row of listOf(definition.data)) {
      if (!isRecord(row) || !row.row_name) continue;
      const cells = remembered(table, String(row.row_name), () => new Map());
      if (!isRecord(row.row_value)) continue;
      for (const column of Object.keys(row.row_value)) {
        const number = leadingCellNumber(row.row_value[column]);
        if (!Number.isNaN(number)) cells.set(column.toLowerCase(), number);
      }
    }
  }
}

/** The number a cell begins with. Long texts and packed game objects hold none, whatever they begin with. */
function leadingCellNumber(value: unknown): number {
  if (typeof value === 'number') return value;
  const text = String(value);
  if (text.length > LONGEST_NUMBER || text.startsWith('RavorSerialized')) return Number.NaN;
  return Number.parseFloat(text);
}

/** The table name inside a reference such as `gbx_ue_data_table'Weapon_SG_Magazine_Init'`. */
export function normalizeDatatableName(reference: unknown): string {
  if (typeof reference !== 'string') return '';
  return reference
    .replace(/^gbx_ue_data_table'/, '')
    .replace(/'$/, '')
    .trim();
}

/** A row by its name, ignoring case when no row is written exactly so. */
function getDatatableRow(
  { datatableValues }: Pick<GameDataRecord, 'datatableValues'>,
  tableName: string,
  rowName: string,
): DatatableRow | undefined {
  const table = datatableValues.get(tableName);
  return table?.get(rowName) ?? (table && rowsIgnoringCase(table).get(rowName.toLowerCase()));
}

export function getDatatableCell(
  data: Pick<GameDataRecord, 'datatableValues'>,
  tableName: string,
  rowName: string,
  column: string,
): number | undefined {
  return getDatatableRow(data, tableName, rowName)?.get(column.toLowerCase());
}

/** What a reference stands for: a number when it names a column, else the whole row. */
export function resolveDatatableRef(
  data: Pick<GameDataRecord, 'datatableValues'>,
  reference: Partial<DatatableRef>,
): number | DatatableRow | undefined {
  const tableName = normalizeDatatableName(reference.datatable);
  const rowName = reference.rowname ?? '';
  return reference.columnname
    ? getDatatableCell(data, tableName, rowName, reference.columnname)
    : getDatatableRow(data, tableName, rowName);
}

type Table = ReadonlyMap<string, DatatableRow>;
const lowerCaseRows = new WeakMap<Table, Table>();

function rowsIgnoringCase(table: Table): Table {
  return remembered(
    lowerCaseRows,
    table,
    // Reversed, so that the first of two rows stays.
    () => new Map([...table].reverse().map(([name, row]) => [name.toLowerCase(), row])),
  );
}

/** The columns shown for a reference that names a row only. */
export const DATATABLE_DISPLAY_DEFAULTS: ReadonlyMap<string, readonly string[]> = new Map(
  ['Weapon_SG_Magazine_Init', 'Weapon_AR_Magazine_Init'].map((table) => [
    table,
    ['reloadtime_value', 'maxloadedammo_value'],
  ]),
);

const COLUMN_LABELS = new Map([
  ['reloadtime_value', 'Reload'],
  ['maxloadedammo_value', 'Max ammo'],
  ['heatimpulse_value', 'Heat impulse'],
  ['thrownreloadtime_value', 'Thrown reload'],
  ['recoil_scale', 'Recoil'],
  ['spread_scale', 'Spread'],
  ['accuracy_scale', 'Accuracy'],
  ['firerate_scale', 'Fire rate'],
  ['damage_scale', 'Damage'],
]);

/** A data-table column as the user reads it. */
export function labelForDatatableColumn(column: string): string {
  const key = column.toLowerCase();
  return (
    COLUMN_LABELS.get(key) ??
    key
      .replace(/_value$/, '')
      .replace(/_scale$/, '')
      .replaceAll('_', ' ')
  );
}
