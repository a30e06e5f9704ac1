import { bodyText } from '../../shared/platform/response_body';
import { errorText } from '../../shared/text';
import { hostAssets } from '../frame/android_host';

/** Reads one of the app's own data files: directly, or through the Android app where that fails. */
export async function readBundledAssetText(file: string): Promise<string> {
  try {
    const response = await fetch(file);
    if (!response.ok) throw new Error(`HTTP ${response.status}`);
    const text = await bodyText(response);
    if (!text) throw new Error('empty response');
    return text;
  } catch (error) {
    const host = hostAssets();
    if (host.readText) return checkedAsset(file, host.readText(file), errorText(error));
    // A browser lets a page that was opened from a file read no other file, and doesn't say so.
    throw globalThis.location?.protocol === 'file:'
      ? new Error('Open this page in the app or from a web server.')
      : error;
  }
}

/** What one of the app's own JSON files holds. */
export const readBundledJson = async (file: string): Promise<unknown> =>
  JSON.parse(await readBundledAssetText(file));

/** The text that the Android app read, unless it tells of a failure instead. */
function checkedAsset(file: string, text: unknown, failure: string): string {
  if (typeof text !== 'string' || !text)
    throw new Error(`empty native asset read for ${file} (fetch: ${failure})`);
  let content: { __qeltAssetError?: unknown; message?: string } | null;
  try {
    content = JSON.parse(text);
  } catch {
    throw new Error(`native asset for ${file} is not valid JSON`);
  }
  if (content?.__qeltAssetError) throw new Error(content.message || `native asset error for ${file}`);
  return text;
}
