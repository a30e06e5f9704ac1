/**
 * Walks through a JSON text without parsing it, to cut large files into pieces.
 * What it passes over may still be wrong; that shows when the pieces are parsed.
 */
export class JsonSkimmer {
  /** The place of the next value. */
  at = 0;

  constructor(private readonly bytes: Uint8Array) {}

  /** The names of an object's members. Each value is the caller's to walk through; one left alone is passed over. */
  *members(): Generator<string> {
    if (!this.enter(OPEN_OBJECT)) return;
    while (this.next() !== CLOSE_OBJECT) {
      const start = this.at;
      this.skipText();
      const name = new TextDecoder().decode(this.bytes.subarray(start + 1, this.at - 1));
      if (this.next() !== COLON) throw new SyntaxError('Unexpected token in JSON');
      this.at++;
      this.next();
      const value = this.at;
      yield name;
      if (this.at === value) this.skip();
      if (this.next() === COMMA) this.at++;
    }
    this.at++;
  }

  /** The places of a list's elements, each like a member. */
  *elements(): Generator<number> {
    if (!this.enter(OPEN_LIST)) return;
    while (this.next() !== CLOSE_LIST) {
      const value = this.at;
      yield value;
      if (this.at === value) this.skip();
      if (this.next() === COMMA) this.at++;
    }
    this.at++;
  }

  /** Whether the next value is a list. */
  atList(): boolean {
    return this.next() === OPEN_LIST;
  }

  /** Passes over the next value. */
  skip(): void {
    const { bytes } = this;
    const first = this.next();
    if (first === QUOTE) {
      this.skipText();
      return;
    }
    if (first !== OPEN_OBJECT && first !== OPEN_LIST) {
      this.skipWord();
      return;
    }
    // Most of a file is passed over here, so this loop keeps to local values.
    let at = this.at;
    let depth = 0;
    do {
      const sign = bytes[at++];
      if (sign === QUOTE) {
        for (let inner = bytes[at++]; inner !== QUOTE; inner = bytes[at++]) {
          if (inner === ESCAPE) at++;
          else if (inner === undefined) throw new SyntaxError('Unterminated string in JSON');
        }
      } else if (sign === OPEN_OBJECT || sign === OPEN_LIST) depth++;
      else if (sign === CLOSE_OBJECT || sign === CLOSE_LIST) depth--;
      else if (sign === undefined) throw new SyntaxError('Unexpected end of JSON input');
    } while (depth > 0);
    this.at = at;
  }

  private enter(sign: number): boolean {
    if (this.next() !== sign) return false;
    this.at++;
    return true;
  }

  /** Passes over blanks and answers the sign that follows. */
  private next(): number {
    const { bytes } = this;
    while (bytes[this.at]! <= BLANK) this.at++;
    const sign = bytes[this.at];
    if (sign === undefined) throw new SyntaxError('Unexpected end of JSON input');
    return sign;
  }

  private skipText(): void {
    const { bytes } = this;
    let at = this.at + 1;
    for (let sign = bytes[at]; sign !== QUOTE; sign = bytes[at]) {
      if (sign === undefined) throw new SyntaxError('Unterminated string in JSON');
      at += sign === ESCAPE ? 2 : 1;
    }
    this.at = at + 1;
  }

  /** A number, or one of the words true, false and null. */
  private skipWord(): void {
    const start = this.at;
    while (/[\w.+-]/.test(String.fromCharCode(this.bytes[this.at] ?? BLANK))) this.at++;
    if (this.at === start) throw new SyntaxError('Unexpected token in JSON');
  }
}

const signs = (text: string) =>
  [...text].map((sign) => sign.charCodeAt(0)) as [number, number, number, number];
const [OPEN_OBJECT, CLOSE_OBJECT] = signs('{}');
/** The bytes that a list begins and ends with. */
export const [OPEN_LIST, CLOSE_LIST] = signs('[]');
const [QUOTE, ESCAPE, COLON, COMMA] = signs('"\\:,');
const BLANK = 32;
