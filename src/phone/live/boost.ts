import type { ActionId } from '../../bridges/game_contract';
import { USUAL_CAPS } from '../../bridges/level_caps';
import { byId, fieldText } from '../../shared/dom/elements';
import { numberIn } from '../../shared/dom/number_fields';
import { after } from '../operations';
import { state } from '../state';
import { BOOST_PAYLOADS, levelCap } from './boost_model';
import { addCommands } from './commands';

const ITEM_LEVELS = ['boostSerialLevel', 'codeLevel', 'bookmarkLevel', 'invLevel', 'poolLevel'];

/** Binds the fields of the Boost screen to its commands. */
export function wireBoost(): void {
  for (const [action, payload] of Object.entries(BOOST_PAYLOADS))
    addCommands([action as ActionId], {
      payload: () => {
        syncLevelLimits();
        return payload(fieldText);
      },
    });
  byId('boostXpTrack').addEventListener('change', syncLevelLimits);
  after('applyStatus', () => {
    // A level that is being typed is not finished yet.
    if (document.activeElement !== byId('boostLevel')) syncLevelLimits();
  });
  syncLevelLimits();
}

/** Keeps the level fields within what the game allows, that of "Set Level" on the chosen track. */
function syncLevelLimits(): void {
  const field = byId<HTMLInputElement>('boostLevel');
  field.max = String(levelCap(fieldText('boostXpTrack'), state.gameParameters));
  field.value = String(numberIn(field) ?? field.value);
  for (const id of ITEM_LEVELS)
    byId<HTMLInputElement>(id).max = String(state.gameParameters.item_level_cap || USUAL_CAPS.item_level_cap);
}
