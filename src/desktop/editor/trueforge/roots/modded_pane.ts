import { switchTab } from '../../shell/tabs';
import { isShown, moddedBuilder } from '../instances';

/** Brings an element of the Modded builder into view, from whichever tab. A tall one shows its top. */
export function miScrollModdedPushTargetIntoView(element: HTMLElement): void {
  if (!isShown(moddedBuilder)) switchTab(moddedBuilder.tabId);
  element.scrollIntoView({ block: element.offsetHeight > innerHeight ? 'start' : 'center' });
}
