import { askText, confirmAction } from '../../shared/dom/dialogs';

/** Asks for the password of an action; null when the user cancels. It is kept nowhere. */
export function requestBackpackPassword(kind = 'backpack'): Promise<string | null> {
  const bulk = kind === 'bulk_loot';
  return askText({
    id: 'backpackPasswordDialog',
    title: bulk ? 'Unlock more than 70 items' : 'Unlock guest backpack action',
    message: bulk
      ? 'Enter the password once to unlock this installation, including deliveries over 70 items and guest backpack actions.'
      : 'Enter the password once to unlock this installation, including guest backpack actions and deliveries over 70 items.',
    action: bulk ? 'Authorize delivery' : 'Apply to selected player',
    label: 'Action password',
    password: true,
  });
}

const DELIVERY_DIALOG = 'savedDeliveryConfirmDialog';

/** Asks before saved items are sent. One question at a time: a second one is answered with no. */
export async function requestSavedDeliveryConfirmation(message: string): Promise<boolean> {
  if (document.getElementById(DELIVERY_DIALOG)) return false;
  return confirmAction({
    id: DELIVERY_DIALOG,
    title: 'Confirm saved item delivery',
    message,
    action: 'Send items',
    careful: true,
  });
}
