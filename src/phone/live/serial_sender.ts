import { showMessage } from '../../shared/dom/dialogs';
import { byId, fieldText } from '../../shared/dom/elements';
import { keepCodesApart } from '../../shared/dom/pasted_codes';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { withCodes } from '../../shared/game/afk_lobby';
import { currentTarget } from '../connection/targets';
import { bringIntoView } from '../frame/screens';
import { operations } from '../operations';
import { addCommands, isQuickControl } from './commands';
import { countSerials, pieces, type SerialOrder, serialPayload } from './serial_model';

const INVALID = 'Serial text contains an invalid value.';

/** The serials that the user has confirmed; a delivery sends only these. */
let confirmed = '';

/** What was sent last, or came from another screen, and is still there: nobody would miss it in the field. */
let settled = '';

const sources: Record<string, () => SerialOrder> = {};

/**
 * Names the items that the delivery buttons of a screen send: those marked with this `data-serial-source`.
 * The function may throw a sentence for the user when nothing is chosen.
 */
export function addSerialSource(name: string, read: () => SerialOrder): void {
  sources[name] = read;
}

/** Binds the serial sender, and the delivery buttons of all screens. */
export function wireSerialSender(): void {
  addSerialSource('', readSender);
  addCommands(['give_serial_local', 'give_serial_selected', 'give_serial_all', 'give_serial_nonhost'], {
    payload(_action, control) {
      const name = isQuickControl(control) ? '' : (control.dataset.serialSource ?? '');
      const read = sources[name];
      if (!read) throw new Error('This control is not wired for live actions yet.');
      return serialPayload(read(), currentTarget());
    },
    after({ ok }, { control }) {
      const isOwn = !isQuickControl(control) && !control.dataset.serialSource;
      if (isOwn && !ok) settled = '';
    },
  });
  // Without a name, the game would give it to whoever got the last one.
  addCommands(['repeat_last_drop'], { payload: () => ({ target_player: currentTarget() || undefined }) });
  byId('boostValidate').addEventListener('click', validate);
  byId('boostConfirm').addEventListener('click', confirm);
  keepCodesApart(byId<HTMLTextAreaElement>('boostSerial'));
  byId('boostSerial').addEventListener('input', () => {
    if (confirmed && fieldText('boostSerial') !== confirmed)
      unconfirm('Serial changed; confirmation cleared.', 'warning');
  });
}

/**
 * Goes on to the sender with serials from another screen, below those that were pasted there and are not sent yet. They
 * have to be confirmed before they are sent.
 */
export function useInSerialSender(text: string, note: string): void {
  const field = byId<HTMLTextAreaElement>('boostSerial');
  const unsent = field.value.trim() === settled ? '' : field.value;
  const known = pieces(unsent);
  field.value = withCodes(
    unsent,
    pieces(text).filter((serial) => !known.includes(serial)),
  );
  if (!unsent) settled = field.value;
  unconfirm(note);
  operations.showScreen('boost');
  void bringIntoView(byId('boostSerial'), { block: 'center' });
}

function unconfirm(reason: string, kind?: LineKind): void {
  confirmed = '';
  say(reason, kind);
}

const say = (text: string, kind?: LineKind) => setLine(byId('boostSerialStatus'), text, kind);

function validate(): void {
  const count = countSerials(fieldText('boostSerial'));
  if (count) say(`${count} valid @U serial(s).`, 'ok');
  else say(INVALID, 'bad');
}

async function confirm(): Promise<void> {
  const text = fieldText('boostSerial');
  if (!countSerials(text)) return showMessage('Validate the @U serials first.');
  confirmed = text;
  say('Confirmed for delivery. Editing the serials will invalidate confirmation.', 'ok');
}

function readSender(): SerialOrder {
  const text = fieldText('boostSerial');
  if (!text || text !== confirmed) throw new Error('Validate and Confirm the @U serials before sending.');
  settled = text;
  return {
    serials: pieces(text),
    copies: fieldText('boostCopies'),
    override: fieldText('boostOverride') === 'yes',
    level: fieldText('boostSerialLevel'),
  };
}
