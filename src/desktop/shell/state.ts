import type { VersionInfo } from '../../bridges/desktop_contract';
import { USUAL_CAPS } from '../../bridges/level_caps';
import type { QuickMenuSnapshot } from '../../shared/game/quick_menu';

/** The page's state as far as the shell needs it. The features' slices join this very record, in `../state.ts`. */
export const shellState = {
  activity: [] as string[],
  versionInfo: undefined as VersionInfo | undefined,
  gameParameters: { ...USUAL_CAPS },
  /** Written by the status loop: items are on their way. */
  serialDeliveryWatch: false,
  /** Written by the quick menu, which knows what the game calls its actions. */
  quickMenuSnapshot: undefined as QuickMenuSnapshot | undefined,
};
