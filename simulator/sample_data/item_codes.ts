import { encodeSerial } from '../services/serial_format';
import { CLASS_IDS, describeItem, ITEM_IDS, type ItemDescription } from './item_description';
import { sampleParts } from './item_parts';
import type { Random } from './random';

export interface SampleItem extends ItemDescription {
  line: string;
  serial: string;
}

/** Rarities from 1 (common) to 6, as often as players share such items. */
const GRADES = [1, 2, 3, 4, 4, 5, 5, 6];

/** An item of any kind, and with these parts besides its own; its serial can be read by the simulator's services. */
export function sampleItem(random: Random, further = ''): SampleItem {
  // Class mods come thrice as often, for there are few of them among the many kinds.
  const id = random.pick([...ITEM_IDS, ...CLASS_IDS, ...CLASS_IDS]);
  return sampleItemOf(random, id, random.pick([1, 12, 30, 50, 50, 60, 70]), further);
}

/** A part of a weapon that the sample game does not make: no item can have it. */
const FOREIGN_PART = '{3:20}';

/** What a player who knows no rules makes of an item. */
export function modded({ line }: SampleItem): SampleItem {
  const changed = line.replace(/\|$/, ` ${FOREIGN_PART}|`);
  return { ...describeItem(changed)!, line: changed, serial: encodeSerial(changed) };
}

/** The same of a given type and level. */
export function sampleItemOf(random: Random, id: number, level: number, further = ''): SampleItem {
  const seed = random.whole(1, 9999);
  const parts = sampleParts(random, id, GRADES[seed % GRADES.length]!).map((part) => `{${part}}`);
  const line = `${id}, 0, 1, ${level}| 2, ${seed}|| ${[...parts, further].join(' ').trim()}|`;
  return { ...describeItem(line)!, line, serial: encodeSerial(line) };
}
