import { addressOf } from '../../../shared/addresses';

/** Settings that whoever hosts the page may have put on its window. */
interface HostSettings {
  API_BASE_URL?: unknown;
  API_FALLBACK_URL?: unknown;
  SAVE_API_BASE_URL?: unknown;
  getLocalApiUrl?: unknown;
}

const host = () => globalThis as HostSettings;
const textOr = (value: unknown, fallback: string) => (typeof value === 'string' && value ? value : fallback);

/** The editor's own serial endpoint: what the host provides, else the hosted converter. */
export function getLocalApiUrl(): string {
  const provider = host().getLocalApiUrl;
  try {
    return textOr(typeof provider === 'function' ? provider() : '', addressOf('converter'));
  } catch {
    return addressOf('converter');
  }
}

/** Where serials are encoded first. */
export const braskApiBase = () => textOr(host().API_BASE_URL, getLocalApiUrl());

/** Where serials are encoded when the first address fails. */
export const braskApiFallback = () => textOr(host().API_FALLBACK_URL, addressOf('converter'));

/** Where saves are decrypted and encrypted. */
export const getSaveApiBaseUrl = () => textOr(host().SAVE_API_BASE_URL, addressOf('saves'));
