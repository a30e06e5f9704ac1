export type LineEnd = '\n' | '\r\n';

/** What ends a text's lines: the first one speaks for all. */
export function lineEndOf(text: string): LineEnd {
  return text[text.indexOf('\n') - 1] === '\r' ? '\r\n' : '\n';
}

/** The text with all its lines ended alike. */
export function withLineEnd(text: string, end: LineEnd): string {
  return end === '\n' && !text.includes('\r') ? text : text.replace(/\r\n?|\n/g, end);
}
