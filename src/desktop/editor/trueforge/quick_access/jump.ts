/** Takes the user to a unique item in a builder. */
import { all } from '../../../../shared/dom/elements';
import { focusOn } from '../../../../shared/dom/focus';
import { switchTab } from '../../shell/tabs';
import { switchVuzedTab } from '../builder/inner_tabs';
import { mayReplaceItem } from '../handoff/unkept_items';
import { moddedBuilder, strictBuilder } from '../instances';
import { linesOf, miApplyModdedInvCompSelection } from '../modded/editing';
import { applyMiSimpleBuilderFromRootKey } from '../modded/simple/simple_builder';
import { expandTrueforgeRootsForRootKey } from '../roots/browser';
import { miScrollModdedPushTargetIntoView } from '../roots/modded_pane';

const HIGHLIGHT_TIME = 2200;

/** Shows a composition on its root's card. The Modded builder also picks it; the other one changes nothing. */
export async function jumpToBuilderUniqueComp(
  entry: { rootKey?: string; compKey?: string } | null,
  { modded = false } = {},
): Promise<void> {
  const [rootKey, compKey] = [entry?.rootKey?.trim(), entry?.compKey?.trim()];
  if (!rootKey || !compKey) return;
  const replacesItem = modded && !linesOf(rootKey).length;
  if (replacesItem && !(await mayReplaceItem(moddedBuilder))) return;
  const instance = modded ? moddedBuilder : strictBuilder;
  switchTab(instance.tabId);
  switchVuzedTab(instance, 'roots');
  if (modded) {
    applyMiSimpleBuilderFromRootKey(rootKey);
    miApplyModdedInvCompSelection(rootKey, compKey);
  }
  const card = expandTrueforgeRootsForRootKey(instance, rootKey);
  if (!card) return;
  // The simple view shows no other composition while one is picked; then that one is in the way.
  const compositions = all('.dep-item[data-table-name="inv_comp"]:not([hidden])', card);
  const target = compositions.find(({ dataset }) => dataset.partKey?.trim() === compKey);
  const shown = target ?? card.querySelector<HTMLElement>('.dep-table, .mi-part-slot-card') ?? card;
  if (modded) miScrollModdedPushTargetIntoView(shown);
  else shown.scrollIntoView({ block: 'center' });
  focusOn(shown);
  flashTrueforgeJumpHighlight(shown);
}

function flashTrueforgeJumpHighlight({ classList }: HTMLElement): void {
  classList.add('tf-jump-highlight');
  setTimeout(() => classList.remove('tf-jump-highlight'), HIGHLIGHT_TIME);
}
