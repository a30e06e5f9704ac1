/** Where the list of roots and the jump to a unique item reach into the Modded builder. */

import { switchTab } from '../../shell/tabs';
import { togglePartSelection } from '../builder/picking';
import { isShown, moddedBuilder } from '../instances';

/** Brings an element of the Modded builder into view, from whichever tab. A tall one shows its top. */
export function miScrollModdedPushTargetIntoView(element: HTMLElement): void {
  if (!isShown(moddedBuilder)) switchTab(moddedBuilder.tabId);
  element.scrollIntoView({ block: element.offsetHeight > innerHeight ? 'start' : 'center' });
}

/** Makes a composition the only one of its root. */
export function miApplyModdedInvCompSelection(rootKey: string, compKey: string): void {
  if (!moddedBuilder.selectedParts.get(rootKey)?.has(compKey))
    togglePartSelection(moddedBuilder, rootKey, compKey, 'inv_comp');
}
