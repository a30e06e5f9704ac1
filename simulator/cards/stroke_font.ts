/** A straight piece of a letter: x and y of both ends, on a grid of 4 × 6. */
export type Stroke = [number, number, number, number];

export const LETTER_HEIGHT = 6;

/** Each sign, then its lines parted by commas; a line is its points, two digits each. */
const OUTLINES =
  'A060110304146,0444 B06003041423303,3344453606 C4130100105163645 D06003041453606 E40000646,0333 F400006,0333 ' +
  'G41301001051636454323 H0006,4046,0343 I0020,1016,0626 J404536160504 K0006,401303,1346 L000646 M0600234046 ' +
  'N06004640 O100105163645413010 P06003041423303 Q100105163645413010,2446 R06003041423303,2346 ' +
  'S413010010213334445361605 T0040,2026 U000516364540 V002640 W0006234640 X0046,4006 Y002340,2326 Z00400646 ' +
  '0100105163645413010 1011016 201103041420646 301103041423323,334445361605 436300444 5400003334445361605 ' +
  '630100105163645443303 7004016 813020110304142331304051636454433 916364541301001021343 ' +
  '+0343,2125 -0333 .0606 ,1507 /0630 %1650,0010120200,5464665654 $413111021333443505,2026';

const LETTERS = new Map(
  OUTLINES.split(' ').map((outline) => [outline[0]!, outline.slice(1).split(',').flatMap(strokesOfLine)]),
);

function strokesOfLine(points: string): Stroke[] {
  const numbers = [...points].map(Number);
  return Array.from(
    { length: numbers.length / 2 - 1 },
    (_, at) => numbers.slice(2 * at, 2 * at + 4) as Stroke,
  );
}

const GAP = 1.7;
const BLANK = 1;

/** A text in capitals as strokes on the letters' grid, and how wide it is there. */
export function strokesOf(text: string): { strokes: Stroke[]; width: number } {
  const strokes: Stroke[] = [];
  let left = 0;
  for (const sign of text.toUpperCase()) {
    const letter = LETTERS.get(sign) ?? [];
    for (const [x1, y1, x2, y2] of letter) strokes.push([left + x1, y1, left + x2, y2]);
    left += Math.max(letter.length ? 0 : BLANK, ...letter.flatMap(([x1, , x2]) => [x1, x2])) + GAP;
  }
  return { strokes, width: left - GAP };
}
