/** Sorts all parts of an item into the requirements that they meet. */

import type { KindFlags } from '../../classic/item_kinds';
import { has, textsOf } from '../../classic/record_words';
import type { ClassicCatalogue, ClassicPartRecord } from '../../host_catalogue/catalogue';
import { type ClassicItem, getPartInfo } from '../../host_catalogue/lookup';
import { afterColon } from '../../host_catalogue/records';
import type { ItemCodePart } from '../../serial/item_line';
import { borrowedTypes } from '../item_kind';
import type { Slot } from '../slots';
import { type Checklist, listUnder, processPartForChecklist, type SinglePart } from './classify';

const DAEDALUS_SWITCHES: readonly number[] = [46, 53];
const MALIWAN_SWITCH = { typeId: 13, value: 60 };

/** What a weapon's part of another type is taken for when the catalogue does not know it. */
const SLOT_OF_UNKNOWN: Readonly<Record<number, Slot>> = {
  14: 'body',
  17: 'barrelAccessories',
  23: 'barrel',
  4: 'bodyAccessories',
  6: 'rarity',
};

/** The checklist of an item. */
export function checklistOf(item: ClassicItem, kinds: KindFlags): Checklist {
  const weaponParts = kinds.isWeapon ? item.parts : [];
  const { partsMap } = item.catalogue;
  const { typeId, value } = MALIWAN_SWITCH;
  const usualSwitch = partsMap.get(`${typeId}:${value}`) ?? partsMap.get(String(value));
  const checklist: Checklist = {
    kinds,
    currentTypeId: item.typeId,
    hasDaedalusAmmoSwitch: weaponParts.some(
      (part) => part.type === 'simple' && DAEDALUS_SWITCHES.includes(part.value),
    ),
    hasMaliwanElementSwitch: weaponParts.some((part) => isElementSwitch(part, usualSwitch)),
    checklistStatus: new Map(),
  };
  for (const [index, part] of item.parts.entries()) {
    if (part.type === 'array') checkArray(checklist, item, part.typeId, part.values);
    else checkPart(checklist, item, part, index);
  }
  return checklist;
}

function checkArray(checklist: Checklist, item: ClassicItem, typeId: number, values: number[]): void {
  for (const value of values) {
    const part: SinglePart = { type: 'typed', typeId, value };
    processPartForChecklist(checklist, part, getPartInfo(item, part) ?? undefined);
  }
}

function checkPart(checklist: Checklist, item: ClassicItem, part: SinglePart, index: number): void {
  const { kinds } = checklist;
  const own = getPartInfo(item, part, index) ?? undefined;
  if (kinds.isWeapon && isElementSwitch(part, own, { byCode: true }))
    checklist.hasMaliwanElementSwitch = true;
  const record = own ?? nearestRecord(item, kinds, part);
  const slot = !record && kinds.isWeapon && part.type === 'typed' && SLOT_OF_UNKNOWN[part.typeId];
  if (slot) listUnder(checklist, slot, part);
  processPartForChecklist(checklist, part, record);
}

/** A simple part with the switch's number is one only when its record says so. */
function isElementSwitch(part: ItemCodePart, record?: ClassicPartRecord, { byCode = false } = {}): boolean {
  if (part.type === 'array' || part.value !== MALIWAN_SWITCH.value) return false;
  if (part.type === 'typed') return part.typeId === MALIWAN_SWITCH.typeId;
  if (!record) return false;
  const { code, name, type } = textsOf(record);
  return (
    has(/element_switch/, code) ||
    has(/element switch|maliwan element/, name) ||
    (type === 'underbarrel' && has(/maliwan/, name, byCode ? code : ''))
  );
}

/** For a part that its own type lacks: a record with that number, be it of another type. */
function nearestRecord(item: ClassicItem, kinds: KindFlags, part: SinglePart): ClassicPartRecord | undefined {
  const { catalogue, typeId } = item;
  if (part.type === 'typed') return recordNumbered(catalogue, part.value, part.typeId);
  if (part.type === 'string' || !typeId) return undefined;
  const borrowed = borrowedTypes(kinds, Object.keys(SLOT_OF_UNKNOWN).map(Number));
  const others = [...catalogue.partsByTypeId.keys()].filter((other) => borrowed.includes(other));
  return recordNumbered(catalogue, part.value, typeId, ...others);
}

function recordNumbered(
  { partsMap, partsByTypeId }: ClassicCatalogue,
  value: number,
  ...typeIds: number[]
): ClassicPartRecord | undefined {
  const number = String(value);
  return (
    partsMap.get(`${typeIds[0]}:${number}`) ??
    partsMap.get(number) ??
    partsMap.get(value) ??
    typeIds
      .flatMap((typeId) => partsByTypeId.get(typeId) ?? [])
      .find(({ id, fullId }) => [id, afterColon(fullId), afterColon(id)].includes(number))
  );
}
