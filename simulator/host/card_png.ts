import { crc32, deflateSync } from 'node:zlib';
import { RARITY_COLORS } from './item_picture';

// Pictures of item cards as the game would render them. Real ones come from the running game; these show the
// same facts in a small pixel font, because the simulator has nothing that draws.

/** Capital letters and digits of 3 × 5 pixels, three bits a row, as octal numbers. */
const GLYPHS: Record<string, string> = Object.fromEntries(
  (
    'A25755 B65656 C34443 D65556 E74647 F74644 G34553 H55755 I72227 J11152 K55655 L44447 M57755 N65555 O25552 ' +
    'P65644 Q25563 R65655 S34216 T72222 U55557 V55552 W55775 X55255 Y55222 Z71247 ' +
    '025552 126227 261247 361216 455711 574616 634757 771122 825252 975716 -00700 +02720 .00002 :02020 /11244'
  )
    .split(' ')
    .map((glyph) => [glyph[0]!, glyph.slice(1)]),
);

const WIDTH = 360;

/** A PNG picture with a line of text each, the first one large, over a bar in the colour of the rarity. */
export function cardPng(rarity: string, lines: readonly string[]): Buffer {
  const height = 50 + lines.length * 22;
  const pixels = Buffer.alloc(WIDTH * height * 3);
  const fill = (left: number, top: number, width: number, size: number, color: string) => {
    const bytes = Buffer.from(color.slice(1), 'hex');
    for (let y = top; y < Math.min(height, top + size); y++)
      for (let x = left; x < Math.min(WIDTH, left + width); x++) bytes.copy(pixels, (y * WIDTH + x) * 3);
  };
  fill(0, 0, WIDTH, height, '#1d212b');
  fill(0, 0, WIDTH, 8, RARITY_COLORS[rarity] ?? RARITY_COLORS.Common!);
  for (const [at, line] of lines.entries()) {
    const dot = at ? 2 : 3;
    const top = at ? 30 + at * 22 : 22;
    for (const [column, letter] of [...line.toUpperCase()].entries()) {
      for (const [y, bits] of [...(GLYPHS[letter] ?? '')].entries())
        for (let x = 0; x < 3; x++)
          if (Number(bits) & (4 >> x)) fill(16 + (column * 4 + x) * dot, top + y * dot, dot, dot, '#e8eaf0');
    }
  }
  return png(WIDTH, height, pixels);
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
