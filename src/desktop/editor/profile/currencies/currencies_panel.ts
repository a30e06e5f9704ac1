/*
 * Shows the profile's shared currencies and vault card values as two lists of number fields. Each
 * draw reads both lists anew, and an entered number returns through `changeProfile` to
 * `setAmount`, found by the same key that identifies its row.
 */
import { byId, make } from '../../../../shared/dom/elements';
import { nameOf, numberField, onNumber, type Row, showRows, showValue } from '../controls';
import { changeProfile, type ProfilePanel, saying } from '../profile_panels';
import { type Amount, currenciesOf, keyOfAmount, setAmount, vaultCardsOf } from './currencies';

function amountRow(amount: Amount): Row<Amount> {
  const field = numberField();
  // `amount` is the one the row was created with. Only its key and label are used, so an outdated
  // value in it does no harm.
  onNumber(field, (value) =>
    changeProfile('currencies-items-status', (profile) =>
      saying(setAmount(profile, keyOfAmount(amount), value), `Set ${amount.label} to ${value}.`),
    ),
  );
  return {
    element: make('label', { class: 'field' }, nameOf(amount.label), field),
    show: ({ value }) => showValue(field, value),
  };
}

function showAmounts(id: string, amounts: readonly Amount[]): void {
  showRows(byId(id), amounts, keyOfAmount, amountRow);
  byId(`${id}-none`).hidden = amounts.length > 0;
}

/** The panel "Shared currencies and vault cards". */
export const currenciesPanel: ProfilePanel = {
  contentId: 'currencies-items-content',
  overlayId: 'currenciesOverlay',
  draw(profile) {
    showAmounts('profile-currencies', currenciesOf(profile));
    showAmounts('profile-vault-cards', vaultCardsOf(profile));
  },
};
