/** The one way by which the Modded builder's cards change an item: they are drawn from its lines, never read. */
import { gameData } from '../../gamedata/game_data';
import { indexOf } from '../../gamedata/index';
import { ensurePack4RavorLoaded } from '../../gamedata/load/pack4';
import { rootDefNeedsPack4Ravor } from '../../gamedata/load/pack4_roots';
import { moddedBuilder, picksChanged, setPartLines } from '../instances';
import { addParts, COMPOSITION, edited, type LineEdit, type Lines } from './line_edits';
import { makeMiCrossPartRef } from './part_refs';

/** The part lines of a root. */
export const linesOf = (rootKey: string): Lines => moddedBuilder.miPartLines.get(rootKey) ?? [];

/** Changes the lines of a root; cards and outputs follow. */
export function editLines(rootKey: string, edit: LineEdit): void {
  const data = gameData();
  const root = data && indexOf(data).root(rootKey);
  if (!root) return;
  if (rootDefNeedsPack4Ravor(root)) void ensurePack4RavorLoaded();
  setPartLines(root.key, edited(data, root, linesOf(root.key), edit));
  picksChanged(moddedBuilder, root.key);
}

/** Makes one of a root's compositions the only one of its item. */
export function miApplyModdedInvCompSelection(rootKey: string, compKey: string): void {
  editLines(rootKey, addParts(COMPOSITION, [makeMiCrossPartRef(rootKey, compKey)], 1));
}
