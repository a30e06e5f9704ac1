/** A table that is made when it is first asked for. Most sessions never ask. */
export function once<T>(make: () => T): () => T {
  let made: T | undefined;
  return () => {
    made ??= make();
    return made;
  };
}
