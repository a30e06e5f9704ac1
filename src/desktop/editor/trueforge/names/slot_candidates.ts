import type { DepEntry, GameDataRecord } from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';
import { normalizeNumericPartSerial } from '../../serial/item_line';
import { getPartDebugDisplayDescription } from './debug_names';
import { getDisplayNameForPartOrFallback } from './part_names';

/** A part that could fill a slot, as a list to choose from shows it. */
export interface SlotCandidate {
  readonly partKey: string;
  readonly label: string;
  readonly entry: DepEntry;
}

const known = new WeakMap<GameDataRecord, WeakMap<DepEntry, SlotCandidate>>();

/** The parts to choose from for a slot, without those whose keys, in lower case, are taken. */
export function filterPickerCandidates(
  data: GameDataRecord,
  entries: readonly DepEntry[],
  taken: ReadonlySet<string>,
): SlotCandidate[] {
  const candidates = remembered(known, data, () => new WeakMap<DepEntry, SlotCandidate>());
  return entries
    .filter(({ key }) => key && !taken.has(key.toLowerCase()))
    .map((entry) =>
      remembered(candidates, entry, () => ({
        entry,
        partKey: entry.key,
        label: buildMissingSlotCandidateLabel(data, entry),
      })),
    );
}

/** A part's key, number, name and note: `part_barrel_02 {7} (Hot Shot) (Damage mod)`. */
function buildMissingSlotCandidateLabel(data: GameDataRecord, entry: DepEntry): string {
  const number = getDepSerialIndexForPicker(entry);
  const name = getDisplayNameForPartOrFallback(entry, data.invNamePartDisplayNames)?.trim() ?? '';
  const note = getPartDebugDisplayDescription(entry);
  return [
    entry.key,
    number !== null && `{${number}}`,
    name && `(${name})`,
    note && note.toLowerCase() !== name.toLowerCase() && `(${note})`,
  ]
    .filter(Boolean)
    .join(' ');
}

/** The number that the game data give a part. */
function getDepSerialIndexForPicker({ serialIndex, serialindex }: DepEntry): number | null {
  const raw = typeof serialindex === 'object' ? serialindex?.index : serialindex;
  return normalizeNumericPartSerial(serialIndex ?? raw);
}
