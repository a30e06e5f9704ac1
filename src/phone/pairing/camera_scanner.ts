import { openDialog, showMessage } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { errorText } from '../../shared/text';
import { nextFrame } from '../../shared/time';
import { SCAN } from '../connection/connect';
import { sayConnection } from '../connection/connection_view';
import { openCameraStream, releaseCamera, waitForCameraPermission } from './camera';
import { createFrameReader } from './frame_reader';

export const CAMERA_DENIED =
  'Camera permission denied. Enable Camera for Varnokit Mobile, or enter pairing details manually.';
export const SCAN_CANCELLED = 'QR scan cancelled.';

/** Takes a scanned text, or throws a sentence that tells the user why it is the wrong code. */
type Take = (text: string) => void;

/** The scan that runs. Whatever waited for an earlier one finds another here, or none, and ends. */
let qrScanState: { stream?: MediaStream } | undefined;

const overlay = () => byId<HTMLDialogElement>('qrScanOverlay');
const video = () => byId<HTMLVideoElement>('qrScanVideo');
const say = (text: string, kind?: LineKind) => setLine(byId('qrScanStatus'), text, kind);

/** Lets "Cancel" and the phone's way back end a scan. */
export function wireCameraScanner(): void {
  const cancel = () => {
    stopQrScanner();
    sayConnection(SCAN_CANCELLED);
  };
  byId('qrScanCancel').addEventListener('click', cancel);
  overlay().addEventListener('cancel', cancel);
}

/** Shows the camera over the page until a code is taken, the user cancels or the camera fails. */
export async function startWebQrScanner(take: Take): Promise<void> {
  stopQrScanner();
  const scan: NonNullable<typeof qrScanState> = {};
  const running = () => qrScanState === scan;
  qrScanState = scan;
  say('Requesting camera permission…');
  openDialog(overlay());
  try {
    const granted = await waitForCameraPermission();
    if (!running()) return;
    if (!granted) return say(CAMERA_DENIED, 'bad');
    say('Starting camera…');
    scan.stream = await openCameraStream();
    if (!running()) return releaseCamera(scan.stream);
    video().srcObject = scan.stream;
    await video().play();
    say('Point at the in-game Pair QR…');
    await scanFrames(take, running);
  } catch (error) {
    if (!running()) return;
    stopQrScanner();
    sayConnection(`Camera unavailable: ${errorText(error)}`, 'bad');
    showMessage(`Could not open camera: ${errorText(error)}`, SCAN);
  }
}

/** Reads one frame after another. A wrong code is named, and the camera goes on. */
async function scanFrames(take: Take, running: () => boolean): Promise<void> {
  const read = createFrameReader(video(), byId('qrScanCanvas'));
  while (running()) {
    await nextFrame();
    const text = await read();
    if (!text || !running()) continue;
    try {
      take(text);
      stopQrScanner();
    } catch (error) {
      say(errorText(error), 'warning');
    }
  }
}

function stopQrScanner(): void {
  if (qrScanState?.stream) releaseCamera(qrScanState.stream);
  qrScanState = undefined;
  video().srcObject = null;
  overlay().close();
}
