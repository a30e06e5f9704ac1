/** A part as the Modded builder shows and finds it. */
import { indexOf } from '../../../gamedata/index';
import { normalizeDepTableName } from '../../../gamedata/lookup/slot_name';
import type { DepEntry, GameDataRecord, RootDefinition } from '../../../gamedata/record';
import { remembered } from '../../../gamedata/remembered';
import { miSplitSearchTerms } from '../../cards/part_search';
import { passiveInfo } from '../../cards/passives';
import { getModdedInvCompBrowseDisplayName } from '../../names/composition_names';
import { getPartDebugDisplayDescription } from '../../names/debug_names';
import { getDisplayNameForPart, getDisplayNameForPartOrFallback } from '../../names/part_names';
import { MANUFACTURER_CODES, MANUFACTURERS } from '../../roots/classify';
import { PASSIVES, parsePassivePointsTierKey } from '../../rules/passive_tiers';
import { formatDeserializedPartToken, resolvePartEntryForSerialOutput } from '../../text/part_tokens';
import { COMPOSITION } from '../line_edits';
import { makeMiCrossPartRef, makeMiMissingPartRef } from '../part_refs';
import { miInvCompDepRaritySearchText, type Rarity, rarityOf } from './rarity';

export interface Candidate {
  readonly entry: DepEntry;
  readonly slot: string;
  /** The name that the game gives the part, else its key. */
  readonly name: string;
  /** What it does, in a few words. */
  readonly note: string;
  readonly rarity: Rarity | null;
  /** A passive's icon and the text of its skill. */
  readonly iconUrl?: string | undefined;
  readonly description?: string | undefined;
  /** All by which it is found but its token, which depends on the item. In lower case. */
  readonly searchText: string;
}

/** The codes and other names of the makers, each with the maker's name: a part is found by either. */
const MAKER_ALIASES = [...new Map([...MANUFACTURER_CODES, ...MANUFACTURERS])].map(
  ([alias, name]) => [alias, name.toLowerCase()] as const,
);

const miGetManufacturerAliasSearchText = (text: string) =>
  MAKER_ALIASES.filter(([alias, name]) => text.includes(alias) || text.includes(name))
    .flat()
    .join(' ');

const known = new WeakMap<GameDataRecord, Map<DepEntry, Candidate>>();

/** The same object for one part as long as the game data stay. */
export function candidateOf(data: GameDataRecord, entry: DepEntry): Candidate {
  const candidates = remembered(known, data, () => new Map<DepEntry, Candidate>());
  return remembered(candidates, entry, () => describe(data, entry));
}

function describe(data: GameDataRecord, entry: DepEntry): Candidate {
  const slot = normalizeDepTableName(entry.depTableName);
  const isComposition = slot === COMPOSITION;
  const owner = indexOf(data).root(entry.rootKey) ?? null;
  const passive = slot === PASSIVES && owner ? passiveInfo(data, owner, entry) : null;
  const nameOfPart = passive ? getDisplayNameForPartOrFallback : getDisplayNameForPart;
  const name =
    (isComposition
      ? getModdedInvCompBrowseDisplayName(data, owner, entry)
      : passive?.skill?.name || nameOfPart(entry, data.invNamePartDisplayNames)) || entry.key;
  const note = getPartDebugDisplayDescription(entry);
  const description = passive?.skill?.description?.trim();
  const words = `${name} ${entry.key} ${entry.rootKey} ${entry.depTableName} ${slot} ${note}`.toLowerCase();
  const more = isComposition ? miInvCompDepRaritySearchText(entry) : (description?.toLowerCase() ?? '');
  return {
    entry,
    slot,
    name,
    note,
    rarity: isComposition ? rarityOf(entry, name) : null,
    iconUrl: passive?.iconUrl,
    description,
    searchText: [words, miGetManufacturerAliasSearchText(words), more].join(' '),
  };
}

/** The order of all lists of parts. */
export const byName = (a: Candidate, b: Candidate) => a.name.localeCompare(b.name);

/** Parts to choose from, by name. The first tier of a passive stands for all: its quantity counts up the tiers. */
export function browsable(data: GameDataRecord, entries: readonly DepEntry[]): Candidate[] {
  const chains = new Set<string>();
  function isListed({ slot, entry }: Candidate): boolean {
    const step = slot === PASSIVES && parsePassivePointsTierKey(entry.key);
    if (!step) return entry.key !== '' && slot !== 'unknown';
    const chain = `${entry.rootKey} ${step.chainBase.toLowerCase()}`;
    if (step.tier !== 1 || chains.has(chain)) return false;
    chains.add(chain);
    return true;
  }
  return entries
    .map((entry) => candidateOf(data, entry))
    .filter(isListed)
    .sort(byName);
}

/** A term that could be a piece of a token such as {12:3}. */
const OF_TOKEN = /^[\d{}:]+$|"/;

/** The candidates that hold every word of a search, in their text or in the token that they take on a root. */
export function matching(
  data: GameDataRecord,
  root: RootDefinition,
  candidates: readonly Candidate[],
  query: string,
): readonly Candidate[] {
  return miSplitSearchTerms(query).reduce((left, term) => {
    const mayBeToken = OF_TOKEN.test(term);
    return left.filter(
      ({ searchText, entry }) =>
        searchText.includes(term) ||
        (mayBeToken && formatDeserializedPartToken(data, root, entry).toLowerCase().includes(term)),
    );
  }, candidates);
}

/** The key by which a line names a part. The second of two with one key, and one that the data lack, go by their token. */
export function makeMiSlotItemRef(data: GameDataRecord, root: RootDefinition, entry: DepEntry): string {
  const reference = makeMiCrossPartRef(entry.rootKey, entry.key);
  const token = formatDeserializedPartToken(data, root, entry);
  const named = resolvePartEntryForSerialOutput(data, root, reference);
  return named && formatDeserializedPartToken(data, root, named) === token
    ? reference
    : makeMiMissingPartRef(token);
}
