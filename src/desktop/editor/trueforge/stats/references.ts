/**
 * A part says what it does in constants, references to attributes and references to cells of the game's data
 * tables. These functions turn them into numbers where the loaded data allow it, and into short texts elsewhere.
 */
import {
  DATATABLE_DISPLAY_DEFAULTS,
  type DatatableRef,
  labelForDatatableColumn,
  normalizeDatatableName,
  resolveDatatableRef,
} from '../../gamedata/lookup/datatables';
import { isRecord, isText, listOf, member, referredName } from '../../gamedata/merge/tables';
import type { GameDataRecord } from '../../gamedata/record';

type Values = Pick<GameDataRecord, 'attributeByKey' | 'datatableValues'>;

/** What stands for a value that the data don't know. */
export const UNKNOWN_VALUE = '—';

type AttributeResolution =
  | { readonly kind: 'constant'; readonly value: number }
  /** A cell that the loaded tables lack. */
  | { readonly kind: 'datatable'; readonly cell: DatatableRef }
  | { readonly kind: 'unknown' };

/** The number that a value begins with; null without one. */
export function numberIn(value: unknown): number | null {
  const number = typeof value === 'number' ? value : Number.parseFloat(String(value));
  return Number.isNaN(number) ? null : number;
}

/** The name in `type'Name'`, else in any quotes, else the whole text. */
export function nameInReference(reference: unknown, type: string): string {
  if (!isText(reference)) return '';
  return (referredName(reference, type) || (/'([^']*)'/.exec(reference)?.[1] ?? reference)).trim();
}

/** The data-table reference of a value record, if it has one. */
export function cellOf(value: unknown): DatatableRef | null {
  const cell = member(value, 'datatablevalue');
  if (!isRecord(cell)) return null;
  const text = (name: string) => String(cell[name] ?? '');
  return { datatable: text('datatable'), rowname: text('rowname'), columnname: text('columnname') };
}

/** What an attribute is worth; null for a reference without a name. One that only names another is not followed. */
export function resolveAttributeValue(reference: unknown, data: Values): AttributeResolution | null {
  const key = nameInReference(reference, 'attribute').toLowerCase();
  if (!key) return null;
  const value = data.attributeByKey.get(key)?.value;
  const inner = ['level', 'multiplier', 'scalar'].map((name) => member(value, name));
  const own = constantOf(value);
  if (own !== null) return { kind: 'constant', value: own };
  const cell = [value, ...inner].map(cellOf).find(Boolean);
  if (cell) {
    const found = resolveDatatableRef(data, cell);
    return typeof found === 'number' ? { kind: 'constant', value: found } : { kind: 'datatable', cell };
  }
  const [constant] = inner.flatMap((record) => constantOf(record) ?? []);
  return constant === undefined ? { kind: 'unknown' } : { kind: 'constant', value: constant };
}

/** The constant of a value record, if it reads as a number. */
export const constantOf = (value: unknown) => numberIn(member(value, 'constant'));

/** `(Table→Row)`, for a cell that was not found. */
function bracketed({ datatable, rowname, columnname }: DatatableRef): string {
  const place = rowname || columnname;
  return `(${normalizeDatatableName(datatable) || 'Table'}${place ? `→${place}` : ''})`;
}

function attributeText(found: AttributeResolution): string {
  if (found.kind === 'constant') return String(found.value);
  return found.kind === 'datatable' ? bracketed(found.cell) : UNKNOWN_VALUE;
}

/** The texts of attribute references; those without a name give none. */
export function resolveRefsForDisplay(references: readonly string[], data: Values): string[] {
  return references.flatMap((reference) => resolveAttributeValue(reference, data) ?? []).map(attributeText);
}

/** The texts of references to cells; those without a table give none. */
export function resolveDirectDtRefsForDisplay(cells: readonly DatatableRef[], data: Values): string[] {
  return cells
    .filter(({ datatable }) => normalizeDatatableName(datatable))
    .map((cell) => {
      const found = resolveDatatableRef(data, cell);
      return typeof found === 'number' ? String(found) : bracketed(cell);
    });
}

type Reference =
  | { readonly kind: 'constant'; readonly value: number }
  | { readonly kind: 'attribute'; readonly ref: string }
  | ({ readonly kind: 'datatable' } & DatatableRef);

/** What a value belongs to. */
interface Subject {
  /** The attribute that the effect changes. */
  readonly label?: string;
  /** The aspect's parent, where the effect names no attribute. */
  readonly context?: string;
}

type AspectRef = Reference & Subject;

export interface ResolvedAspectRef extends Subject {
  readonly displayValue: string;
}

const EFFECT_LISTS = [
  'attributeeffects',
  'equippedattributeeffects',
  'armorsegmentattributeeffects',
  'conditionalattributeeffects',
];

/** A reference without its type and its quotes. */
export const unquoted = (text: unknown, type: string) =>
  String(text ?? '')
    .replaceAll(`${type}'`, '')
    .replaceAll("'", '');

/** The values by which a part's aspects change attributes, each once. */
export function collectAllAspectRefs(aspects: readonly unknown[]): AspectRef[] {
  const found = new Map<string, AspectRef>();
  const take = (effect: unknown, subject: Subject) => {
    for (const reference of referencesOf(member(effect, 'modifiervalue'))) {
      const key = JSON.stringify([subject.label, reference]);
      if (!found.has(key)) found.set(key, { ...reference, ...subject });
    }
  };
  for (const aspect of aspects.filter(isRecord)) {
    take(aspect.attributeeffecttemplate, { context: unquoted(aspect.parent, 'inv_aspect') });
    for (const effect of EFFECT_LISTS.flatMap((list) => listOf(aspect[list]))) {
      const attribute = member(effect, 'attributetomodify');
      const label = (referredName(attribute, 'attribute') || unquoted(attribute, 'attribute')).trim();
      take(effect, label ? { label } : {});
    }
  }
  return [...found.values()];
}

function referencesOf(modifier: unknown): Reference[] {
  const references: Reference[] = [];
  const [value, cell, ref] = [constantOf(modifier), cellOf(modifier), member(modifier, 'attribute')];
  if (value !== null) references.push({ kind: 'constant', value });
  if (cell?.datatable && !/'none'/i.test(cell.datatable)) references.push({ kind: 'datatable', ...cell });
  if (isText(ref) && ref.toLowerCase() !== "attribute'none'") references.push({ kind: 'attribute', ref });
  return references;
}

/** The text of one value. */
export function resolveOneRefForDisplay(reference: Reference, data: Values): string {
  if (reference.kind === 'constant') return String(reference.value);
  if (reference.kind === 'attribute') return resolveRefsForDisplay([reference.ref], data)[0] ?? UNKNOWN_VALUE;
  const found = resolveDatatableRef(data, reference);
  if (typeof found === 'number') return String(found);
  const columns = DATATABLE_DISPLAY_DEFAULTS.get(normalizeDatatableName(reference.datatable)) ?? [];
  const cells = columns
    .filter((column) => found?.has(column))
    .map((column) => `${labelForDatatableColumn(column)}: ${found?.get(column)}`);
  return cells.join(', ') || bracketed(reference);
}

/** The values as texts, each with what it belongs to. */
export function resolveAspectRefs(references: readonly AspectRef[], data: Values): ResolvedAspectRef[] {
  return references.map((reference) => ({
    label: reference.label,
    context: reference.context,
    displayValue: resolveOneRefForDisplay(reference, data),
  }));
}

/** Whether a text is a value and not merely the place where one should be. */
export const isDisplayValueDetermined = (text: string) => text.trim() !== '' && !/→|->/.test(text);
