import { openObjectStore } from '../../shared/platform/object_store';

interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

const store = openObjectStore('qelt-phone-secrets');
let key: CryptoKey | undefined;
let lastWrite: Promise<unknown> = Promise.resolve();

/**
 * Reads the secrets kept on this phone. They are sealed with a key that the browser never hands out.
 * Rejects where secrets can't be kept: without Web Crypto or without an object store that answers.
 */
export async function openSecrets<T>(): Promise<T | undefined> {
  if (!crypto.subtle) throw new Error('This page has no Web Crypto.');
  const [found, secrets] = [await readKey(), await store.get<Sealed>('secrets')];
  // Only now: secrets that were not read must not be overwritten.
  key = found;
  return unseal(found, secrets);
}

async function unseal<T>(secret: CryptoKey, sealed: Sealed | undefined): Promise<T | undefined> {
  if (!sealed) return undefined;
  try {
    const bytes = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: sealed.iv }, secret, sealed.data);
    return JSON.parse(new TextDecoder().decode(bytes)) as T;
  } catch {
    console.warn('[QELT] the saved secrets belong to another key and are left out.');
    return undefined;
  }
}

async function readKey(): Promise<CryptoKey> {
  const kept = await store.get<CryptoKey>('key');
  if (kept) return kept;
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  await store.set('key', fresh);
  return fresh;
}

/**
 * Keeps what `edit` makes of the secrets as they stand now, whichever tab has kept them. One write comes after another,
 * so that the last one stays.
 */
export function keepSecrets<T>(edit: (stored: T | undefined) => T): Promise<void> {
  const write = lastWrite.then(async () => {
    if (!key) throw new Error('Secrets are not kept on this phone.');
    const secrets = edit(await unseal<T>(key, await store.get<Sealed>('secrets')));
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const text = new TextEncoder().encode(JSON.stringify(secrets));
    const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, text);
    await store.set('secrets', { iv, data } satisfies Sealed);
  });
  lastWrite = write.catch(() => {});
  return write;
}
