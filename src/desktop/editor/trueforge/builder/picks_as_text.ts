import { confirmAction } from '../../../../shared/dom/dialogs';
import { byId } from '../../../../shared/dom/elements';
import { nextTurn } from '../../../../shared/time';
import { gameData } from '../../gamedata/game_data';
import { ensurePack4RavorLoaded, textMightReferencePack4ClassMod } from '../../gamedata/load/pack4';
import { picksOfText } from '../handoff/picks_of_line';
import { picksChanged, strictBuilder, tfGeneratedHumanEl } from '../instances';
import { onOutputChanged } from '../output/final_output';

/** Binds the box in which the lines of the builder for items of the game can be edited; leaving it makes them the picks. */
export function wirePicksAsText(): void {
  const box = byId<HTMLTextAreaElement>('currentBuildHumanSerial');
  const showBuild = () => {
    if (document.activeElement !== box) box.value = tfGeneratedHumanEl(strictBuilder).value;
  };
  onOutputChanged(showBuild);
  box.addEventListener('change', () => void applyText(box));
  box.addEventListener('blur', showBuild);
}

async function applyText(box: HTMLTextAreaElement): Promise<void> {
  const text = box.value;
  if (textMightReferencePack4ClassMod(text)) await ensurePack4RavorLoaded();
  const data = gameData();
  if (!data) return;
  const { picks, unknown } = picksOfText(data, text);
  if (unknown.length) {
    const message = `This builder takes only parts of the game data, and these are not among them: ${unknown.join(' ')}`;
    if (!(await confirmAction({ message, action: 'Leave them out', otherwise: 'Edit the text' }))) {
      // The closing dialog hands the focus back to where it was.
      await nextTurn();
      box.focus();
      box.value = text;
      return;
    }
  }
  if (!picks.size) return;
  strictBuilder.selectedParts.clear();
  for (const [rootKey, keys] of picks) strictBuilder.selectedParts.set(rootKey, keys);
  picksChanged(strictBuilder);
}
