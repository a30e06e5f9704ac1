import { byId } from '../../../../shared/dom/elements';
import { gameData } from '../../gamedata/game_data';
import { ensurePack4RavorLoaded, textMightReferencePack4ClassMod } from '../../gamedata/load/pack4';
import { picksOfText } from '../handoff/picks_of_line';
import { dropPicks, picksChanged, strictBuilder, tfGeneratedHumanEl } from '../instances';
import { onOutputChanged } from '../output/final_output';

/** Binds the box in which the lines of the builder for items of the game can be edited; leaving it makes them the picks. */
export function wirePicksAsText(): void {
  const box = byId<HTMLTextAreaElement>('currentBuildHumanSerial');
  const showBuild = () => {
    if (document.activeElement !== box) box.value = tfGeneratedHumanEl(strictBuilder).value;
  };
  onOutputChanged(showBuild);
  box.addEventListener('change', () => void applyText(box.value));
  box.addEventListener('blur', showBuild);
}

async function applyText(text: string): Promise<void> {
  if (textMightReferencePack4ClassMod(text)) await ensurePack4RavorLoaded();
  const data = gameData();
  const picks = data && picksOfText(data, text);
  if (!picks?.size) return;
  dropPicks(strictBuilder);
  for (const [rootKey, keys] of picks) strictBuilder.selectedParts.set(rootKey, keys);
  picksChanged(strictBuilder);
}
