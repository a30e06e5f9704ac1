import type { ActionId } from '../../bridges/game_contract';
import { byId, fieldText } from '../../shared/dom/elements';
import { after } from '../operations';
import { state } from '../state';
import { allowedLevel, BOOST_PAYLOADS, levelCap } from './boost_model';
import { addCommands } from './commands';

/** Binds the fields of the Boost screen to its commands. */
export function wireBoost(): void {
  for (const [action, payload] of Object.entries(BOOST_PAYLOADS))
    addCommands([action as ActionId], {
      payload: () => {
        syncBoostXpLimit();
        return payload(fieldText);
      },
    });
  byId('boostXpTrack').addEventListener('change', syncBoostXpLimit);
  after('applyStatus', () => {
    // A level that is being typed is not finished yet.
    if (document.activeElement !== byId('boostLevel')) syncBoostXpLimit();
  });
  syncBoostXpLimit();
}

/** Keeps the field of "Set Level" within what the game allows on the chosen track. */
function syncBoostXpLimit(): void {
  const field = byId<HTMLInputElement>('boostLevel');
  const cap = levelCap(fieldText('boostXpTrack'), state.gameParameters);
  field.min = '0';
  field.max = String(cap);
  field.value = String(allowedLevel(field.value, cap));
}
