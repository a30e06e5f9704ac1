import type { GameDataRecord, RootDefinition } from '../record';

// Class mods of two characters come with an add-on, whose files may be missing among those picked by hand.

/** Whether an item root is one of these class mods, by its key or its number. */
export const rootDefNeedsPack4Ravor = (
  root: Pick<RootDefinition, 'key' | 'serialIndex'> | null | undefined,
) =>
  Boolean(root) &&
  (/robodealer|robo_dealer|corpohacker/i.test(root!.key) || [402, 404].includes(Number(root!.serialIndex)));

/** Whether the add-on is in a record. Its files may have any name, so the class mods with their parts tell. */
export const hasPack4 = (record: GameDataRecord | null) =>
  Boolean(record?.rootDefinitions.some((root) => root.depEntries.length && rootDefNeedsPack4Ravor(root)));
