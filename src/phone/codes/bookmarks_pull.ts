import type { MobileGatewayInfo } from '../../bridges/host_records';
import { callPc, phoneBridgeOf } from '../../bridges/phone_bridge';
import { showMessage, withdrawMessage } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { wasNotSent } from '../../shared/outcome';
import { readUntilThere } from '../../shared/read_until_there';
import { errorText } from '../../shared/text';
import { gatewayFetch } from '../connection/gateway';
import { FIRST_PC } from '../connection/known_pcs';
import { BadReply } from '../connection/relay_request';
import type { GatewayReply } from '../connection/replies';
import { watchPc } from '../connection/same_pc';
import { knownPcs } from '../connection/saved_connection';
import { logActivity } from '../frame/activity';
import { after } from '../operations';
import { state } from '../state';
import { changeBookmarks, sayBookmarks } from './bookmarks';
import { mergeDesktopBookmarks, readDesktopBookmarks } from './bookmarks_model';

/** The button that brings them, as messages name it. */
const PULL = 'Pull From Varnokit';

/** Brings the PC's Saved Items to the phone: at a tap, and whenever the PC's game comes online. */
export function wireBookmarkPull(): void {
  onPress(byId('pullDesktopBookmarks'), () => pullDesktopBookmarks());
  after('gameCameOnline', () => void readUntilThere(() => pullDesktopBookmarks({ quiet: true })));
}

/** Saved Items lie with the desktop app; the game's own door does not know them. */
const reachesDesktop = ({ online, connection }: typeof state) =>
  online && Boolean(connection.viaGateway || connection.remote);

/** Over the relay, the code of the PC's gateway tells which pairing at home is with the same PC. */
type SavedItems = { bookmarks?: unknown; pairingCode?: string };

/** Over the relay a long list fits into no reply. The way of the Windows tools brings it in parts. */
async function readSavedItems(): Promise<GatewayReply<SavedItems>> {
  const phone = state.connection.remote && phoneBridgeOf(window);
  try {
    if (phone) {
      const [{ ok, message, data }, gateway] = await Promise.all([
        callPc<{ ok?: boolean; message?: string; data?: SavedItems }>(phone, 'loadSerialBookmarks'),
        callPc<MobileGatewayInfo | undefined>(phone, 'mobileGatewayGetInfo').catch(() => undefined),
      ]);
      return { ok: ok !== false, status: 200, data: { message, ...data, pairingCode: gateway?.pairingCode } };
    }
  } catch (error) {
    // The tools may still belong to another PC, or this one may have none for phones.
    if (!wasNotSent(error)) throw error;
  }
  return gatewayFetch('/mobile/bookmarks', { timeoutMs: 60_000 });
}

/**
 * Replaces the phone's copy of this PC's Saved Items; quiet, it tells only the status line. Answers false when
 * there was no answer.
 */
async function pullDesktopBookmarks({ quiet = false } = {}): Promise<boolean> {
  if (!quiet) withdrawMessage(PULL);
  if (!reachesDesktop(state)) {
    if (!quiet) showMessage('Connect to the desktop app first.', PULL);
    return true;
  }
  const isSamePc = watchPc();
  let isAnswered = false;
  try {
    const { ok, status, data } = await readSavedItems();
    isAnswered = true;
    if (!isSamePc()) return true;
    if (!ok) throw new Error(data.message || `HTTP ${status}`);
    if (!Array.isArray(data.bookmarks))
      throw new Error('Not confirmed: the answer holds no list of bookmarks.');
    const pulled = readDesktopBookmarks(data.bookmarks, new Date());
    const message = `Pulled ${pulled.length} serial bookmark(s) from the desktop app.`;
    // A pull that nobody asked for must not change what is about to be sent.
    if (!quiet) state.selectedBookmarks.clear();
    sayBookmarks(message, 'ok');
    const home = knownPcs().filter(({ pairingCode }) => pairingCode && pairingCode === data.pairingCode);
    const pairings = [...home, state.connection].map(({ id = FIRST_PC }) => id);
    changeBookmarks((list) => mergeDesktopBookmarks(list, pulled, pairings));
    if (!quiet) logActivity(message);
    return true;
  } catch (error) {
    if (!isSamePc()) return true;
    isAnswered ||= error instanceof BadReply;
    const message = errorText(error);
    sayBookmarks(`Pull failed: ${message}`, 'bad');
    if (quiet) return isAnswered;
    logActivity(`Bookmark pull failed: ${message}`);
    showMessage(message, PULL);
    return isAnswered;
  }
}
