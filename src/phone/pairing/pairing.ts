import { showMessage, withdrawMessage } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { publish } from '../../shared/publish';
import { errorText, textOf } from '../../shared/text';
import { pairWith, SCAN } from '../connection/connect';
import { sayConnection } from '../connection/connection_view';
import { hostAssets } from '../frame/android_host';
import { openPanel } from '../frame/screens';
import { CAMERA_DENIED, SCAN_CANCELLED, startWebQrScanner, wireCameraScanner } from './camera_scanner';
import { parsePairingPayload } from './pairing_text';

/** What the Android app's own scanner answers. */
interface NativeScan {
  ok?: boolean;
  data?: unknown;
  denied?: boolean;
  cancelled?: boolean;
}

/** Binds "Scan QR to pair": to the Android app's scanner, or without one to the camera. */
export function wirePairing(): void {
  wireCameraScanner();
  onPress(byId('scanPairingQr'), startQrScanner);
  publish({ __qeltNativeQr: takeNativeScan });
}

function startQrScanner(): void {
  withdrawMessage(SCAN);
  openPanel('connectionPanel');
  const host = hostAssets();
  if (!host.scanQrCode) return void startWebQrScanner(takePairingText);
  sayConnection('Opening camera scanner…');
  host.scanQrCode();
}

function takeNativeScan(scan?: NativeScan | null): void {
  // The answer is to what he has just shown the scanner.
  withdrawMessage(SCAN);
  if (scan?.ok && textOf(scan.data)) {
    try {
      takePairingText(textOf(scan.data));
    } catch (error) {
      sayConnection(errorText(error), 'bad');
      showMessage(errorText(error), SCAN);
    }
  } else if (scan?.denied) sayConnection(CAMERA_DENIED, 'bad');
  else if (scan?.cancelled) sayConnection(SCAN_CANCELLED);
}

/** Pairs with what a QR code tells. Throws, and changes nothing, when its text is no pairing. */
function takePairingText(text: string): void {
  void pairWith(parsePairingPayload(text));
}
