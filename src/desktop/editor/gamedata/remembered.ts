interface Memory<K, V> {
  get(key: K): V | undefined;
  set(key: K, value: V): unknown;
}

/** What a map holds for a key, made at the first call. A weak map keeps it as long as the key, an object. */
export function remembered<K, V>(memory: Memory<K, V>, key: K, make: () => V): V {
  const known = memory.get(key);
  if (known !== undefined) return known;
  const made = make();
  memory.set(key, made);
  return made;
}

/** A value by its key; beyond `limit` values the oldest is dropped. */
export function recent<V>(memory: Map<string, V>, key: string, limit: number, make: () => V): V {
  const known = memory.get(key);
  if (known !== undefined) return known;
  const made = make();
  if (memory.size >= limit) memory.delete(memory.keys().next().value!);
  memory.set(key, made);
  return made;
}
