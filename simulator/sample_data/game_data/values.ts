import type { Definition } from './parts';
import type { Rows } from './table';

const row = (row_name: string, row_value: Definition): Definition => ({ row_name, row_value });
const dataTable = (gbx_ue_data_table: string, data: readonly Definition[]): [string, Definition] => [
  gbx_ue_data_table.toLowerCase(),
  { gbx_ue_data_table, data },
];

const MAKERS = 'DAD JAK MAL ORD BOR TED TOR VLA'.split(' ');

/** The tables that hold the values of magazines, barrels and underbarrels. */
export function dataTables(): Rows {
  const magazines = (seconds: number, rounds: number) =>
    [...MAKERS, 'COV'].flatMap((maker, at) =>
      [1, 2, 3, 4, 5].map((number) =>
        row(`${maker}_Mag_0${number}`, {
          ReloadTime_Value: `${(seconds + at / 10).toFixed(1)}s`,
          MaxLoadedAmmo_Value: rounds + number * 2,
          Icon: 'RavorSerialized, 1',
        }),
      ),
    );
  const barrels = (spread: number) =>
    ['Barrel_01', 'Barrel_02'].map((name, at) =>
      row(name, { Spread_Scale: spread + at / 4, Damage_Scale: 1 + at }),
    );
  return Object.fromEntries([
    dataTable('Weapon_SG_Magazine_Init', magazines(1.8, 4)),
    dataTable('Weapon_AR_Magazine_Init', magazines(2.4, 24)),
    ...['PS', 'SM', 'AR', 'SG', 'SR'].map((kind, at) =>
      dataTable(`Weapon_${kind}_Barrel_Init`, barrels(0.8 + at / 10)),
    ),
    dataTable('Weapon_SG_Underbarrel_Init', [row('Shotgun', { Damage_Scale: 1.5, ReloadTime_Value: 2 })]),
  ]);
}

/** An add-on that reloads faster. */
export const changedDataTables = (seconds: number): Rows =>
  Object.fromEntries([
    dataTable('Weapon_SG_Magazine_Init', [row('JAK_Mag_01', { ReloadTime_Value: seconds })]),
  ]);

const constant = (value: number | string) => ({ value: { constant: value } });
const inTable = (rowname: string) => ({
  datatable: "gbx_ue_data_table'Weapon_SG_Barrel_Init'",
  rowname,
  columnname: 'Damage_Scale',
});

/** Attributes by constant, by a cell, by one that is missing, and by nothing that can be read. */
export function attributes(): Rows {
  return {
    Att_Unique_Damage: constant(0.35),
    Att_Skill_Damage: constant('0.125'),
    Att_PS_Damage: constant(21),
    Att_SM_Damage: { value: { level: { constant: 11 } } },
    Att_AR_Damage: constant(17.5),
    Att_SG_Damage: { value: { datatablevalue: inTable('Barrel_02') } },
    Att_SR_Damage: { value: { multiplier: { datatablevalue: inTable('Barrel_09') } } },
    Att_JAK_Mag_01: { value: {} },
  };
}

/** A struct file of the game's assets; users pick such files by hand. */
export function multiplierStruct() {
  const id = (number: number) => `_${number}_${'0A1B2C3D'.repeat(4)}`;
  return [
    {
      Type: 'UserDefinedStruct',
      Name: 'Struct_Weapon_SG_Underbarrel_Init',
      DefaultProperties: {
        [`Damage_Scale${id(12)}`]: 1.25,
        [`ReloadTime_Value${id(13)}`]: 0.5,
        [`MagSize_Add${id(14)}`]: 2,
      },
    },
  ];
}
