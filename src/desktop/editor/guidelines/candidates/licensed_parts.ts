/** The licensed parts that fit a weapon: its own type's, and those that other types hold for its maker. */
import { lowerText } from '../../../../shared/text';
import type { ClassicItem } from '../../host_catalogue/lookup';
import { allParts, type PartFacts, partsOfType } from '../rules/part_facts';
import { isFiledAsLicensed, isLicensed } from '../rules/signs';

const LENDERS = [9, 13];
const PREFIX_LENGTH = 3;

/** A piece of a maker's name, and how the maker's spawn codes begin. */
const manufacturerPrefixMap: readonly [fragment: string, ...prefixes: string[]][] = [
  ['jakob', 'jak'],
  ['tedior', 'ted'],
  ['hyper', 'hyp', 'hypr'],
  ['maliw', 'mal'],
  ['vlado', 'vla', 'vlad'],
  ['torgu', 'tor', 'torg'],
  ['bandi', 'ban', 'band'],
  ['dahl', 'dah'],
  ['atlas', 'atl', 'atls'],
  ['coastal', 'coa', 'coast'],
  ['daedal', 'dae', 'daed'],
  ['pandor', 'pan', 'pand'],
];

function prefixesOf(maker: string): readonly string[] {
  const row = manufacturerPrefixMap.find(([fragment]) => maker.includes(fragment));
  return row?.slice(1) ?? [maker.slice(0, PREFIX_LENGTH)];
}

function getSpawnCodePrefix(code: string): string {
  const end = code.includes('_') ? code.indexOf('_') : code.indexOf('.');
  return code.slice(0, end < 0 ? PREFIX_LENGTH : end);
}

/** For a weapon whose maker is not known, all licensed parts. */
export function licensedCandidates({ catalogue, typeId }: ClassicItem): PartFacts[] {
  const licensed = allParts(catalogue).filter(isLicensed);
  const maker = lowerText(catalogue.typeIdMap.get(typeId)?.manufacturer);
  if (!maker) return licensed;
  const prefixes = prefixesOf(maker);
  const lent = LENDERS.filter((lender) => lender !== typeId)
    .flatMap((lender) => partsOfType(catalogue, lender))
    .filter((part) => part.record.spawnCode.includes('licensed') || isFiledAsLicensed(part))
    .filter(({ code }) => prefixes.includes(getSpawnCodePrefix(code)));
  return [...licensed.filter((part) => part.typeId === typeId), ...lent];
}
