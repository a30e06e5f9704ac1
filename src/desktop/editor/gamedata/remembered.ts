/** What belongs to an object of the game data or rules, made at the first call and kept as long as the object. */
export function remembered<K extends object, V>(memory: WeakMap<K, V>, owner: K, make: () => V): V {
  const known = memory.get(owner);
  if (known !== undefined) return known;
  const made = make();
  memory.set(owner, made);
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
