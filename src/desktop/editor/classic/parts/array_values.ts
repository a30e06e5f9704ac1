/** Says what each value of an array part is. Arrays are mostly hand-made, so the search is a patient one. */
import { fieldsOf } from '../../../../shared/loose_data';
import { type ClassicCatalogue, type ClassicPartRecord, findPart } from '../../host_catalogue/catalogue';
import { sectionsOf } from '../../host_catalogue/import/filing';
import { substatSectionsOf } from '../../host_catalogue/import/nested/characters';
import { partsOf } from '../../host_catalogue/import/nested/register';
import { type ClassicItem, getPartInfo } from '../../host_catalogue/lookup';
import { afterColon, firstText, madeRecord, partNumberText, typePrefix } from '../../host_catalogue/records';
import { SHARED_TYPE, substatTypeOf } from '../../host_catalogue/type_ids';
import { cut, type Fact, factsOf } from './part_facts';

const STATS_LENGTH = 50;

/** The lines about one value of an array; none when nothing is known of it. */
export function arrayValueFacts(item: ClassicItem, typeId: number, value: number): Fact[] {
  const record = lookUpArrayValue(item, typeId, value);
  if (record) return shortFacts(record.name, record.partType, cut(record.stats, STATS_LENGTH));
  return typeId === SHARED_TYPE.classMod ? substatFacts(item.catalogue, value) : [];
}

function shortFacts(name: string, partType: string, stats: string): Fact[] {
  return [
    ['Name:', name],
    ['Type:', partType],
    ['Stats:', stats],
  ];
}

function lookUpArrayValue(item: ClassicItem, typeId: number, value: number): ClassicPartRecord | undefined {
  const { catalogue } = item;
  const [number, key] = [String(value), `${typeId}:${value}`];
  const list = catalogue.partsByTypeId.get(typeId) ?? [];
  const isOfType = (record?: ClassicPartRecord) => record?.typeId === typeId;
  const names = (id: string) => typePrefix(id) === typeId && afterColon(id) === number;
  const stored = [key, `"${key}"`, `'${key}'`].map((text) => catalogue.partsMap.get(text)).find(Boolean);
  return (
    list.find((part) => (part.id === number && isOfType(part)) || names(part.fullId) || names(part.id)) ??
    getPartInfo(item, { type: 'typed', typeId, value }) ??
    [stored].find(isOfType) ??
    findPart(catalogue, (part) => part.fullId === key && isOfType(part)) ??
    list.find(({ id, fullId }) => afterColon(fullId) === number || afterColon(id) === number)
  );
}

function substatFacts(catalogue: ClassicCatalogue, value: number): Fact[] {
  const isWanted = (part: ClassicPartRecord) =>
    part.typeId === SHARED_TYPE.classMod && [partNumberText(part), part.id].includes(String(value));
  const record = findPart(catalogue, isWanted) ?? substatOfExport(catalogue.gameData?.characters, value);
  if (record) {
    return [
      ...shortFacts(record.modelName || record.name, record.partType, record.stats),
      ...factsOf(record, 'spawnCode'),
      ...(record.string === record.spawnCode ? [] : factsOf(record, 'string')),
      ...factsOf(record, 'effects', 'path'),
    ];
  }
  const partType = substatTypeOf(value);
  return partType ? shortFacts(`${partType} Stat ${value}`, partType, `Class Mod ${partType} Stat`) : [];
}

/** A shared part that the import passed over because nothing marked it as one. */
function substatOfExport(characters: unknown, value: number): ClassicPartRecord | undefined {
  const sections = sectionsOf(characters).flatMap(([, { class_mods }]) => substatSectionsOf(class_mods));
  const hasNumber = (id: string) => (afterColon(id) ?? id) === String(value);
  for (const { section, partType, path } of sections) {
    const part = partsOf(section)
      .map(fieldsOf)
      .find(({ id }) => hasNumber(String(id)));
    if (!part) continue;
    return madeRecord({
      name: firstText(part.model_name, part.name, part.string, `${partType} Stat ${value}`),
      spawnCode: firstText(part.spawn_code, part.spawnCode),
      string: firstText(part.string),
      stats: firstText(part.stats),
      effects: firstText(part.effects),
      partType,
      path,
    });
  }
  return undefined;
}
