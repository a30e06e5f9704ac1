import { showMessage } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { readUntilThere } from '../../shared/read_until_there';
import { errorText } from '../../shared/text';
import { gatewayFetch } from '../connection/gateway';
import { logActivity } from '../frame/activity';
import { after } from '../operations';
import { state } from '../state';
import { changeBookmarks, sayBookmarks } from './bookmarks';
import { mergeDesktopBookmarks, readDesktopBookmarks } from './bookmarks_model';

/** Brings the PC's Saved Items to the phone: at a tap, and whenever the PC's game comes online. */
export function wireBookmarkPull(): void {
  onPress(byId('pullDesktopBookmarks'), () => pullDesktopBookmarks());
  after('gameCameOnline', () => void readUntilThere(() => pullDesktopBookmarks({ quiet: true })));
}

/** Saved Items lie with the desktop app; the game's own door does not know them. */
const reachesDesktop = ({ online, connection }: typeof state) =>
  online && Boolean(connection.viaGateway || connection.remote);

/**
 * Replaces the phone's copy of the PC's Saved Items; quiet, it tells only the status line. Answers false when
 * there was no answer.
 */
async function pullDesktopBookmarks({ quiet = false } = {}): Promise<boolean> {
  if (!reachesDesktop(state)) {
    if (!quiet) showMessage('Connect to the desktop app first.');
    return true;
  }
  const { connection } = state;
  let isAnswered = false;
  try {
    const { ok, status, data } = await gatewayFetch<{ bookmarks?: unknown }>('/mobile/bookmarks', {
      timeoutMs: 60_000,
    });
    isAnswered = true;
    if (connection !== state.connection) return true;
    if (!ok) throw new Error(data.message || `HTTP ${status}`);
    if (!Array.isArray(data.bookmarks))
      throw new Error('Not confirmed: the answer holds no list of bookmarks.');
    const pulled = readDesktopBookmarks(data.bookmarks, new Date());
    const message = `Pulled ${pulled.length} serial bookmark(s) from the desktop app.`;
    // A pull that nobody asked for must not change what is about to be sent.
    if (!quiet) state.selectedBookmarks.clear();
    sayBookmarks(message, 'ok');
    changeBookmarks((list) => mergeDesktopBookmarks(list, pulled));
    if (!quiet) logActivity(message);
    return true;
  } catch (error) {
    if (connection !== state.connection) return true;
    const message = errorText(error);
    sayBookmarks(`Pull failed: ${message}`, 'bad');
    if (quiet) return isAnswered;
    logActivity(`Bookmark pull failed: ${message}`);
    showMessage(message);
    return isAnswered;
  }
}
