/** One stretch of a text replaced by another. The splices of one edit all count in the text as it was. */
export interface Splice {
  readonly from: number;
  readonly to: number;
  readonly insert: string;
}

/** Splices by their place; those at one place keep their order. */
export const inTextOrder = (splices: readonly Splice[]) => [...splices].sort((a, b) => a.from - b.from);

/** The text after an edit. */
export function applySplices(text: string, splices: readonly Splice[]): string {
  let result = '';
  let at = 0;
  for (const { from, to, insert } of inTextOrder(splices)) {
    result += text.slice(at, from) + insert;
    at = to;
  }
  return result + text.slice(at);
}

/** Two edits as one. The second counts in the text after the first, and leaves alone what that has changed. */
export function joinEdits(first: readonly Splice[], second: readonly Splice[]): Splice[] {
  const ordered = inTextOrder(first);
  let next = 0;
  let shift = 0;
  const joined = inTextOrder(second).flatMap(({ from, to, insert }) => {
    const before = next;
    for (let splice = ordered[next]; splice; splice = ordered[++next]) {
      if (splice.from + shift + splice.insert.length > from) break;
      shift += splice.insert.length - (splice.to - splice.from);
    }
    return [...ordered.slice(before, next), { from: from - shift, to: to - shift, insert }];
  });
  return [...joined, ...ordered.slice(next)];
}
