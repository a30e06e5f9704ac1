/** Presets that run several others, on one document and with one write. */
import { done } from './outcomes';
import { type ChallengeData, completeAllChallenges, resetChallenges } from './progress/challenges';
import { resetSpecializations, unlockAllSpecialization, unlockPostgame } from './progress/unlocks';
import type { SaveEdit } from './save_document';
import { maxAmmo, maxCurrency } from './values/amounts';
import { setCharacterToMaxLevel } from './values/character';

/** Runs all steps, also after one that could not work; what these say takes the place of the success. */
function inSequence(title: string, successMessage: string, steps: readonly SaveEdit[]): SaveEdit {
  return (save) => {
    const problems = steps.map((step) => step(save)).map((outcome) => (outcome.ok ? outcome.warning : outcome.message));
    const said = [...new Set(problems.filter(Boolean))];
    return {
      ...done(`Applying preset: ${title}...`, successMessage, 'experience:'),
      warning: said.length ? [`⚠️ ${title} was applied only in part.`, ...said].join('\n') : undefined,
    };
  };
}

/** Resets challenges, missions and specializations. */
export const resetEverything = (resetMissions: SaveEdit) =>
  inSequence('Reset Everything', '✅ Reset Everything applied!', [resetChallenges, resetMissions, resetSpecializations]);

/** Unlocks all there is and raises every amount. The two steps that need the mission templates are passed in. */
export const unlockMaxEverything = (data: ChallengeData | null, achievements: SaveEdit, missions: SaveEdit) =>
  inSequence(
    'Unlock / Max Everything',
    '✅ Unlock / Max Everything applied. Existing XP points preserved; edit XP separately if needed.',
    [
      maxAmmo,
      maxCurrency,
      achievements,
      missions,
      unlockPostgame,
      unlockAllSpecialization,
      completeAllChallenges(data),
      setCharacterToMaxLevel,
    ],
  );
