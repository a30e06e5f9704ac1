import { fromBase64, toBase64 } from '../../../../shared/platform/bytes';
import { recent } from '../../gamedata/remembered';

// A part key in the Modded builder may be a reference: to a part together with the root that has it, or to a
// token that the game data do not hold. References are compared as text, so equal inputs give equal texts.

const CROSS = '__miX|';
const MISSING = '__miM|';

const encode = (record: object) => toBase64(new TextEncoder().encode(JSON.stringify(record)));

type Fields = Record<string, unknown> | null;

/** Every output reads each reference once for each copy of its part. */
const read = new Map<string, Fields>();
const REMEMBERED_REFERENCES = 4096;

const decode = (key: string, prefix: string): Fields =>
  key.startsWith(prefix)
    ? recent(read, key, REMEMBERED_REFERENCES, () => fieldsIn(key.slice(prefix.length)))
    : null;

function fieldsIn(base64: string): Fields {
  try {
    return JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(fromBase64(base64)));
  } catch {
    return null;
  }
}

/** Names a part together with its root; empty when either key is. */
export function makeMiCrossPartRef(sourceRootKey: string, partKey: string): string {
  return sourceRootKey && partKey ? CROSS + encode({ r: sourceRootKey, k: partKey }) : '';
}

/** The root and part that a key names; null for any other kind of key. */
export function parseMiCrossPartRef(key: string): { sourceRootKey: string; partKey: string } | null {
  const record = decode(key, CROSS);
  return record?.r && record.k ? { sourceRootKey: String(record.r), partKey: String(record.k) } : null;
}

/** Names a token that goes into the line as it is; empty for a blank one. */
export function makeMiMissingPartRef(rawToken: string): string {
  const token = rawToken.trim();
  return token && MISSING + encode({ t: token });
}

/** The token that a key stands for; null for any other kind of key. */
export function parseMiMissingPartRef(key: string): { rawToken: string } | null {
  const token = decode(key, MISSING)?.t;
  return token === undefined || token === null ? null : { rawToken: String(token) };
}

/** The part's own key where a key also names its root; any other key as it is. */
export const plainKeyOf = (key: string) => parseMiCrossPartRef(key)?.partKey ?? key;
