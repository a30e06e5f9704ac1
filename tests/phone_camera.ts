import type { Locator, Page } from '@playwright/test';

/** A picture of an element as the screen shows it. */
export async function photographOf(element: Locator): Promise<string> {
  return `data:image/png;base64,${(await element.screenshot()).toString('base64')}`;
}

/** Gives the phone a camera that sees a picture, held a little askew. Its stream is the page's `camera`. */
export async function pointCameraAt(page: Page, picture: string, filter = 'none'): Promise<void> {
  await page.evaluate(
    async ([src, filter]) => {
      const image = Object.assign(new Image(), { src });
      await image.decode();
      const canvas = Object.assign(document.createElement('canvas'), { width: 1280, height: 720 });
      const surface = canvas.getContext('2d')!;
      surface.filter = filter!;
      surface.translate(640, 360);
      surface.rotate(0.1);
      setInterval(() => surface.drawImage(image, -270, -270, 540, 540), 50);
      const camera = canvas.captureStream();
      Object.assign(window, { camera });
      navigator.mediaDevices.getUserMedia = async () => camera;
    },
    [picture, filter],
  );
}
