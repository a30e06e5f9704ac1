import { crc32, deflateSync } from 'node:zlib';
import { clamp } from '../../src/shared/text';
import { CARD_WIDTH, type CardLayout, GROUND, type Label, MARGIN } from './card_layout';
import { LETTER_HEIGHT, type Stroke, strokesOf } from './stroke_font';

// Cards as the running game would render them. The simulator has nothing that draws, so it sets the pixels itself.

/** Lays a colour over a pixel, covering it by a share from 0 to 1. */
type Brush = (x: number, y: number, cover: number) => void;

/** Half the width of a letter's lines, and how slim letters are, both as shares. */
const PEN = 0.065;
const SLIM = 0.85;

/** A card as a PNG picture. */
export function cardPng({ height, bands, labels }: CardLayout): Buffer {
  const bytesOf = (color: string) => Buffer.from(color.slice(1), 'hex');
  const pixels = Buffer.alloc(CARD_WIDTH * height * 3, bytesOf(GROUND));
  const brush = (color: string): Brush => {
    const bytes = bytesOf(color);
    return (x, y, cover) => {
      const at = (y * CARD_WIDTH + x) * 3;
      for (let part = 0; part < 3; part++) pixels[at + part]! += (bytes[part]! - pixels[at + part]!) * cover;
    };
  };
  for (const band of bands) {
    const paint = brush(band.color);
    for (let y = band.top; y < band.top + band.height; y++)
      for (let x = 0; x < CARD_WIDTH; x++) paint(x, y, band.opacity);
  }
  for (const label of labels) drawLabel(label, brush(label.color));
  return png(CARD_WIDTH, height, pixels);
}

function drawLabel({ text, top, size, right }: Label, paint: Brush): void {
  const { strokes, width } = strokesOf(text);
  const down = size / LETTER_HEIGHT;
  const across = Math.min(down * SLIM, (CARD_WIDTH - 2 * MARGIN) / Math.max(1, width));
  const left = right ? CARD_WIDTH - MARGIN - width * across : MARGIN;
  for (const [x1, y1, x2, y2] of strokes)
    drawStroke([left + x1 * across, top + y1 * down, left + x2 * across, top + y2 * down], size * PEN, paint);
}

/** Covers each pixel by how near it is to the stroke, which smooths the edges. */
function drawStroke([x1, y1, x2, y2]: Stroke, radius: number, paint: Brush): void {
  const [dx, dy, reach] = [x2 - x1, y2 - y1, radius + 1];
  for (let y = Math.floor(Math.min(y1, y2) - reach); y <= Math.max(y1, y2) + reach; y++)
    for (let x = Math.floor(Math.min(x1, x2) - reach); x <= Math.max(x1, x2) + reach; x++) {
      const along = clamp(((x - x1) * dx + (y - y1) * dy) / (dx * dx + dy * dy || 1), 0, 1);
      const distance = Math.hypot(x - x1 - along * dx, y - y1 - along * dy);
      paint(x, y, clamp(radius + 0.5 - distance, 0, 1));
    }
}

function png(width: number, height: number, pixels: Buffer): Buffer {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, 2], 8);
  const rows = Array.from({ length: height }, (_, y) =>
    Buffer.concat([Buffer.alloc(1), pixels.subarray(y * width * 3, (y + 1) * width * 3)]),
  );
  const chunk = (type: string, data: Buffer) => {
    const body = Buffer.concat([Buffer.from(type), data]);
    const ends = Buffer.alloc(8);
    ends.writeUInt32BE(data.length, 0);
    ends.writeUInt32BE(crc32(body), 4);
    return Buffer.concat([ends.subarray(0, 4), body, ends.subarray(4)]);
  };
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(Buffer.concat(rows))),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}
