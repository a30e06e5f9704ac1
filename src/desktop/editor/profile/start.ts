/*
 * Sets up the profile tab: it wires opening, writing and the eight panels, then publishes five
 * functions by name for callers that do not import them. It keeps no state of its own.
 */
import { publish } from '../../../shared/publish';
import { bankPanel } from './bank/bank_panel';
import { blackMarketPanel } from './black_market/black_market_panel';
import { currenciesPanel } from './currencies/currencies_panel';
import { clearProfileEditorWorkspace, decryptProfileFile, wireProfileOpening } from './file/profile_open';
import { wireProfileWriting } from './file/profile_write';
import { discoveryPanel } from './map/discovery_panel';
import {
  profileDataAddPcSharedFoddatasRow,
  profileDataApplyPcSharedLevelShell,
  profileDataSyncPcSharedLevelsFromRavor,
} from './map/fog';
import { fogPanel } from './map/fog_panel';
import { wireProfilePanels } from './profile_panels';
import { progressionPanel } from './progression/progression_panel';
import { challengeUnlocksPanel, cosmeticsPanel } from './unlocks/unlock_panels';

/** Binds the profile tab. */
export function wireProfileEditor(): void {
  wireProfileOpening();
  wireProfileWriting();
  // A panel takes part in the tab through this list, which hands over its element ids together
  // with its wire and draw. A new panel therefore has to be entered here as well as written.
  wireProfilePanels([
    bankPanel,
    challengeUnlocksPanel,
    discoveryPanel,
    fogPanel,
    progressionPanel,
    blackMarketPanel,
    cosmeticsPanel,
    currenciesPanel,
  ]);
  // Hosts open and clear the tab by name. The fog operations without a button are there for other callers.
  publish({
    decryptProfileFile,
    clearProfileEditorWorkspace,
    profileDataAddPcSharedFoddatasRow,
    profileDataSyncPcSharedLevelsFromRavor,
    profileDataApplyPcSharedLevelShell,
  });
}
