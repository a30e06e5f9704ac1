import type { GameStatus, LevelCap } from '../../bridges/game_contract';
import { capOfTrack } from '../../bridges/level_caps';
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
const experienceLevelCap = () => shellState.gameParameters[capOfTrack(getValue('xpTrack'))];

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
