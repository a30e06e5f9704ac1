import { breather } from '../time';

/** Hands over a body piece by piece. A response's own methods copy all of it in one turn, in which the page stands still. */
async function readPieces({ body }: Response, take: (piece: Uint8Array) => void): Promise<void> {
  if (!body) return;
  const reader = body.getReader();
  const breathe = breather();
  for (let read = await reader.read(); !read.done; read = await reader.read()) {
    take(read.value);
    await breathe();
  }
}

/** The text of a response of many megabytes, read in short turns. `goesOn` hears of each piece. */
export async function bodyText(
  response: Response,
  goesOn: (piece: Uint8Array) => void = () => {},
): Promise<string> {
  const decoder = new TextDecoder();
  let text = '';
  await readPieces(response, (piece) => {
    goesOn(piece);
    text += decoder.decode(piece, { stream: true });
  });
  return text + decoder.decode();
}

/** The bytes of a response of many megabytes, read in short turns. */
export async function bodyBytes(response: Response): Promise<ArrayBuffer> {
  const pieces: Uint8Array[] = [];
  await readPieces(response, (piece) => pieces.push(piece));
  const bytes = new Uint8Array(pieces.reduce((sum, { length }) => sum + length, 0));
  const breathe = breather();
  let filled = 0;
  for (const piece of pieces) {
    bytes.set(piece, filled);
    filled += piece.length;
    await breathe();
  }
  return bytes.buffer;
}
