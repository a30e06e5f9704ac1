/** What the mass edit tools say. Backpack and bank share their rules and differ in almost every word. */
import { ITEM_MAX_LEVEL } from '../../../serial/level';
import { isRefusal, type ServiceReply } from '../../../serial/service';

export type PartTool = 'remove' | 'add' | 'rainbow';

/** What a part tool is at. */
export interface Progress {
  /** The slots, those without an item too. */
  slots: number;
  items: number;
  /** The kinds of part that it looks for. */
  kinds: number;
  changed: number;
}

export interface PartToolWords {
  busy: string;
  /** What the save is said to be busy with. */
  process: string;
  /** Before the items are decoded, and before the changed ones are encoded. */
  decoding?(progress: Progress): string;
  encoding?(progress: Progress): string;
  nothing(code: string): string;
  success(code: string, progress: Progress): string;
  failure(error: string): string;
  /** Why no serials came back: after a reply that was of no use, or after none and the second address's reply. */
  encodingError(first: ServiceReply, second?: ServiceReply): string;
}

export interface Wording extends Record<PartTool, PartToolWords> {
  unreadable: string;
  noSection: string;
  noSlots: string;
  noSerials: string;
  nothingToUpdate: string;
  invalidLevel: string;
  busyFlags: string;
  enterPart: Record<'remove' | 'add', string>;
  invalidPart: string;
  partWithoutValue: string;
  levelSet(level: number, count: number): string;
  flagsSet(label: string, count: number): string;
}

export const BUSY_LEVELS = '❌ Cannot change levels while another process is running. Please wait.';

function backpackEncodingError(first: ServiceReply, second?: ServiceReply): string {
  const last = second ?? first;
  if (last.ok) return `${second ? 'Fallback API' : 'API'} returned invalid format or wrong length`;
  if (!isRefusal(last.status)) return `Both APIs failed. Last error: ${last.message}`;
  return second
    ? `Fallback API responded with ${last.status}`
    : `API responded with ${last.status}: ${last.text}`;
}

const BACKPACK_PARTS = {
  busy: '❌ Cannot remove parts while another process is running. Please wait.',
  decoding: ({ slots }) => `⏳ Processing ${slots} items... Deserializing...`,
  encoding: ({ changed }) => `⏳ Reserializing ${changed} modified items...`,
  encodingError: (...replies) => `Failed to reserialize items: ${backpackEncodingError(...replies)}`,
} satisfies Partial<PartToolWords>;

export const BACKPACK_WORDING: Wording = {
  unreadable:
    '❌ This feature requires YAML parsing. Make sure that a save is loaded and that its YAML has no errors.',
  noSection: '❌ No backpack items found in YAML.',
  noSlots: '⚠️ No items found in backpack.',
  noSerials: '⚠️ No serials found in backpack items.',
  nothingToUpdate: '⚠️ No items found to update.',
  invalidLevel: `❌ Please enter a valid level between 1 and ${ITEM_MAX_LEVEL}.`,
  busyFlags: '❌ Cannot change state flags while another process is running. Please wait.',
  enterPart: {
    remove: '❌ Please enter a part to remove (e.g., {2} or {247:76}).',
    add: '❌ Please enter a part to add (e.g., {2} or {247:76}).',
  },
  invalidPart: '❌ Invalid part format. Use {number} or {number:number} (e.g., {2} or {247:76}).',
  partWithoutValue: '❌ Cannot add parts without a value. Use {number:value} format (e.g., {247:76}).',
  levelSet: (level, count) =>
    `✅ Changed level to ${level} for ${count} ${count === 1 ? 'item' : 'items'} (backpack and equipped).`,
  flagsSet: (label, count) =>
    `✅ Changed state flags to "${label}" for ${count} ${count === 1 ? 'item' : 'items'} (backpack and equipped).`,
  remove: {
    ...BACKPACK_PARTS,
    process: 'Removing parts from items',
    nothing: (code) => `⚠️ Part ${code} not found in any items.`,
    success: (code, { changed, slots }) =>
      `✅ Removed ${code} from ${changed} ${changed === 1 ? 'item' : 'items'} (out of ${slots} total).`,
    failure: (error) => `❌ Error removing parts: ${error}`,
  },
  add: {
    ...BACKPACK_PARTS,
    busy: '❌ Cannot add parts while another process is running. Please wait.',
    process: 'Adding parts to items',
    nothing: (code) => `⚠️ Part ${code} already exists in all items or no items were modified.`,
    success: (code, { changed, slots }) =>
      `✅ Added ${code} to ${changed} ${changed === 1 ? 'item' : 'items'} (out of ${slots} total).`,
    failure: (error) => `❌ Error adding parts: ${error}`,
  },
  rainbow: {
    ...BACKPACK_PARTS,
    process: 'Removing Rainbow Vomit parts',
    decoding: ({ kinds, items }) => `⏳ Removing ${kinds} Rainbow Vomit part types from ${items} items...`,
    nothing: () => '⚠️ No Rainbow Vomit parts found in any items.',
    success: (_, { changed, slots }) =>
      `✅ Removed Rainbow Vomit parts from ${changed} ${changed === 1 ? 'item' : 'items'} (out of ${slots} total).`,
    failure: (error) => `❌ Error removing Rainbow Vomit parts: ${error}`,
  },
};

const bankEncodingError =
  (invalid: string): PartToolWords['encodingError'] =>
  (first, second) => {
    if (first.ok) return invalid;
    if (!second) return first.text || 'Serialization count mismatch';
    return second.ok || isRefusal(second.status) ? first.message : second.message;
  };

const BANK_PARTS = {
  failure: (error: string) => `❌ ${error}`,
  encodingError: bankEncodingError('API returned invalid format'),
};

export const BANK_WORDING: Wording = {
  unreadable: '❌ Could not parse profile YAML.',
  noSection: '⚠️ No bank items.',
  noSlots: '⚠️ No bank items.',
  noSerials: '⚠️ No serials in bank.',
  nothingToUpdate: '⚠️ No bank items to update.',
  invalidLevel: `❌ Enter a valid level between 1 and ${ITEM_MAX_LEVEL}.`,
  busyFlags: '❌ Cannot change flags while another process is running.',
  enterPart: {
    remove: '❌ Enter a part to remove (e.g. {2} or {247:76}).',
    add: '❌ Enter a part (e.g. {247:76}).',
  },
  invalidPart: '❌ Invalid part format.',
  partWithoutValue: '❌ Use {type:value} to add a part.',
  levelSet: (level, count) => `✅ Set level ${level} on ${count} bank item(s).`,
  flagsSet: (label, count) => `✅ Updated state flags (${label}) on ${count} bank item(s).`,
  remove: {
    ...BANK_PARTS,
    busy: '❌ Cannot remove parts while another process is running.',
    process: 'Profile bank: remove parts',
    decoding: ({ slots }) => `⏳ Processing ${slots} bank slot(s)...`,
    encoding: ({ changed }) => `⏳ Reserializing ${changed} item(s)...`,
    nothing: (code) => `⚠️ Part ${code} not found in bank items.`,
    success: (code, { changed }) => `✅ Removed ${code} from ${changed} bank item(s).`,
  },
  add: {
    ...BANK_PARTS,
    busy: '❌ Cannot add parts while another process is running.',
    process: 'Profile bank: add parts',
    nothing: (code) => `⚠️ Part ${code} already present or no items modified.`,
    success: (code, { changed }) => `✅ Added ${code} to ${changed} bank item(s).`,
  },
  rainbow: {
    ...BANK_PARTS,
    busy: '❌ Another process is running.',
    process: 'Profile bank: Rainbow Vomit',
    decoding: ({ items }) => `⏳ Deserializing ${items} item(s)...`,
    nothing: () => '⚠️ No Rainbow Vomit parts found in bank.',
    success: (_, { changed }) => `✅ Removed Rainbow Vomit from ${changed} bank item(s).`,
    encodingError: bankEncodingError('Invalid API response'),
  },
};
