import { byId } from '../../../shared/dom/elements';
import type { PublishedFolder } from './library_calls';

/** The folder that is previewed, and the places of the items that are ticked in it. */
export const library = {
  selected: undefined as (PublishedFolder & { own: boolean }) | undefined,
  ticked: new Set<number>(),
};

/** The previewed folder, when it is one that may be used. */
export const approvedFolder = () => (library.selected?.status === 'approved' ? library.selected : undefined);

/** The ticked items in their folder's order; null while the user's own items are shown instead. */
export function qeltCommunitySelection() {
  if (byId('communityFoldersPanel').hidden) return null;
  const { items = [], title: group = '' } = approvedFolder()?.folder ?? {};
  return items.filter((_, at) => library.ticked.has(at)).map((item) => ({ ...item, group }));
}
