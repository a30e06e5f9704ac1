import type { Definition } from './parts';

// What parts do and what they are called, in the forms in which game files write it.

/** A name that the part gives to its item; the last one that fits is shown. */
export const named = (...names: string[]): Definition => ({
  structtype: 'InventoryNamingAspect',
  titlepartlist: names.map((name) => `inv_name_part'np_${name}'`),
});

/** Lines of text on the item's card. */
export const statLines = (...lines: string[]): Definition => ({
  structtype: 'UIStatAspect',
  uistatstoinclude: lines.map((line) => `ui_stat'${line}'`),
});

/** Better in one stat; the modifier is a list or an aspect of its own. */
export const statModifier = (stat: string): Definition => ({ parent: `inv_aspect'stat_mod_${stat}'` });
export const statModifiers = (...stats: string[]): Definition => ({
  structtype: 'StatModifierAspect',
  parent: "inv_aspect'stat_modifiers'",
  statmodifiers: stats.map((stattagname) => ({ stattagname })),
});

export const damageType = (type: string): Definition => ({
  structtype: 'DamageTypeAspect',
  damagetype: `damagetype'${type}'`,
});

/** How a weapon with this barrel shoots: by attribute, by constant and by a cell of a data table. */
export const shooting = (weapon: string, row: string): Definition => ({
  structtype: 'WeaponBehaviorAspect',
  behavior: {
    shotammocost: row.endsWith('2') ? 2 : 1,
    firerate: { constant: weapon === 'sm' ? 9.6 : 4.5 },
    damage: { attribute: `attribute'Att_${weapon.toUpperCase()}_Damage'` },
    accuracy: { constant: '0.85' },
    spread: { datatablevalue: cell(`Weapon_${weapon.toUpperCase()}_Barrel_Init`, row, 'Spread_Scale') },
  },
});

export const cell = (table: string, rowname: string, columnname?: string): Definition => ({
  datatable: `gbx_ue_data_table'${table}'`,
  rowname,
  ...(columnname && { columnname }),
});

/** Takes its values from a row of a data table. */
export const tableRow = (table: string, row: string): Definition => ({
  parent: "inv_aspect'magazine_values'",
  attributeeffecttemplate: { modifiervalue: { datatablevalue: cell(table, row) } },
});

/** Multiplies what the weapon's own tables say. */
export const tableModifier = (table: string, row: string, column?: string): Definition => ({
  structtype: 'DataTableAspect',
  modifiers: [{ datatablevalue: cell(table, row, column) }],
});

/** Changes an attribute of whoever carries the item. */
export const attributeEffect = (attribute: string, modifiervalue: Definition): Definition => ({
  structtype: 'AttributeEffectAspect',
  equippedattributeeffects: [{ attributetomodify: `attribute'${attribute}'`, modifiervalue }],
});

/** A point in a passive skill. */
export const passivePoint = (progressgraph: string, nodename: string): Definition => ({
  structtype: 'PassivePointsAspect',
  passives: [{ progressgraph: `progress_graph'${progressgraph}'`, nodename }],
});
