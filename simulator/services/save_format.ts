import { createCipheriv, createDecipheriv, createHash } from 'node:crypto';
import { deflateSync, inflateSync } from 'node:zlib';

// The simulator's own save files: MAGIC, then the deflated YAML under a cipher made from the account id.
const MAGIC = Buffer.from('VKSAVE1\n');
const CIPHER = 'aes-256-ctr';
const START = Buffer.alloc(16);

const keyOf = (id: string) => createHash('sha256').update(id.replace(/\s/g, '').toLowerCase()).digest();

/** A save file of the account with this id. */
export function encryptSave(yaml: string, id: string): Buffer {
  const cipher = createCipheriv(CIPHER, keyOf(id), START);
  return Buffer.concat([MAGIC, cipher.update(deflateSync(yaml)), cipher.final()]);
}

/** The YAML of a save file. Fails like the real service when the id is another account's. */
export function decryptSave(file: Uint8Array, id: string): string {
  const bytes = Buffer.from(file);
  if (!bytes.subarray(0, MAGIC.length).equals(MAGIC)) throw new Error('This is no save file');
  const cipher = createDecipheriv(CIPHER, keyOf(id), START);
  const packed = Buffer.concat([cipher.update(bytes.subarray(MAGIC.length)), cipher.final()]);
  try {
    return inflateSync(packed).toString('utf8');
  } catch (error) {
    throw new Error(`Zlib decompression failed: ${(error as Error).message}`);
  }
}
