import type { GameStatus, LevelCap } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { getInt, getValue } from './form';
import { shellState } from './state';

const ITEM_LEVELS = [
  'boostSerialLevel',
  'bl4DeliveryLevel',
  'bookmarkDeliveryLevel',
  'invSerialLevel',
  'itempoolLevel',
  'afkItemLevel',
];

/** Takes over the game's highest levels, where it tells them, and bounds the level fields. */
export function syncGameParameterControls(caps: GameStatus['game_parameters'] = {}): void {
  for (const key of Object.keys(shellState.gameParameters) as LevelCap[]) {
    const cap = Number(caps[key]);
    if (Number.isSafeInteger(cap) && cap > 0) shellState.gameParameters[key] = cap;
  }
  const level = byId<HTMLInputElement>('xpLevel');
  const cap = experienceLevelCap();
  level.max = String(cap);
  if (Number(level.value) > cap) level.value = String(cap);
  for (const id of ITEM_LEVELS)
    byId<HTMLInputElement>(id).max = String(shellState.gameParameters.item_level_cap);
}

/** The highest level on the chosen XP track. */
function experienceLevelCap(): number {
  const track = getValue('xpTrack');
  const caps = shellState.gameParameters;
  if (track === 'specialization') return caps.specialization_level_cap;
  return /^vaultcard_xp_\d+$/.test(track) ? caps.vault_card_level_cap : caps.player_level_cap;
}

/** The "Target Level" as it is sent. */
export function getExperienceLevel(): number {
  const cap = experienceLevelCap();
  return getInt('xpLevel', 1, cap, Math.min(70, cap));
}

/** Keeps the "Target Level" within the chosen track. */
export function wireLevelCaps(): void {
  byId('xpTrack').addEventListener('change', () => syncGameParameterControls());
  syncGameParameterControls();
}
