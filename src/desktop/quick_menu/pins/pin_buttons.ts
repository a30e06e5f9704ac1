/*
 * Puts a pin button beside the page's controls and opens the add dialog with the values that apply
 * at the press. Installing runs on every menu change, because the held menu says which commands
 * can be assigned; controls done earlier are skipped by their mark. Lists of serials have buttons
 * of their own in the page, which are bound once and need a selection before the dialog opens.
 */
import { all, make } from '../../../shared/dom/elements';
import { checkingFields } from '../../../shared/dom/field_problem';
import { nameWith } from '../../../shared/dom/focus';
import { basicLabel, isAssignable } from '../../../shared/game/quick_menu';
import { textOf } from '../../../shared/text';
import { setBl4DeliveryStatus } from '../../items/catalogue/catalogue_status';
import { setBookmarkStatus } from '../../items/saved/saved_status';
import { serialActionByMode } from '../../players/scopes';
import { state } from '../../state';
import { whenMenuChanges } from '../held_menu';
import { openQuickMenuAddModal, wireAddDialog } from './add_dialog';
import { PIN_SOURCES } from './pin_table';
import { catalogueValues, type PinValues, savedItemsValues } from './pin_values';

/** Gives a "+ QM" to each control that has none yet and whose command the game's menu can hold. */
function installQuickMenuAddButtons(): void {
  // Sources are tried in table order. The first to decorate a control marks it, and the selector
  // then hides it from later sources and later runs. A control whose command isn't assignable
  // stays unmarked, so it is tried again with the next menu.
  for (const { selector, action: actionOf, values } of PIN_SOURCES) {
    for (const control of all(`${selector}:not([data-qm-decorated])`)) {
      const action = actionOf(control.dataset);
      if (action && isAssignable(state.quickMenuSnapshot, action))
        decorateQuickMenuActionButton(control, action, () => values(action));
    }
  }
}

function decorateQuickMenuActionButton(control: HTMLElement, action: string, values: () => PinValues): void {
  const title = `Add ${basicLabel(state.quickMenuSnapshot, action)} to Quick Menu`;
  const pin = make('button', { type: 'button', class: 'qm-add-button secondary', text: '+ QM', title });
  nameWith(pin, control);
  pin.addEventListener('click', (event) => {
    // Keeps the press from also reaching handlers on the elements around the button.
    event.stopPropagation();
    // The values are read here, at the press, and not when the button was made.
    void checkingFields(pin, () => openQuickMenuAddModal(action, values()));
  });
  // Has to be noted before the control is moved below.
  const inUse = control === document.activeElement;
  const wrap = make('span', { class: 'qm-action-wrap' });
  control.dataset.qmDecorated = 'true';
  // The wrapper takes the control's position first; only then can the control move into it without
  // losing its place in the page.
  control.before(wrap);
  wrap.append(control, pin);
  // Moving it took the focus away.
  if (inUse) control.focus({ preventScroll: true });
}

/** The lists of items that have pin buttons of their own. */
const SERIAL_SOURCES = {
  bookmark: {
    values: savedItemsValues,
    unchosen: () => setBookmarkStatus('Select one or more bookmarks before + QM.', 'warning'),
  },
  bl4: {
    values: catalogueValues,
    unchosen: () => setBl4DeliveryStatus('Select one or more BL4 codes before + QM.'),
  },
};

function openSerialQuickMenuPin(source: keyof typeof SERIAL_SOURCES, mode: string): void {
  const { values, unchosen } = SERIAL_SOURCES[source];
  const pin = values();
  // A selection that yields no serial text counts as none, and the user is told in that list's own
  // status line.
  if (textOf(pin.payload?.serial_text)) void openQuickMenuAddModal(serialActionByMode(mode), pin);
  else unchosen();
}

/** Lets the page's commands be pinned to the menu inside the game, once that has said which it takes. */
export function wireQuickMenuPins(): void {
  wireAddDialog();
  whenMenuChanges(installQuickMenuAddButtons);
  for (const source of ['bookmark', 'bl4'] as const)
    for (const button of all(`[data-qm-serial-source="${source}"]`))
      button.addEventListener('click', () =>
        checkingFields(button, () => openSerialQuickMenuPin(source, button.dataset.qmSerialMode ?? '')),
      );
}
