import { isRecord, isText, listOf, member } from '../merge/tables';
import type {
  MultiplierBucket,
  MultiplierContribution,
  MultiplierLink,
  MultiplierStruct,
  Raw,
  TableItem,
} from '../record';
import type { DatatableRef } from './datatables';

/** The name under which a stat is known, without the id that the game appends and without "_Value". */
function normalizeStatKey(name: string): string {
  return name.replace(/_\d+_[0-9a-f]{32}$/i, '').replace(/_Value$/, '');
}

/** The struct that holds a weapon table's multipliers; other tables have none. */
function datatableToStructName(reference: string): string | null {
  const table = reference.replaceAll("gbx_ue_data_table'", '').replaceAll("'", '');
  return table.startsWith('Weapon_') ? `Struct_${table}` : null;
}

/** The data-table references in a part's aspects. */
function extractDatatableValues(aspects: unknown): DatatableRef[] {
  return listOf(aspects)
    .filter(isRecord)
    .flatMap((aspect) => [
      ...listOf(aspect.modifiers).map((modifier) => member(modifier, 'datatablevalue')),
      aspect.datatablevalue,
    ])
    .filter(isRecord)
    .map(({ datatable, rowname, columnname }) => ({
      datatable: isText(datatable) ? datatable : null,
      rowname: isText(rowname) ? rowname : null,
      columnname: isText(columnname) ? columnname : null,
    }));
}

/** Reads a struct file, a list whose first element is the struct; nothing for any other file. */
export function parseMultiplierStruct(file: unknown): [name: string, struct: MultiplierStruct] | null {
  const struct = listOf(file)[0];
  if (!isRecord(struct) || struct.Type !== 'UserDefinedStruct') return null;
  return isText(struct.Name) && isRecord(struct.DefaultProperties)
    ? [struct.Name, multiplierStruct(struct.DefaultProperties)]
    : null;
}

export function multiplierStruct(rawDefaultProperties: Raw): MultiplierStruct {
  const normalized = new Map(
    Object.entries(rawDefaultProperties).map(([name, value]) => [normalizeStatKey(name), value]),
  );
  return { rawDefaultProperties, normalized };
}

/** A part with the multipliers that its data-table references reach; parts without references come back as they are. */
export function withMultipliers<T extends TableItem>(
  item: T,
  structs: ReadonlyMap<string, MultiplierStruct>,
): T {
  const references = extractDatatableValues(item.aspects);
  if (!references.length) return item;
  const multiplierLinks = references.flatMap(({ datatable, rowname, columnname }): MultiplierLink[] =>
    datatable
      ? [
          {
            datatable,
            rowname,
            columnRaw: columnname,
            statKey: columnname && normalizeStatKey(columnname),
            structCandidate: datatableToStructName(datatable),
          },
        ]
      : [],
  );
  const multipliers: { [bucket in MultiplierBucket]?: Map<string, MultiplierContribution[]> } = {};
  for (const { structCandidate, statKey, rowname } of multiplierLinks) {
    const values = structs.get(structCandidate ?? '')?.normalized ?? new Map<string, unknown>();
    for (const key of statKey === null ? values.keys() : [statKey]) {
      if (!values.has(key)) continue;
      const bucket = bucketOf(key);
      const stats = multipliers[bucket] ?? new Map<string, MultiplierContribution[]>();
      multipliers[bucket] = stats;
      const contribution = { struct: structCandidate!, value: values.get(key), rowname };
      stats.set(key, [...(stats.get(key) ?? []), contribution]);
    }
  }
  return { ...item, multiplierLinks, ...(Object.keys(multipliers).length > 0 && { multipliers }) };
}

function bucketOf(statKey: string): MultiplierBucket {
  if (statKey.endsWith('_Scale')) return 'Scale';
  return statKey.endsWith('_Add') ? 'Add' : 'Value';
}
