/** Every preset by its name: its edit, joined with what that needs from the page. */
import { showMessage } from '../../../../shared/dom/dialogs';
import { errorText } from '../../../../shared/text';
import { gameManifests } from '../../gamedata/game_data';
import { parseYaml } from '../../yaml/yaml_document';
import {
  completeAllMissions,
  completeAllStoryMissions,
  resetAllMissions,
  resetAllMissionsSkipPrologue,
} from '../missions/bulk';
import { changeSaveWithTemplates } from '../missions/complete_missions';
import { resetEverything, unlockMaxEverything } from './composites';
import { refused } from './outcomes';
import { completeAllAchievements } from './progress/achievements';
import { CHALLENGE_CATEGORIES, completeAllChallenges, resetChallenges } from './progress/challenges';
import {
  completeAllCollectibles,
  resetCollectibles,
  resetVaultPowers,
  unlockVaultPowers,
} from './progress/collectibles';
import COLLECTIBLES from './progress/collectibles.yaml?raw';
import { resetSDU, setMaxSDU, updateSDUPoints } from './progress/storage';
import * as unlocks from './progress/unlocks';
import { changeSave, changeSaveWith, type SaveEdit } from './save_document';
import { maxAmmo, maxCurrency } from './values/amounts';
import { setCharacterToMaxLevel } from './values/character';
import {
  askForAmmo,
  askForCurrency,
  askForLevel,
  showChangeClassPopup,
  showPrologueChoiceModal,
} from './values/questions';
import * as worldMap from './world/world_map';

/** Answers whether all of it was written, and nothing when the user cancelled. */
type Handler = () => boolean | Promise<boolean | undefined>;

/**
 * The names stay as they are and only the values are exchanged. `Object.fromEntries` forgets the
 * exact names, so the cast restores them; without it, `HANDLERS` would lose its checked keys.
 */
function mapValues<Name extends string, T, U>(record: Readonly<Record<Name, T>>, change: (value: T) => U) {
  const entries = Object.entries<T>(record).map(([name, value]) => [name, change(value)]);
  return Object.fromEntries(entries) as Record<Name, U>;
}

/** A run of several presets that fails must not be overlooked, so it also opens a message box. */
const alerting =
  (title: string, edit: SaveEdit): SaveEdit =>
  (save) => {
    // The edit may have changed part of the parsed document before it throws. Answering a refusal,
    // instead of throwing on, gives the caller an ordinary outcome with a status message.
    try {
      return edit(save);
    } catch (error) {
      showMessage(`Failed to apply ${title}: ${error}`);
      return refused(`❌ Failed to apply ${title}: ${errorText(error)}`);
    }
  };

/**
 * These edits need neither a question nor mission templates, only the document. Both namespace
 * spreads turn each export of their module into a preset, so whatever is exported there must be a
 * `SaveEdit` or the `satisfies` check fails. A later entry replaces an earlier one of the same
 * name.
 */
const EDITS = {
  setCharacterToMaxLevel,
  maxAmmo,
  maxCurrency,
  ...unlocks,
  setMaxSDU,
  resetSDU,
  updateSDUPoints,
  unlockVaultPowers,
  resetVaultPowers,
  completeAllCollectibles: (save) => completeAllCollectibles(parseYaml(COLLECTIBLES))(save),
  resetCollectibles,
  ...mapValues(
    CHALLENGE_CATEGORIES,
    (complete): SaveEdit =>
      (save) => {
        // The manifests are fetched inside the edit, when the preset runs. Read while this table
        // is built, they would stay at whatever was loaded at that time. The category functions
        // report nothing themselves, so success is answered for them, without a message.
        complete(save, gameManifests());
        return { ok: true };
      },
  ),
  completeAllChallenges: (save) => completeAllChallenges(gameManifests())(save),
  resetChallenges,
  resetAllMissions,
  resetAllMissionsSkipPrologue,
  ...worldMap,
} satisfies Record<string, SaveEdit>;

/**
 * Plain edits are wrapped in `changeSave` in one go. The entries after them need something more
 * first: mission templates, an answer from the user, or an alert on failure.
 */
export const HANDLERS = {
  ...mapValues(EDITS, (edit) => () => changeSave(edit)),
  completeAllStoryMissions: () => changeSaveWithTemplates(completeAllStoryMissions),
  completeAllMissions: () => changeSaveWithTemplates(completeAllMissions),
  completeAllAchievements: () =>
    changeSaveWithTemplates((sources) => completeAllAchievements(gameManifests(), sources)),
  // The callback needs the sources, so the manifests are read only after the templates have been
  // dealt with.
  unlockMaxEverything: () =>
    changeSaveWithTemplates((sources) =>
      alerting('Unlock / Max Everything', unlockMaxEverything(gameManifests(), sources)),
    ),
  // The answer from the modal chooses between `resetAllMissionsSkipPrologue` and
  // `resetAllMissions` inside the composite.
  resetEverything: () =>
    changeSaveWith(showPrologueChoiceModal, (skipsPrologue) =>
      alerting('Reset Everything', resetEverything(skipsPrologue)),
    ),
  showChangeClassPopup,
  setCharacterLevelPrompt: () => askForLevel('Character'),
  setSpecializationLevelPrompt: () => askForLevel('Specialization'),
  setCashPrompt: () => askForCurrency('cash'),
  setEridiumPrompt: () => askForCurrency('eridium'),
  // The argument is the key under `state.ammo` in the save, hence the single lowercase word.
  setAssaultRifleAmmoPrompt: () => askForAmmo('assaultrifle'),
  setPistolAmmoPrompt: () => askForAmmo('pistol'),
  setShotgunAmmoPrompt: () => askForAmmo('shotgun'),
  setSMGAmmoPrompt: () => askForAmmo('smg'),
  setSniperAmmoPrompt: () => askForAmmo('sniper'),
} satisfies Record<string, Handler>;
