/** Every preset by its name: its edit, joined with what that needs from the page. */
import { gameManifests } from '../../gamedata/game_data';
import { parseYaml } from '../../yaml/yaml_document';
import { CHALLENGE_CATEGORIES, completeAllChallenges, resetChallenges } from './progress/challenges';
import { completeAllCollectibles, resetCollectibles, resetVaultPowers, unlockVaultPowers } from './progress/collectibles';
import COLLECTIBLES from './progress/collectibles.yaml?raw';
import { resetSDU, setMaxSDU, updateSDUPoints } from './progress/storage';
import * as unlocks from './progress/unlocks';
import { changeSave, type SaveEdit } from './save_document';
import { maxAmmo, maxCurrency } from './values/amounts';
import { setCharacterToMaxLevel } from './values/character';
import { askForAmmo, askForCurrency, askForLevel, showChangeClassPopup } from './values/questions';
import * as worldMap from './world/world_map';

/** Answers whether the save was written, and nothing when the user cancelled. */
type Handler = () => boolean | Promise<boolean | undefined>;

const mapValues = <T, U>(record: Readonly<Record<string, T>>, change: (value: T) => U): Record<string, U> =>
  Object.fromEntries(Object.entries(record).map(([name, value]) => [name, change(value)]));

const EDITS: Readonly<Record<string, SaveEdit>> = {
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
  ...mapValues(CHALLENGE_CATEGORIES, (complete): SaveEdit => (save) => {
    complete(save, gameManifests());
    return { ok: true };
  }),
  completeAllChallenges: (save) => completeAllChallenges(gameManifests())(save),
  resetChallenges,
  ...worldMap,
};

export const HANDLERS: Readonly<Record<string, Handler>> = {
  ...mapValues(EDITS, (edit) => () => changeSave(edit)),
  showChangeClassPopup,
  setCharacterLevelPrompt: () => askForLevel('Character'),
  setSpecializationLevelPrompt: () => askForLevel('Specialization'),
  setCashPrompt: () => askForCurrency('cash'),
  setEridiumPrompt: () => askForCurrency('eridium'),
  setAssaultRifleAmmoPrompt: () => askForAmmo('assaultrifle'),
  setPistolAmmoPrompt: () => askForAmmo('pistol'),
  setShotgunAmmoPrompt: () => askForAmmo('shotgun'),
  setSMGAmmoPrompt: () => askForAmmo('smg'),
  setSniperAmmoPrompt: () => askForAmmo('sniper'),
};
