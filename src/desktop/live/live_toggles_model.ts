import type { GameStatus } from '../../bridges/game_contract';
import { summary } from '../shell/summary';

/** The records of the status that tell of effects which stay on until they are switched off. */
const RECORDS = ['cxp', 'instant_drops', 'instant_holds', 'third_person', 'fog_of_war'] as const;

export type LiveToggles = Pick<GameStatus, (typeof RECORDS)[number]>;

/** The effects that a status or a reply tells of. */
export function liveTogglesOf(status: Record<string, unknown> | GameStatus): LiveToggles {
  const told = RECORDS.map((key) => [key, (status as Record<string, unknown>)[key]] as const);
  return Object.fromEntries(told.filter(([, record]) => record !== null && typeof record === 'object'));
}

const onOff = (record: { enabled?: boolean }) => (record.enabled === true ? 'ON' : 'OFF');

/** The effects in one line, those that the game tells of. */
export function describeLiveToggles(toggles: LiveToggles): string {
  const { cxp, instant_drops: drops, instant_holds: holds, third_person: view, fog_of_war: fog } = toggles;
  const fallback = view?.enabled === true && view.hooks !== true;
  const line = summary(
    cxp && `Combat XP ${onOff(cxp)} x${cxp.multiplier ?? '?'}`,
    drops && `Drops ${onOff(drops)}`,
    holds && `Holds ${onOff(holds)}`,
    view && (fallback ? 'Third Person ON (Unreal fallback)' : `Third Person ${onOff(view)}`),
    fog && `Fog ${onOff(fog)} mats=${fog.materials ?? '?'}`,
  );
  return line || 'Combat XP / Instant Drops / Instant Holds / Third Person idle.';
}

/** Whether something is on after a reply about it: what the reply says, else the opposite of before. */
export function inferToggleStateFromMessage(message: string, before: boolean): boolean {
  const text = message.toLowerCase();
  if (/\b(off|disabled|inactive)\b/.test(text)) return false;
  if (/\b(on|enabled|active)\b/.test(text)) return true;
  return !before;
}
