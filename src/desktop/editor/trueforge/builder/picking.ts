import { showMessage } from '../../../../shared/dom/dialogs';
import { maybeById } from '../../../../shared/dom/elements';
import { gameData } from '../../gamedata/game_data';
import { indexOf } from '../../gamedata/index';
import { ensurePack4RavorLoaded } from '../../gamedata/load/pack4';
import { rootDefNeedsPack4Ravor } from '../../gamedata/load/pack4_roots';
import { pinnedSignature, randomSeed } from '../../shell/seed/loot_signature';
import { picksChanged, type TrueforgeInstance } from '../instances';
import { turnToItem } from '../output/final_output';
import { endItems, writeItemFields } from '../output/item_fields';
import { resolvePartTableNameForRoot } from '../rules/part_lookup';
import { isCompositionKey, refusalOfPick, toggled } from './pick_rules';

/** Picks a part or takes it back. Where the rules refuse that, the user is told why and the answer is false. */
export function togglePartSelection(
  instance: TrueforgeInstance,
  rootKey: string,
  partKey: string,
  tableName?: string,
): boolean {
  const data = gameData();
  const root = data && indexOf(data).root(rootKey);
  if (!root) return false;
  if (rootDefNeedsPack4Ravor(root)) void ensurePack4RavorLoaded();
  const picked = instance.selectedParts.get(root.key) ?? new Set<string>();
  const slot = tableName ?? resolvePartTableNameForRoot(data, root, partKey);
  const refusal = slot && refusalOfPick({ data, root, picked, partKey, slot });
  if (refusal) {
    showMessage(refusal);
    return false;
  }
  const keys = toggled(picked, partKey);
  if (keys.size) instance.selectedParts.set(root.key, keys);
  else instance.selectedParts.delete(root.key);
  if (!instance.selectedParts.size) endItems(instance);
  turnToItem(instance, root.key);
  if (isCompositionKey(partKey) && keys.has(partKey)) rollSeed(instance);
  picksChanged(instance, root.key);
  return true;
}

/** Gives a new item a seed of its own, unless the user has pinned one. */
function rollSeed(instance: TrueforgeInstance): void {
  if (pinnedSignature()) return;
  const seed = String(randomSeed());
  const { item, nextFields } = instance;
  // It is this item's alone: the others keep theirs, which the user may have typed.
  item.fields = { ...(item.fields ?? nextFields), seed };
  writeItemFields(instance, { seed });
  const signature = maybeById<HTMLInputElement>('floating-tab-loot-signature');
  if (signature) signature.value = seed;
}
