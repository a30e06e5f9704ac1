import { sampleTables } from './files';
import type { Definition } from './parts';

interface Table {
  readonly records: readonly { readonly entries: readonly Definition[] }[];
}

/** How often the rows of a table are repeated; a real game's tables differ in size like this. */
const COPIES: Readonly<Record<string, number>> = {
  inv0: 9,
  gbx_ue_data_table0: 400,
  ui_stat0: 45,
  attribute0: 1500,
  inv_name_part0: 60,
  uitooltipdata0: 20,
};

/** The sample game's files as large as a real game's, about 50 MB in all. The rows keep their shape. */
export function largeTables(): ReadonlyMap<string, object> {
  const tables = new Map(sampleTables());
  for (const [key, copies] of Object.entries(COPIES)) {
    const [name, { records }] = Object.entries(tables.get(key)!)[0]! as [string, Table];
    const entries = records.flatMap((record) => record.entries);
    const repeated = Array.from({ length: copies }, (_, copy) =>
      entries.map((entry) => (copy ? copyOf(entry, copy) : withBallast(entry))),
    );
    tables.set(key, { [name]: { records: repeated.map((some) => ({ entries: some })) } });
  }
  return tables;
}

/** The same entry under another name, with another number where it has one. */
function copyOf(entry: Definition, copy: number): Definition {
  return Object.fromEntries(
    Object.entries(withBallast(entry)).map(([key, value]) => {
      if (key === '__dep_entries' || typeof value !== 'object' || value === null) return [key, value];
      const { serialindex, gbx_ue_data_table: table } = value as Record<string, unknown>;
      const index = Number((serialindex as Definition | undefined)?.index);
      return [
        `${key}_${copy}`,
        {
          ...value,
          ...(index && { serialindex: { ...(serialindex as Definition), index: index + copy * 1000 } }),
          ...(table !== undefined && { gbx_ue_data_table: `${table}_${copy}` }),
        },
      ];
    }),
  );
}

/** Real parts also say how they look and sound, which the editor passes over. */
const BALLAST = {
  gestaltpartnames: ['Part_Mesh_Main', 'Part_Mesh_Detail'],
  attachments: Array.from({ length: 4 }, (_, at) => ({
    socket: `socket_${at}`,
    asset: `Asset'/Game/Gear/Parts/Shared/Meshes/Attachment_0${at}.Attachment_0${at}'`,
    scale: { x: 1, y: 1, z: 1 },
  })),
};

function withBallast(entry: Definition): Definition {
  const groups = entry.__dep_entries as readonly Definition[] | undefined;
  if (!groups) return entry;
  const loaded = groups.map((group) =>
    Object.fromEntries(
      Object.entries(group).map(([key, value]) => [
        key,
        typeof value === 'object' && value !== null ? { ...value, ...BALLAST } : value,
      ]),
    ),
  );
  return { ...entry, __dep_entries: loaded };
}
