import { publish } from '../../shared/publish';
import { hostAssets } from '../frame/android_host';

const PERMISSION_WAIT_MS = 12_000;

/** The rear camera where there is one, else any. */
const CAMERAS: readonly MediaStreamConstraints['video'][] = [
  { facingMode: { ideal: 'environment' } },
  { facingMode: { exact: 'environment' } },
  true,
];

/** Whether the Android app lets the page use the camera. A plain browser asks when the camera is opened. */
export async function waitForCameraPermission(): Promise<boolean> {
  const host = hostAssets();
  const held = () => Boolean(host.hasCameraPermission?.());
  if (held() || !host.requestCameraPermission) return true;
  return new Promise((resolve) => {
    const settle = (granted: unknown) => {
      clearTimeout(timer);
      Reflect.deleteProperty(window, '__qeltCameraPermission');
      resolve(Boolean(granted));
    };
    const timer = setTimeout(() => settle(held()), PERMISSION_WAIT_MS);
    publish({ __qeltCameraPermission: settle });
    host.requestCameraPermission?.();
  });
}

/** The first camera that opens. Rejects with the last failure. */
export async function openCameraStream(): Promise<MediaStream> {
  let failure: unknown = new Error('Camera unavailable.');
  // Pages that came over plain HTTP get no cameras at all.
  for (const video of navigator.mediaDevices ? CAMERAS : []) {
    try {
      return await navigator.mediaDevices.getUserMedia({ video, audio: false });
    } catch (error) {
      failure = error;
    }
  }
  throw failure;
}

/** Switches a camera off. */
export function releaseCamera(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
