/** Presets that run several others, on one document and with one write. */
import { completeAllMissions, resetAllMissions, resetAllMissionsSkipPrologue } from '../missions/bulk';
import type { MissionSources } from '../missions/merges';
import { done } from './outcomes';
import { completeAllAchievements } from './progress/achievements';
import { type ChallengeData, completeAllChallenges, resetChallenges } from './progress/challenges';
import { resetSpecializations, unlockAllSpecialization, unlockPostgame } from './progress/unlocks';
import type { SaveEdit } from './save_document';
import { maxAmmo, maxCurrency } from './values/amounts';
import { setCharacterToMaxLevel } from './values/character';

/** Runs all steps, also after one that could not work; what these say takes the place of the success. */
function inSequence(title: string, successMessage: string, steps: readonly SaveEdit[]): SaveEdit {
  return (save) => {
    const problems = steps
      .map((step) => step(save))
      .map((outcome) => (outcome.ok ? outcome.warning : outcome.message));
    const said = [...new Set(problems.filter(Boolean))];
    return {
      ...done(`Applying preset: ${title}...`, successMessage, 'experience:'),
      warning: said.length ? [`⚠️ ${title} was applied only in part.`, ...said].join('\n') : undefined,
    };
  };
}

/** Resets challenges, missions and specializations. */
export const resetEverything = (skipsPrologue: boolean) =>
  inSequence('Reset Everything', '✅ Reset Everything applied!', [
    resetChallenges,
    skipsPrologue ? resetAllMissionsSkipPrologue : resetAllMissions,
    resetSpecializations,
  ]);

/** Unlocks all there is and raises every amount. */
export const unlockMaxEverything = (data: ChallengeData | null, sources: MissionSources) =>
  inSequence(
    'Unlock / Max Everything',
    '✅ Unlock / Max Everything applied. Existing XP points preserved; edit XP separately if needed.',
    [
      maxAmmo,
      maxCurrency,
      completeAllAchievements(data, sources),
      completeAllMissions(sources),
      unlockPostgame,
      unlockAllSpecialization,
      completeAllChallenges(data),
      setCharacterToMaxLevel,
    ],
  );
