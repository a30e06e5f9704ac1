import { lossesWith, type MobileDesktopBridge } from '../../bridges/phone_bridge';
import { DesktopTransport, OTHER_PC, type PhoneLink } from '../../bridges/rpc/transport';
import { confirmAction } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { setLine } from '../../shared/dom/status_text';
import { NotSent } from '../../shared/outcome';
import { randomUuid } from '../../shared/platform/bytes';
import { readStored, writeStored } from '../../shared/platform/storage';
import { publish } from '../../shared/publish';
import { readUntilThere } from '../../shared/read_until_there';
import { returnToApp, takePairingCode } from '../connection/connect';
import { gatewayFetch } from '../connection/gateway';
import { refreshStatus } from '../connection/refresh';
import { watchPc } from '../connection/same_pc';
import { openPanel } from '../frame/screens';
import { after, operations } from '../operations';
import { state } from '../state';
import { chooseFile } from './file_chooser';
import { documentSaved, openExternal, rememberFile, saveDocument } from './phone_files';

const CLIENT_KEY = 'qelt.mobile.desktop.client';
const TOOLS_PAGE = 'desktop/renderer.html';
const EXCHANGE_LIMIT_MS = 40_000;

/** The PC that the tools in the view belong to. */
let greeted: string | undefined;
/** Counts how often the view was entered. Only the latest time goes on. */
let entries = 0;

const isOpen = () => state.toolsOpen;
const view = () => byId<HTMLIFrameElement>('desktopToolsFrame');

/** Offers the desktop tools their way to the PC and to the phone's files, and opens them with their screen. */
export function wireWindowsTools(): void {
  const transport = new DesktopTransport({
    client: clientId(),
    post,
    isRelay: () => Boolean(state.connection.remote),
    isOpen,
    show: (status, kind) => setLine(byId('desktopToolsStatus'), status, kind),
  });
  const mobileDesktopBridge: MobileDesktopBridge = {
    call: async (method, args) => {
      const isSamePc = watchPc();
      const answer = await transport.call(method, args);
      // When the answer to a new code was lost, the tools read it.
      if (/^mobileGateway(RotateCode|GetInfo)$/.test(method) && isSamePc()) takePairingCode(answer);
      return answer;
    },
    on: (channel, callback) => transport.on(channel, callback),
    chooseFile: () => chooseFile(transport),
    saveDocument,
    rememberFile,
    openExternal,
    isOpen,
    close: () => operations.showScreen('home'),
  };
  publish({ mobileDesktopBridge, __qeltDocumentSaved: documentSaved });
  byId('desktopToolsSetup').addEventListener('click', () => {
    operations.showScreen('more', { scroll: false });
    openPanel('connectionPanel');
  });
  after('updateConnectionChrome', offerSetup);
  after('otherPc', () => isOpen() && void enter(transport));
  after('showScreen', (name) => {
    const wasOpen = isOpen();
    state.toolsOpen = name.trim() === 'desktop';
    document.body.classList.toggle('desktop-tools-open', isOpen());
    if (isOpen()) void enter(transport);
    else transport.schedulePoll();
    // Neither side has read the status while the other one was in sight.
    if (wasOpen && !isOpen() && state.online) void refreshStatus();
    if (!wasOpen && isOpen()) view().contentDocument?.dispatchEvent(new Event('visibilitychange'));
  });
}

/** The tools need the desktop app. Whoever reaches the game alone, or nothing, is shown the way to its pairing. */
function offerSetup(): void {
  const { online, connection } = state;
  byId('desktopToolsSetup').hidden = online && Boolean(connection.remote || connection.viaGateway);
}

const pairedPc = () => state.connection.id ?? '';

/** The tools go on working out of sight. What they began on one PC must not go on on another. */
const post: PhoneLink['post'] = async (payload, longestMs) => {
  if (greeted !== undefined && greeted !== pairedPc()) throw new NotSent(OTHER_PC);
  return gatewayFetch('/desktop', { method: 'POST', payload, timeoutMs: EXCHANGE_LIMIT_MS, longestMs });
};

function clientId(): string {
  const id = readStored(CLIENT_KEY, '') || randomUuid();
  writeStored(CLIENT_KEY, id);
  return id;
}

/** The tools keep their page for as long as the PC is the same. */
async function enter(transport: DesktopTransport): Promise<void> {
  const mine = ++entries;
  const isWanted = () => mine === entries && isOpen();
  await readUntilThere(() => !isWanted() || returnToApp());
  if (!isWanted()) return;
  if (pairedPc() !== greeted && (await mayUnloadView())) {
    greeted = pairedPc();
    unloadView();
    await transport.begin();
  }
  if (isWanted() && !view().getAttribute('src')) view().src = TOOLS_PAGE;
  transport.schedulePoll();
}

/** What the page alone holds goes with it. Whoever keeps it sees the old page, which reaches no PC. */
async function mayUnloadView(): Promise<boolean> {
  const losses = lossesWith(view().contentWindow);
  if (!losses.length) return true;
  const message = [
    OTHER_PC,
    '⚠ This would be lost or cut off now:',
    ...losses,
    'To keep it, cancel and connect as before.',
  ].join('\n');
  return confirmAction({ message, action: 'Discard changes', danger: true, careful: true });
}

/** The old page goes with its frame, at once; a new address alone would let it run until the next page has come. */
function unloadView(): void {
  const empty = view().cloneNode() as HTMLIFrameElement;
  empty.removeAttribute('src');
  view().replaceWith(empty);
}
