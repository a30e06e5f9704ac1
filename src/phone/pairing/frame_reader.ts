import { decodeQR } from 'qr/decode.js';

/** The platform's own reader of codes, which not every browser has. */
type BarcodeDetectorClass = new (options: {
  formats: string[];
}) => {
  detect(source: HTMLVideoElement): Promise<{ rawValue?: string }[]>;
};

/** A larger copy of a frame reads no better and takes longer. */
const LARGEST_COPY = 720;

/** The centred square of a frame, and the side of its copy. */
export function qrScanSourceRect(width: number, height: number) {
  const side = Math.min(width, height);
  const [left, top] = [Math.floor((width - side) / 2), Math.floor((height - side) / 2)];
  return { left, top, side, copy: Math.min(side, LARGEST_COPY) };
}

/** Makes a reader of the QR code in a video's present frame; it answers the empty text when there is none. */
export function createFrameReader(video: HTMLVideoElement, canvas: HTMLCanvasElement): () => Promise<string> {
  const detector = platformDetector();
  return async () => {
    if (video.readyState < video.HAVE_CURRENT_DATA) return '';
    const found = await detector?.detect(video).catch(() => []);
    return found?.[0]?.rawValue || decode(drawQrScanFrame(video, canvas));
  };
}

function platformDetector(): InstanceType<BarcodeDetectorClass> | undefined {
  const { BarcodeDetector } = globalThis as { BarcodeDetector?: BarcodeDetectorClass };
  try {
    return BarcodeDetector && new BarcodeDetector({ formats: ['qr_code'] });
  } catch {
    return undefined;
  }
}

function drawQrScanFrame(video: HTMLVideoElement, canvas: HTMLCanvasElement): ImageData | undefined {
  const { left, top, side, copy } = qrScanSourceRect(video.videoWidth, video.videoHeight);
  const surface = canvas.getContext('2d', { willReadFrequently: true });
  if (!side || !surface) return undefined;
  if (canvas.width !== copy || canvas.height !== copy) Object.assign(canvas, { width: copy, height: copy });
  surface.imageSmoothingEnabled = false;
  surface.drawImage(video, left, top, side, side, 0, 0, copy, copy);
  return surface.getImageData(0, 0, copy, copy);
}

/** The decoder finds light codes on a dark ground too, and throws when it finds nothing. */
function decode(image: ImageData | undefined): string {
  try {
    return image ? decodeQR(image) : '';
  } catch {
    return '';
  }
}
