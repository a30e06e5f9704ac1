/*
 * Holds the fixed facts about the gameplay toggles, without any state. The record's ids are the
 * ones that orders to the game carry and that its status is looked up by, and its order decides
 * the order of the rows. FARMING_GLOBAL_FEATURES repeats some of those ids: listing one there
 * drops the player choice from its order and makes its row speak of the whole lobby. Its entries
 * are plain strings, so the compiler won't notice a misspelt one.
 */
import type { FarmingFeature } from '../../../bridges/game_contract';

/** One gameplay toggle of the game's "farming lab". */
interface FeatureInfo {
  /** Picks the panel that holds its row. */
  group: 'Weapons' | 'Player' | 'Movement' | 'Vendor' | '';
  /**
   * Heads the row and also goes into the names of its buttons, as in "Enable God Mode".
   */
  label: string;
  /** Further words that find it. */
  aliases: readonly string[];
  /**
   * The row's tooltip. When empty, the scope that the game reports takes its place.
   */
  hint: string;
}

/**
 * Leaves out what a toggle doesn't have: No Recoil / Sway gets an empty list of aliases and an
 * empty hint, so readers needn't check for undefined.
 */
const feature = (group: FeatureInfo['group'], label: string, aliases: string[] = [], hint = '') => ({
  group,
  label,
  aliases,
  hint,
});

/** The gameplay toggles by their ids, in the order of their rows. */
export const FARMING_LAB_FEATURES: Readonly<Record<FarmingFeature, FeatureInfo>> = {
  infinite_ammo: feature(
    'Weapons',
    'Infinite Reserve Ammo',
    ['infinite ammo', 'inf ammo', 'unlimited ammo'],
    'Preserves reserve ammo; the magazine can still empty.',
  ),
  no_reload: feature(
    'Weapons',
    'No Reload',
    ['infinite clip', 'unlimited magazine'],
    'Keeps the magazine from emptying. Turn off to test reloads.',
  ),
  instant_reload: feature(
    'Weapons',
    'Fast Reload',
    ['instant reload'],
    'Sets supported equipped-weapon reload times to 0.05 seconds.',
  ),
  no_recoil: feature('Weapons', 'No Recoil / Sway'),
  super_accuracy: feature('Weapons', 'Super Accuracy'),
  rapid_fire: feature('Weapons', 'Rapid Fire', ['fire rate']),
  critical_hits: feature('Weapons', 'Critical Hit Boost', ['crit boost']),
  god_mode: feature(
    'Player',
    'God Mode',
    ['godmode', 'invincible', 'invulnerability'],
    "Blocks normal damage using the character's damage flag.",
  ),
  skill_cooldown: feature(
    'Player',
    'Instant Action Skill Cooldown',
    ['instant skill cooldown', 'action skill cooldown', 'long press skill', 'skill cool down'],
    'Refills action-skill cooldown and supported charge pools.',
  ),
  skill_duration: feature(
    'Player',
    'Unlimited Action Skill Duration',
    ['unlimited skill duration', 'action skill duration'],
    "Refills an active action skill's remaining duration.",
  ),
  grenade_cooldown: feature(
    'Player',
    'Fast Grenade Cooldown',
    ['instant grenade cooldown', 'grenade cool down'],
    'Sets supported grenade cooldown to 0.1 seconds.',
  ),
  glide_duration: feature('Movement', 'Unlimited Glide Duration', ['glide power', 'infinite glide']),
  vendor_refresh: feature('Vendor', 'Vendor Refresh On Close', ['shop refresh', 'vendor restock']),
  legendary_roll: feature('', 'Weighted Loot High Roll', ['loot roll', 'legendary roll']),
};

/** Toggles that act on the whole lobby, whichever players are chosen. */
export const FARMING_GLOBAL_FEATURES: readonly string[] = ['vendor_refresh', 'legendary_roll'];
