import { maybeById } from '../../../shared/dom/elements';
import { BUILDERS } from '../gamedata/builders';

/** One of the page's two item builders and what is picked in it. */
export interface TrueforgeInstance {
  readonly tabId: string;
  /** What the ids of its elements begin with. */
  readonly idPrefix: string;
  /** Whether it takes parts that the rules refuse; only the Modded builder does. */
  readonly relaxedPicker: boolean;
  /** Root key → the keys picked on that root, in the order of picking. */
  readonly selectedParts: Map<string, Set<string>>;
}

/** The builder for items of the game, and the Modded builder. */
export const trueforgeInstances: readonly TrueforgeInstance[] = BUILDERS.map(({ tab, prefix }) => ({
  tabId: tab,
  idPrefix: prefix,
  relaxedPicker: tab === 'item-editor-tab',
  selectedParts: new Map(),
}));

/** The element of this id in one builder. */
export const tfEl = <T extends HTMLElement>({ idPrefix }: TrueforgeInstance, id: string): T | null =>
  maybeById<T>(idPrefix + id);

/** The item code that the visible builder shows; that of the other one while it has none. Empty without any. */
export function getActiveTrueforgeBase85(): string {
  const isActive = ({ tabId }: TrueforgeInstance) => maybeById(tabId)?.classList.contains('active') ?? false;
  const outputs = [...trueforgeInstances]
    .reverse()
    .sort((a, b) => Number(isActive(b)) - Number(isActive(a)))
    .map((instance) => tfEl<HTMLTextAreaElement>(instance, 'finalOutputBase85')?.value.trim() ?? '');
  return (
    outputs.find((output) => output && output !== 'Serializing...' && !output.startsWith('Error:')) ?? ''
  );
}
