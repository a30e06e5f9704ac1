/** The parts of all roots. The game has tens of thousands, so they are described ahead of time and sorted once. */
import { groupBy } from '../../../../../shared/group_by';
import { breather, nextFrame } from '../../../../../shared/time';
import type { GameDataRecord } from '../../../gamedata/record';
import { remembered } from '../../../gamedata/remembered';
import { COMPOSITION } from '../line_edits';
import { miIsTurretOrTerminalGadgetRoot } from '../view_filters';
import { browsable, byName, type Candidate, candidateOf } from './candidate';
import { classicClassModParts, supplementalCandidates } from './supplemental';

interface MiGlobalPartCatalog {
  /** All but the compositions, by name. */
  readonly parts: readonly Candidate[];
  /** Slot key → its parts or compositions, by name. */
  readonly byType: ReadonlyMap<string, readonly Candidate[]>;
  /** The slot keys of `parts`, sorted. */
  readonly types: readonly string[];
}

/** Game data → the classic catalogue's parts → all candidates. Either source may be loaded anew. */
const sorted = new WeakMap<GameDataRecord, WeakMap<object, readonly Candidate[]>>();
const catalogues = {
  simple: new WeakMap<readonly Candidate[], MiGlobalPartCatalog>(),
  advanced: new WeakMap<readonly Candidate[], MiGlobalPartCatalog>(),
};

function allCandidates(data: GameDataRecord): readonly Candidate[] {
  const classicParts = classicClassModParts();
  const byClassicParts = remembered(sorted, data, () => new WeakMap());
  return remembered(byClassicParts, classicParts, () => {
    const entries = data.rootDefinitions.flatMap((root) => root.depEntries);
    const own = browsable(data, entries);
    const added = supplementalCandidates(data, classicParts);
    return added.length ? [...own, ...added].sort(byName) : own;
  });
}

/** The catalogue of a view. That of the simple view lacks the parts of turrets and terminals. */
export function getMiGlobalPartCatalog(data: GameDataRecord, isSimple: boolean): MiGlobalPartCatalog {
  const candidates = allCandidates(data);
  return remembered(catalogues[isSimple ? 'simple' : 'advanced'], candidates, () => {
    const gadgets = isSimple ? data.rootDefinitions.filter(miIsTurretOrTerminalGadgetRoot) : [];
    const hidden = new Set(gadgets.map(({ key }) => key));
    const shown = candidates.filter(({ slot, entry }) => slot === COMPOSITION || !hidden.has(entry.rootKey));
    const byType = groupBy(shown, ({ slot }) => slot);
    return {
      parts: shown.filter(({ slot }) => slot !== COMPOSITION),
      byType,
      types: [...byType.keys()].filter((slot) => slot !== COMPOSITION).sort(),
    };
  });
}

const prepared = new WeakSet<GameDataRecord>();

/** Builds the catalogue between the user's actions. Who asks for it earlier only waits for the rest. */
export async function prepareCatalogue(data: GameDataRecord, isSimple: boolean): Promise<void> {
  if (prepared.has(data)) return;
  prepared.add(data);
  await nextFrame();
  const breathe = breather();
  for (const root of data.rootDefinitions) {
    for (const entry of root.depEntries) candidateOf(data, entry);
    await breathe();
  }
  getMiGlobalPartCatalog(data, isSimple);
}
