import { fieldsOf, listOf } from '../loose_data';
import { lowerText, textOf } from '../text';

/** The records of a list from a data file, each with these fields as trimmed text; a missing one is empty. */
export function readRows<Field extends string>(
  list: unknown,
  fields: readonly Field[],
): Record<Field, string>[] {
  return listOf(list).map((entry) => {
    const given = fieldsOf(entry);
    return Object.fromEntries(fields.map((field) => [field, textOf(given[field])])) as Record<Field, string>;
  });
}

/** Answers the rows that hold a searched text, in their order. */
export type RowSearch<Row> = (rows: readonly Row[], search: string) => Row[];

/** A search over some fields, joined by blanks, in any letter case. A row's text is worked out only once. */
export function searchIn<Row extends object>(...fields: (keyof Row)[]): RowSearch<Row> {
  const texts = new WeakMap<Row, string>();
  const textIn = (row: Row) => {
    let text = texts.get(row);
    if (text === undefined) {
      text = lowerText(
        fields
          .map((field) => row[field])
          .filter(Boolean)
          .join(' '),
      );
      texts.set(row, text);
    }
    return text;
  };
  return (rows, search) => {
    const wanted = lowerText(search);
    return rows.filter((row) => textIn(row).includes(wanted));
  };
}
