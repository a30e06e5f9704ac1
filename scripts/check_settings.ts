import { runInNewContext } from 'node:vm';
import { isAddressName } from '../src/shared/addresses';

/** What is wrong with a `settings.js`: the pages pass over it without a word, and use the simulator's addresses. */
export function faultsInSettings(code: string): string[] {
  const page: Record<string, unknown> = { location: new URL('http://localhost/') };
  page.window = page;
  try {
    runInNewContext(code, page, { timeout: 1000 });
  } catch (error) {
    return [String(error)];
  }
  const isEmpty = !code.replace(/\/\/.*|\/\*.*?\*\//gs, '').trim();
  if (!page.VARNOKIT_ADDRESSES) return isEmpty ? [] : ['It sets no window.VARNOKIT_ADDRESSES.'];
  return Object.keys(page.VARNOKIT_ADDRESSES)
    .filter((name) => !isAddressName(name))
    .map((name) => `There is no address "${name}".`);
}
